#pragma once

#include <QBuffer>
#include <QPdfDocument>
#include <memory>

// A finished PDF as its readers see it.
class PdfReader {
public:
    explicit PdfReader(const QByteArray& pdf);

    int pageCount() const { return document->pageCount(); }
    QSizeF size(int page) const { return document->pagePointSize(page); }
    QString text(int page) const;
    // Of all text, in points from the top left.
    QRectF textBounds(int page) const;
    // Of one text; empty when it isn't there.
    QRectF placeOf(int page, const QString& text) const;
    // A receipt printer turns every grey area into loose dots; only edges may be grey.
    bool isBlackAlone() const;
    QString title() const { return property(QPdfDocument::MetaDataField::Title); }
    QString author() const { return property(QPdfDocument::MetaDataField::Author); }
    QString creator() const { return property(QPdfDocument::MetaDataField::Creator); }
    // The format and the text of the one code on the page, as a scanner reads it.
    QString code(int page, double dotsPerInch) const;

private:
    QString property(QPdfDocument::MetaDataField field) const { return document->metaData(field).toString(); }

    std::unique_ptr<QBuffer> file = std::make_unique<QBuffer>();
    std::unique_ptr<QPdfDocument> document = std::make_unique<QPdfDocument>();
};
