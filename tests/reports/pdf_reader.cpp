#include "reports/pdf_reader.h"

#include <QPainter>
#include <QPdfSelection>
#include <ZXing/ReadBarcode.h>

PdfReader::PdfReader(const QByteArray& pdf) {
    file->setData(pdf);
    file->open(QIODevice::ReadOnly);
    document->load(file.get());
}

QString PdfReader::text(int page) const { return document->getAllText(page).text(); }

QImage PdfReader::image(int page, double dotsPerInch) const {
    const QImage drawn = document->render(page, (size(page) * dotsPerInch / 72).toSize());
    QImage onPaper(drawn.size(), QImage::Format_RGB32);
    onPaper.fill(Qt::white);
    QPainter(&onPaper).drawImage(0, 0, drawn);
    return onPaper;
}

QString PdfReader::code(int page, double dotsPerInch) const {
    const QImage gray = image(page, dotsPerInch).convertToFormat(QImage::Format_Grayscale8);
    const ZXing::ImageView view(gray.constBits(), gray.width(), gray.height(), ZXing::ImageFormat::Lum,
                                int(gray.bytesPerLine()));
    const ZXing::Result found = ZXing::ReadBarcode(view);
    return QString::fromStdString(ToString(found.format())) + " " + QString::fromStdWString(found.text());
}
