#pragma once

#include <QImage>
#include <memory>

class QBuffer;
class QPdfDocument;

// Pictures of the pages of a finished PDF: exactly what will be printed.
class PdfPreview {
public:
    explicit PdfPreview(const QByteArray& pdf);
    ~PdfPreview();

    int pageCount() const;
    QSizeF pageSize(int page) const; // in points
    // Scaled to this many pixels across, on white paper.
    QImage image(int page, int width) const;

private:
    std::unique_ptr<QBuffer> file;
    std::unique_ptr<QPdfDocument> document;
};

// As a PNG file, at 150 dots per inch.
QByteArray pictureOfFirstPage(const QByteArray& pdf);
