#pragma once

#include "models/fields.h"

#include <nlohmann/json.hpp>

// Records as values with ordered keys, and whole numbers apart from amounts, for merging two versions.
using MergeJson = nlohmann::ordered_json;

template <Record T> MergeJson toMergeJson(const T& record, WriteOptions options = {}) {
    return MergeJson::parse(writeRecord(record, options));
}
template <Record T> T fromMergeJson(const MergeJson& value) { return readRecord<T>(value.dump()); }
