#include "ui/documents/page_images.h"
#include "l10n/l10n.h"
#include "ui/kit/box.h"
#include "ui/kit/drawing.h"
#include "ui/kit/layout.h"
#include "ui/kit/scroll.h"

#include <QGuiApplication>
#include <climits>
#include <cmath>

PageImages::PageImages(const QByteArray& pdf, int widest)
    : preview(pdf)
    , widest(widest) {
    for (int page = 0; page < preview.pageCount(); ++page) sizes.push_back(preview.pageSize(page));
}

QSize PageImages::shownSize(int page, int room) const {
    const QSizeF size = sizes[size_t(page)];
    const bool isSmall = size.width() < 300; // labels and till receipts
    const int width = std::min(isSmall ? 420 : widest, room);
    return {width, int(std::lround(width * size.height() / size.width()))};
}

Task<QImage> PageImages::image(int page) {
    const int width = int(shownSize(page, INT_MAX).width() * qGuiApp->devicePixelRatio());
    co_return co_await background.run([this, page, width] { return preview.image(page, width); });
}

Task<QImage> PageImages::largeImage(int page) {
    constexpr double longest = 5000;
    const QSizeF size = sizes[size_t(page)];
    const int width = int(longest * std::min(1.0, size.width() / size.height()));
    co_return co_await background.run([this, page, width] { return preview.image(page, width); });
}

namespace {

struct Sheet {
    QImage image;
    bool operator==(const Sheet& other) const { return image.cacheKey() == other.image.cacheKey(); }
    void paint(QPainter& painter, const QRectF& in) const {
        painter.fillRect(in, Qt::white);
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        painter.drawImage(in, image);
    }
};

class PageView : public View {
public:
    PageView(std::shared_ptr<PageImages> pages, int page, int room, std::function<void(int)> open)
        : pages(std::move(pages))
        , page(page)
        , open(std::move(open))
        , room(room) {
        start(load());
    }
    void update(std::shared_ptr<PageImages>, int, int newRoom, std::function<void(int)>) { room = newRoom; }

private:
    Element build() override {
        const QSize size = pages->shownSize(page, room);
        const QString label = tr("Page {page} of {pages}", {{"page", page + 1}, {"pages", pages->count()}});
        const auto sheet = drawing(Sheet{image}).size(size.width(), size.height()).name(label);
        if (!open) return row({sheet}).along(Along::center);
        return row({press(sheet).label(label).onTap([open = open, page = page] { open(page); })})
            .along(Along::center);
    }
    Task<> load() {
        image = co_await shown(pages->image(page));
        refresh();
    }

    const std::shared_ptr<PageImages> pages;
    const int page;
    const std::function<void(int)> open;
    int room;
    QImage image;
};

} // namespace

Element pageList(std::shared_ptr<PageImages> pages, int room, std::function<void(int)> open) {
    const int height = pages->count() ? pages->shownSize(0, room).height() : 0;
    return list(pages->count(),
                [=](int page) { return view<PageView>(pages, page, room, open).key(QString::number(page)); })
        .gap(20)
        .usualHeight(height);
}
