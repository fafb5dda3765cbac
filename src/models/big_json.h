#pragma once

#include "models/fields.h"

// The text of a whole shop: an object whose lists hold records. The records are found in one quick pass and
// then parsed one by one, by several threads, so that the text is never held a second time in another form.
// The text must outlive this.
//
//     BigJson file(text);                            // both throw UnreadableData
//     Records<Job> jobs = file.records<Job>("jobs"); // anything but a list gives none
//     AppSettings settings = readRecord<AppSettings>(file["settings"]);
class BigJson {
public:
    explicit BigJson(std::string_view utf8);

    JsonValue root() const { return frame.root(); }
    JsonValue operator[](std::string_view key) const { return frame[key]; } // of what is no list of records
    template <Record T> Records<T> records(std::string_view key) const;

private:
    std::vector<std::string_view> objectsOf(std::string_view key) const;

    std::vector<std::string_view> objects;
    JsonText frame; // all the rest, with each object's place in its stead
};

// Puts a replacement character in the place of what isn't UTF-8, which no JSON may hold. False when there was
// nothing to mend.
bool mendUtf8(QByteArray& text);

template <Record T> Records<T> BigJson::records(std::string_view key) const {
    const auto texts = objectsOf(key);
    return inParts<T>(texts.size(), [&](size_t from, size_t to, Records<T>& records) {
        JsonText text;
        for (size_t i = from; i < to; ++i) {
            text.parse(texts[i]);
            records[i] = std::make_shared<T>(readRecord<T>(text.root()));
        }
    });
}
