#pragma once

#include "util/errors.h"

// How an operation of the store says no. Nothing has changed then.

// The request itself can't be carried out: an English text.
class Refusal : public ShownError {
    using ShownError::ShownError;
};

// The shop's data can't be changed here now: a translated text.
class ShopError : public ShownError {
    using ShownError::ShownError;
};

// A file is not what it should be: a translated text.
class ShopFormatError : public ShownError {
    using ShownError::ShownError;
};

// This needs the shop's main computer, which can't be reached now.
class MainUnavailable : public std::exception {
public:
    const char* what() const noexcept override { return "MainUnavailable"; }
};
