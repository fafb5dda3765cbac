#pragma once

#include "ui/kit/element.h"

// A QR code to be scanned from the screen; nothing when the text is too long for one.
Element qrView(const QString& text, int side);
