#pragma once

#include "models/json_value.h"

#include <nlohmann/json.hpp>
#include <string>

// Records as the shop's computers exchange them: keys keep their order, and whole numbers differ from
// fractions (1 is not 1.0). Texts are UTF-8.
using Json = nlohmann::ordered_json;

Json readJson(std::string_view text);    // throws UnreadableData
std::string jsonText(const Json& value); // compact; throws UnreadableData for a number that isn't finite

// The text by which two versions are compared: keys sorted by their UTF-16 units. Every computer of a shop
// must write the same one, because the ids of activity entries are digests of it.
std::string canonical(const Json& value);
bool same(const Json& a, const Json& b);

// What a value is called where a text is expected: the text itself, or its JSON.
std::string plainText(const Json& value);

// The value under a key; null when there is none, or when this is no object.
const Json& at(const Json& object, std::string_view key);
const std::string* textAt(const Json& object, std::string_view key); // none when it is no text
qint64 wholeAt(const Json& object, std::string_view key); // cut; 0 when missing; throws UnreadableData

// The members of an object as the texts that they are, for objects too long to be taken apart whole. They
// live as long as the text. Throws UnreadableData; what stands within a member isn't checked.
std::vector<std::pair<std::string, std::string_view>> membersOf(std::string_view object);
