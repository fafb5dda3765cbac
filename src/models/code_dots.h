#pragma once

#include <QString>
#include <vector>

enum class CodeKind { qr, smallQr, code128, ean13 }; // a small one bears less damage

// The dots of a QR code or of bars, without the blank around them. Bars are the same in every row.
struct CodeDots {
    int width = 0, height = 0;
    std::vector<bool> dark;
    bool isDark(int x, int y) const { return dark[size_t(y) * size_t(width) + size_t(x)]; }
};

// None when the kind has no signs or no room for the text.
CodeDots codeDots(CodeKind kind, const QString& text);
