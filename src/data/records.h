#pragma once

#include "models/records.h"

#include <algorithm>
#include <functional>

// Questions to the shop's lists. Each answers with a list of its own.

template <class T, class Test> Records<T> recordsWhere(const Records<T>& list, Test test) {
    Records<T> found;
    std::ranges::copy_if(list, std::back_inserter(found), [&](const auto& record) { return test(*record); });
    return found;
}

template <class T, class Test> bool anyRecord(const Records<T>& list, Test test) {
    return std::ranges::any_of(list, [&](const auto& record) { return test(*record); });
}

// By a field, such as &Job::createdAt.
template <class T, class Field> Records<T> newestFirst(Records<T> list, Field T::*when) {
    std::ranges::stable_sort(list, std::greater(), [when](const auto& record) { return (*record).*when; });
    return list;
}
