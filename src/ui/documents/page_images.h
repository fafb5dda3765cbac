#pragma once

#include "reports/pdf_preview.h"
#include "ui/kit/view.h"
#include "util/background.h"

#include <QSizeF>
#include <functional>
#include <vector>

// The pages of a finished PDF for the screen, drawn in the background when they come into view.
class PageImages {
public:
    explicit PageImages(const QByteArray& pdf, int widest = 760);
    int count() const { return int(sizes.size()); }
    // As wide on the screen as it can be read well, but no wider than the room.
    QSize shownSize(int page, int room) const;
    Task<QImage> image(int page);
    Task<QImage> largeImage(int page); // to look at closely

private:
    PdfPreview preview;
    std::vector<QSizeF> sizes;
    const int widest;         // of a page on the screen
    Background background{1}; // the preview is used by one at a time
};

// The pages below one another; one that is pressed can be opened.
Element pageList(std::shared_ptr<PageImages> pages, int room, std::function<void(int page)> open = {});
