/*
 * Opens an entry of the manuals by what it is. showManual looks the entry up and deals with links
 * itself; openStored sorts files by their names into the PDF page, the board page, the system's
 * program or delivery of the file. Failures are thrown up to showManual, which turns them into one
 * message, except for boards: showBoard tells of those itself.
 */
#include "ui/bench/open_manual.h"
#include "data/board.h"
#include "data/store.h"
#include "l10n/l10n.h"
#include "ui/bench/open_board.h"
#include "ui/documents/page_images.h"
#include "ui/documents/reports.h"
#include "ui/kit/controls.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/scroll.h"
#include "ui/kit/zoom_picture.h"
#include "ui/shop/open_link.h"
#include "util/background.h"
#include "util/files.h"

#include <QUrl>

namespace {

Background& reading() {
    static Background background(1);
    return background;
}

// One sheet, as near as its finest print needs.
void showSheet(const QString& title, const std::shared_ptr<PageImages>& pages, int page) {
    // Pages count from 0 in the code and from 1 for the reader: page 0 of 3 reads "Page 1 of 3".
    const QString place = tr("Page {page} of {pages}", {{"page", page + 1}, {"pages", pages->count()}});
    // The lambda shares ownership of the pages, so they last as long as the sheet can be drawn.
    const PictureToZoom sheet{.key = QString::number(page), .label = place, .draw = [pages, page] {
                                  return pages->largeImage(page);
                              }};
    openLayer(
        [=](const Leave& leave) {
            return fullPage({.title = title,
                             .close = leave,
                             .body = padded({16, 16, 16, 8}, filling(zoomPicture(sheet))),
                             .subtitle = place});
        },
        {.kind = LayerKind::page});
}

// As wide as the window: schematics are drawn on large sheets.
class SchematicPage : public View {
public:
    SchematicPage(Leave leave, QString title, QString path, std::shared_ptr<PageImages> pages)
        : leave(std::move(leave))
        , title(std::move(title))
        , path(std::move(path))
        , pages(std::move(pages)) {}

private:
    Element build() override {
        // Each sheet gets the width of the window less the padding on both sides; a chosen one
        // opens alone through showSheet.
        const auto sheets =
            padded({pagePadding(), 24, pagePadding(), 24},
                   pageList(pages, windowWidth() - 2 * pagePadding(),
                            [title = title, pages = pages](int page) { showSheet(title, pages, page); }));
        return fullPage(
            {.title = title,
             .close = leave,
             .actions = {outlinedButton(
                 tr("Open in PDF program"), [path = path] { return reports().open(path); }, "open_in_new")},
             .body = scroll(sheets)});
    }
    const Leave leave;
    const QString title, path;
    const std::shared_ptr<PageImages> pages;
};

void showPdf(const QString& title, const QString& path, const QByteArray& pdf) {
    constexpr int widest = 1600;
    const auto pages = std::make_shared<PageImages>(pdf, widest);
    // Checked before the layer opens, so an unreadable file gives a message and no empty page.
    if (!pages->count()) throw ShownError(tr("This PDF file can't be read."));
    openLayer([=](const Leave& leave) { return view<SchematicPage>(leave, title, path, pages); },
              {.kind = LayerKind::page});
}

// Takes the entry by value, so that it lasts over the waits whatever happens to the record in the
// store.
Task<> openStored(ManualEntry manual, BenchFor about) {
    if (!manual.file) throw FileError("a manual without a file");
    const QString path = store->mediaFile(*manual.file);
    // The piece after the last dot, in lower case: "plan.v2.PDF" gives "pdf".
    const QString extension = manual.file->section(u'.', -1).toLower();
    if (isBoardFileName(*manual.file) || extension == "pdf") {
        const QByteArray bytes = co_await reading().run([path] { return readFile(path); });
        if (extension == "pdf") co_return showPdf(manual.title, path, bytes);
        co_return co_await showBoard(bytes, manual.title, about);
    }
    static const QStringList harmless{"png", "jpg", "jpeg", "gif", "webp", "heic", "txt"};
    co_await reading().run([path] { readFile(path); }); // tells when it has gone
    // Types outside the list go to deliverFiles without a try at opening them.
    if (!harmless.contains(extension)) co_return co_await deliverFiles({path});
    // co_await isn't allowed in a catch block, so the handler only notes the failure and the
    // delivery follows after it.
    bool opened = true;
    try {
        co_await reports().open(path);
    } catch (const std::exception&) {
        opened = false;
    }
    if (!opened) co_await deliverFiles({path});
}

} // namespace

Task<> showManual(QString manualId, BenchFor about) {
    const Ref<ManualEntry> manual = store->find<ManualEntry>(manualId);
    // An entry that is no longer in the store ends quietly.
    if (!manual) co_return;
    if (manual->isLink()) {
        // Only http and https are passed on, in capitals or not. A "file:" address, or a text
        // without a scheme, gets a message instead.
        const QString scheme = QUrl(manual->url).scheme().toLower();
        if (scheme == "http" || scheme == "https") co_return openLink(manual->url);
        co_return snack(tr("Could not open {url}", {{"url", manual->url}}));
    }
    try {
        co_await openStored(*manual, about);
    } catch (const std::exception&) {
        snack(tr("Could not open the manual: {error}", {{"error", friendlyError(std::current_exception())}}));
    }
}
