#define ZX_USE_UTF8 // the library's texts as UTF-8
#include "ui/shared/read_code.h"

#include <ZXing/ReadBarcode.h>

#if __has_include(<ZXing/ReaderOptions.h>)
using Wanted = ZXing::ReaderOptions;
#else // until version 2.2
using Wanted = ZXing::DecodeHints;
#endif

QString readCode(const QImage& picture) {
    using enum ZXing::BarcodeFormat;
    Wanted wanted;
    wanted.setFormats(QRCode | Code128 | EAN13 | EAN8 | UPCA | UPCE);
    const QImage gray = picture.convertToFormat(QImage::Format_Grayscale8);
    const ZXing::ImageView view(gray.constBits(), gray.width(), gray.height(), ZXing::ImageFormat::Lum,
                                int(gray.bytesPerLine()));
    for (const auto& code : ZXing::ReadBarcodes(view, wanted))
        if (const QString text = QString::fromStdString(code.text()).trimmed(); !text.isEmpty()) return text;
    return {};
}
