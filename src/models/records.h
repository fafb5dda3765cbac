#pragma once

#include <memory>
#include <vector>

struct WriteOptions {
    bool secrets = true;
};

// A record of the shop, as it was when it was looked up. Nobody ever writes to it: a change puts a new record
// in its place.
template <class T> using Ref = std::shared_ptr<const T>;
// The shop's lists.
template <class T> using Records = std::vector<Ref<T>>;
