#pragma once

#include "network/json.h"
#include "util/time.h"

// Joins two versions of a record that come from one older version, field by field. Null: no such record.
// Where both sides changed the same thing, the later side wins, and "mine" when both are of one time.
// Stock and money that both sides moved add up.
struct Side {
    const Json& record;
    Time at;
};
Json mergeRecord(const Json& base, std::string_view col, Side theirs, Side mine);
