#pragma once

#include "data/assistant/requests.h"
#include "ui/kit/element.h"

#include <optional>

// The picture or PDF of a purchase's receipt: the stored one, or one that was chosen and isn't saved yet.
class ReceiptFile {
public:
    explicit ReceiptFile(std::optional<QString> stored)
        : stored(std::move(stored)) {}

    Task<bool> choose(); // false when nothing was chosen
    void remove();
    Task<> save(); // what was chosen becomes a stored file

    bool isThere() const { return stored || isNew(); }
    bool isNew() const { return !bytes.isEmpty(); }
    bool isEdited() const { return edited; }
    const std::optional<QString>& name() const { return stored; } // in the media folder
    QString kind() const;                                         // pdf, png, webp, heic or jpg
    Task<AiFile> toRead() const;
    Element preview() const;

private:
    std::optional<QString> stored;
    QByteArray bytes;
    QString newKind;
    bool edited = false;
};

// Shows a stored receipt in its folder.
Task<> openReceipt(QString name);
