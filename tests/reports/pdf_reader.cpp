#define ZX_USE_UTF8 // the library's texts as UTF-8
#include "reports/pdf_reader.h"

#include "reports/pdf_preview.h"

#include <QPdfSelection>
#include <ZXing/ReadBarcode.h>
#include <cmath>

PdfReader::PdfReader(const QByteArray& pdf) {
    file->setData(pdf);
    file->open(QIODevice::ReadOnly);
    document->load(file.get());
}

QString PdfReader::text(int page) const { return document->getAllText(page).text(); }

QRectF PdfReader::textBounds(int page) const { return document->getAllText(page).boundingRectangle(); }

QRectF PdfReader::placeOf(int page, const QString& text) const {
    const auto at = int(this->text(page).indexOf(text));
    return at < 0 ? QRectF() : document->getSelectionAtIndex(page, at, int(text.size())).boundingRectangle();
}

bool PdfReader::isBlackAlone() const {
    const QImage page = PdfPreview(file->data()).image(0, 640);
    for (int y = 0; y + 1 < page.height(); ++y)
        for (int x = 0, run = 0; x + 1 < page.width(); ++x) {
            const QRgb pixel = page.pixel(x, y);
            if (qAbs(qRed(pixel) - qBlue(pixel)) > 2) return false;
            const bool isGrey = qRed(pixel) > 90 && qRed(pixel) < 250;
            run = isGrey && pixel == page.pixel(x + 1, y) && pixel == page.pixel(x, y + 1) ? run + 1 : 0;
            if (run > 12) return false;
        }
    return true;
}

QString PdfReader::code(int page, double dotsPerInch) const {
    const int width = int(std::lround(size(page).width() * dotsPerInch / 72));
    const QImage gray =
        PdfPreview(file->data()).image(page, width).convertToFormat(QImage::Format_Grayscale8);
    const ZXing::ImageView view(gray.constBits(), gray.width(), gray.height(), ZXing::ImageFormat::Lum,
                                int(gray.bytesPerLine()));
    const auto found = ZXing::ReadBarcode(view);
    return QString::fromStdString(ToString(found.format())) + " " + QString::fromStdString(found.text());
}
