#pragma once

#include "network/journal.h"
#include "network/linked_shop.h"

#include <map>

// What another computer of the shop has changed.
struct Push {
    std::vector<RecordChange> changes;
    std::string device;
};

using Texts = std::vector<std::string>;

// Real numbers by "device temporary".
struct GivenNumbers {
    std::map<std::string, std::string> given;
    std::map<std::string, std::string> reserved; // for a push that couldn't be written and comes again
};

struct AcceptResult {
    std::vector<RecordChange> changes;           // of the shop, in order; neither journaled nor applied yet
    Texts ack;                                   // the key of every pushed change
    Texts rejected;                              // of those that can't be read
    std::map<std::string, std::string> numbered; // temporary numbers that were met, and the real ones
    Texts fresh;                                 // temporary numbers that got their real one now, in order
    Texts toSend;                                // new documents for customers who can be reached
    std::vector<Json> bookedTwice; // pushed purchases that the shop has already; null: deleted already
};

// Decides what becomes of a push: each change is merged with the latest version that is known, and documents
// get their real numbers. Only the numbers and the shop's counters are changed here. It takes a while for
// many changes: what people do in the shop meanwhile isn't looked at.
Task<AcceptResult> acceptPush(LinkedShop& shop, const Fingerprints& known, const Journal& journal,
                              GivenNumbers& numbers, Push push, NetworkFiles& files);

bool isCounterKey(std::string_view key);
Json countersOf(const Json& settings);
// The settings with the counters of others: no computer but the main one moves them.
Json withCountersOf(Json settings, const Json& counters);
