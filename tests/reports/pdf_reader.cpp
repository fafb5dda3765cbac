#include "reports/pdf_reader.h"

#include "reports/pdf_preview.h"

#include <QPdfSelection>
#include <ZXing/ReadBarcode.h>

PdfReader::PdfReader(const QByteArray& pdf) {
    file->setData(pdf);
    file->open(QIODevice::ReadOnly);
    document->load(file.get());
}

QString PdfReader::text(int page) const { return document->getAllText(page).text(); }

QString PdfReader::code(int page, double dotsPerInch) const {
    const int width = int(size(page).width() * dotsPerInch / 72);
    const QImage gray =
        PdfPreview(file->data()).image(page, width).convertToFormat(QImage::Format_Grayscale8);
    const ZXing::ImageView view(gray.constBits(), gray.width(), gray.height(), ZXing::ImageFormat::Lum,
                                int(gray.bytesPerLine()));
    const ZXing::Result found = ZXing::ReadBarcode(view);
    return QString::fromStdString(ToString(found.format())) + " " + QString::fromStdWString(found.text());
}
