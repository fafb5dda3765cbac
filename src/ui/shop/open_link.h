#pragma once

#include <QString>

// Opens a web page, or a mailto: or tel: link, in the system's program for it; a short message says when that
// fails.
void openLink(const QString& address);
bool tryToOpen(const QString& address); // the same, but says nothing
