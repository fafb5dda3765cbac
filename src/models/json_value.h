#pragma once

#include "util/time.h"

#include <QString>
#include <memory>
#include <optional>
#include <simdjson.h>
#include <stdexcept>

// The text is no JSON, or a field that must have one type has another.
struct UnreadableData : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// One value of a JsonText, read with patience: nothing here fails. A missing value is null.
// It lives as long as its JsonText.
class JsonValue {
public:
    JsonValue() = default;
    JsonValue(simdjson::dom::element value)
        : element(value)
        , present(!value.is_null()) {}

    bool isNull() const { return !present; }
    bool isText() const { return present && element.is_string(); }
    bool isNumber() const { return present && element.is_number(); }
    bool isList() const { return present && element.is_array(); }
    bool isObject() const { return present && element.is_object(); }

    QString text() const { return present ? printedText() : QString(); }
    QString printedText() const; // null gives the word
    double number() const;       // 0.0 when it is none
    int whole(int otherwise = 0) const;
    std::optional<bool> boolean() const;
    std::optional<Time> time() const;
    std::string_view name() const; // an enumeration's; empty when it is no text

    JsonValue operator[](std::string_view key) const;
    simdjson::dom::array list() const { return element.get_array().value_unsafe(); }     // of a list only
    simdjson::dom::object object() const { return element.get_object().value_unsafe(); } // of an object only

private:
    simdjson::dom::element element;
    bool present = false;
};

// A parsed text. Its values may be read by several threads at once.
class JsonText {
public:
    JsonText() = default;
    explicit JsonText(std::string_view utf8) { parse(utf8); }
    void parse(std::string_view utf8); // throws UnreadableData; earlier values end here
    JsonValue root() const { return top; }
    JsonValue operator[](std::string_view key) const { return top[key]; }

private:
    std::unique_ptr<simdjson::dom::parser> parser = std::make_unique<simdjson::dom::parser>();
    JsonValue top;
};
