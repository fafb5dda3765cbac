#include "ui/documents/preview.h"
#include "l10n/l10n.h"
#include "ui/documents/page_images.h"
#include "ui/documents/printing.h"
#include "ui/documents/reports.h"
#include "ui/documents/share.h"
#include "ui/kit/controls.h"
#include "ui/kit/keys.h"
#include "ui/kit/layer.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/picker.h"
#include "ui/kit/progress.h"
#include "ui/kit/scroll.h"

namespace {

constexpr int mostCopies = 99;

class PreviewPage : public View {
public:
    PreviewPage(LeaveWith<bool> leave, FinishedDocument document)
        : leave(std::move(leave))
        , document(std::move(document))
        , pages(std::make_shared<PageImages>(this->document.pdf)) {
        start(findPrinters());
    }

private:
    Element build() override {
        const auto sheets = padded({pagePadding(), 24, pagePadding(), 24},
                                   pageList(pages, windowWidth() - 2 * pagePadding()));
        return withKeys(
            {{Qt::Key_Return, [this] { print(); }},
             {Qt::Key_Enter, [this] { print(); }},
             {QKeySequence::Print, [this] { print(); }}},
            fullPage({.title = document.title,
                      .close = [this] { leave(); },
                      .actions = {saveButton(), shareButton()},
                      .body = scroll(sheets),
                      .bottom = row({printing().upTo(760)}).along(Along::center),
                      .subtitle = document.title == document.fileName ? QString() : document.fileName}));
    }

    Press saveButton() {
        if (!savedPath.isEmpty())
            return outlinedButton(
                tr("Show in folder"), [path = savedPath] { return reports().reveal(path); }, "folder_open");
        return outlinedButton(
            tr("Save"), [this] { start(save()); }, "save_alt");
    }
    Press shareButton() {
        return outlinedButton(
            tr("Share"), [document = document] { return shareDocument(document); }, "ios_share");
    }

    Line printing() {
        if (!printers) return row({spinner(), caption(tr("Looking for printers…")).grow()}).minHeight(44);
        if (printers->isEmpty())
            return row(
                {caption(
                     tr("No printer is set up on this computer. Add one in the system settings, or save the "
                        "document."))
                     .grow(),
                 outlinedButton(tr("Look again"), [this] { start(findPrinters()); })});
        Choices<QString> names;
        for (const Printer& one : *printers) names.push_back({one.name, one.name});
        return row({picker(tr("Printer"), printer, names,
                           [this](const QString& name) {
                               printer = name;
                               refresh();
                           })
                        .grow(),
                    copiesStepper(),
                    filledButton(
                        tr("Print"), [this] { print(); }, "print")});
    }
    Element copiesStepper() {
        const auto change = [this](int by) {
            return [this, by] {
                copies += by;
                refresh();
            };
        };
        return row({iconButton("remove", tr("Fewer copies"), change(-1)).enabled(copies > 1),
                    text(trn(copies, "{n} copy", "{n} copies")).align(Qt::AlignHCenter).minWidth(64),
                    iconButton("add", tr("More copies"), change(1)).enabled(copies < mostCopies)})
            .gap(0);
    }

    Task<> findPrinters() {
        printers.reset();
        refresh();
        QList<Printer> found = co_await shown(reports().printers());
        printer = printerFor(document.format, found);
        printers = std::move(found);
        refresh();
    }

    // The next customer doesn't wait for the printer: what came of it is told when it is known.
    void print() {
        if (printer.isEmpty()) return;
        startFlow(printDocument(document, std::exchange(printer, QString()), copies)); // once
        leave();
    }

    Task<> save() {
        savedPath = co_await shown(reports().saveBytes(document.pdf, document.fileName));
        refresh();
    }

    const LeaveWith<bool> leave;
    const FinishedDocument document;
    const std::shared_ptr<PageImages> pages;
    std::optional<QList<Printer>> printers; // none while they are looked for
    QString printer, savedPath;
    int copies = 1;
};

} // namespace

Task<> previewDocument(FinishedDocument document) {
    if (document.title.isEmpty()) document.title = document.fileName;
    co_await ask<bool>(
        [document](const LeaveWith<bool>& leave) { return view<PreviewPage>(leave, document); },
        {.kind = LayerKind::page});
}
