#include "models/code_dots.h"

#include <stdexcept>
#if __has_include(<ZXing/MultiFormatWriter.h>)
#include <ZXing/BitMatrix.h>
#include <ZXing/CharacterSet.h>
#include <ZXing/MultiFormatWriter.h>
#else // version 3 writes in another way
#include <ZXing/CreateBarcode.h>
#endif

static ZXing::BarcodeFormat formatOf(CodeKind kind) {
    return kind == CodeKind::code128 ? ZXing::BarcodeFormat::Code128
           : kind == CodeKind::ean13 ? ZXing::BarcodeFormat::EAN13
                                     : ZXing::BarcodeFormat::QRCode;
}

template <class IsDark> static CodeDots collect(int width, int height, IsDark isDark) {
    CodeDots dots{width, height, {}};
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) dots.dark.push_back(isDark(x, y));
    return dots;
}

#if __has_include(<ZXing/MultiFormatWriter.h>)
static CodeDots encode(CodeKind kind, const QString& text) {
    ZXing::MultiFormatWriter writer(formatOf(kind));
    writer.setMargin(0).setEncoding(ZXing::CharacterSet::UTF8);
    if (kind == CodeKind::qr || kind == CodeKind::smallQr) writer.setEccLevel(kind == CodeKind::qr ? 3 : 1);
    const ZXing::BitMatrix matrix = writer.encode(text.toStdWString(), 0, 0);
    return collect(matrix.width(), matrix.height(), [&](int x, int y) { return matrix.get(x, y); });
}
#else
static CodeDots encode(CodeKind kind, const QString& text) {
    const std::string utf8 = text.toStdString();
    const bool isAscii = qsizetype(utf8.size()) == text.size();
    if (kind == CodeKind::code128 && !isAscii) return {};
    std::string options;
    if (kind == CodeKind::qr || kind == CodeKind::smallQr) {
        options = kind == CodeKind::qr ? "ecLevel=M" : "ecLevel=L";
        if (!isAscii) options += ",eci=UTF-8";
    }
    const auto code = ZXing::CreateBarcodeFromText(utf8, {formatOf(kind), options});
    const ZXing::ImageView symbol = code.symbol();
    return collect(symbol.width(), symbol.height(), [&](int x, int y) { return *symbol.data(x, y) == 0; });
}
#endif

CodeDots codeDots(CodeKind kind, const QString& text) {
    try {
        return encode(kind, text);
    } catch (const std::invalid_argument&) {
        return {};
    }
}
