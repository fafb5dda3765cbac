#pragma once

#include "probing/outside_program.h"

#include <QString>
#include <QStringList>

// Replaces what identifies a phone, its owner or their networks: every letter and digit becomes an X, and the
// rest stays, so that the shape of the data can still be read. For work in the background: texts have
// megabytes.

// A pattern gave up on a text, which may therefore still name somebody.
class MaskingFailed : public std::exception {
public:
    const char* what() const noexcept override { return "A text could not be masked"; }
};

// The identifying values that the text gives under their known names.
QStringList findIdentifiers(const QString& text);

// Throws MaskingFailed, and Gone when nobody wants the result any more.
QString maskIdentifiers(QString text, const QStringList& known, const ProbeCancel::Signal& cancel = {});
