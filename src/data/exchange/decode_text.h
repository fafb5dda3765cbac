#pragma once

#include <QByteArray>
#include <QString>

// The text of a file that some other program wrote: UTF-8, UTF-16 with its mark, or a code page of Windows or
// the Mac.
QString decodeText(const QByteArray& bytes);
