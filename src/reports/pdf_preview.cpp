/*
 * Turns pages of a PDF held in memory into images. The constructor loads the document through a
 * buffer, sizes and images are then read from it on demand, and pictureOfFirstPage uses both to
 * make a PNG.
 */
#include "reports/pdf_preview.h"

#include "util/errors.h"

#include <QBuffer>
#include <QPainter>
#include <QPdfDocument>
#include <cmath>

PdfPreview::PdfPreview(const QByteArray& pdf)
    : file(std::make_unique<QBuffer>())
    , document(std::make_unique<QPdfDocument>()) {
    file->setData(pdf);
    // The document reads from this buffer, so it must be open before load and live as long. Being
    // declared first, it is destroyed last.
    file->open(QIODevice::ReadOnly);
    document->load(file.get());
}

PdfPreview::~PdfPreview() = default;

int PdfPreview::pageCount() const { return document->pageCount(); }
QSizeF PdfPreview::pageSize(int page) const { return document->pagePointSize(page); }

QImage PdfPreview::image(int page, int width) const {
    const QSizeF size = pageSize(page);
    // A page that doesn't exist has an empty size, which would otherwise be divided by below.
    if (size.isEmpty()) return {};
    const QImage drawn =
        document->render(page, {width, int(std::lround(width * size.height() / size.width()))});
    QImage paper(drawn.size(), QImage::Format_RGB32);
    paper.fill(Qt::white);
    QPainter(&paper).drawImage(0, 0, drawn);
    return paper;
}

QByteArray pictureOfFirstPage(const QByteArray& pdf) {
    const PdfPreview preview(pdf);
    QByteArray png;
    QBuffer buffer(&png);
    buffer.open(QIODevice::WriteOnly);
    // A point is 1/72 inch: a page 595 points wide becomes 1240 pixels.
    const int width = int(std::lround(preview.pageSize(0).width() * 150 / 72));
    if (!preview.image(0, width).save(&buffer, "PNG"))
        throw FileError(QStringLiteral("The page cannot be drawn"));
    return png;
}
