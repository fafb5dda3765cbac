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

QString PdfReader::code(int page, double dotsPerInch) const {
    const int width = int(std::lround(size(page).width() * dotsPerInch / 72));
    const QImage gray =
        PdfPreview(file->data()).image(page, width).convertToFormat(QImage::Format_Grayscale8);
    const ZXing::ImageView view(gray.constBits(), gray.width(), gray.height(), ZXing::ImageFormat::Lum,
                                int(gray.bytesPerLine()));
    const ZXing::Result found = ZXing::ReadBarcode(view);
    return QString::fromStdString(ToString(found.format())) + " " + QString::fromStdWString(found.text());
}
