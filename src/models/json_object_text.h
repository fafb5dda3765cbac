#pragma once

#include <string>

// An object whose keys only its owner knows: kept as its text, which readRecord and writeRecord take.
struct JsonObjectText {
    std::string json;
    bool isEmpty() const { return json.empty(); }
};
