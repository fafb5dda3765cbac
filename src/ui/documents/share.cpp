#include "ui/documents/share.h"
#include "l10n/l10n.h"
#include "ui/documents/reports.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/labels.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_parts.h"

enum class Way { email, program, folder };

static Element shareDialog(const FinishedDocument& document, const LeaveWith<Way>& leave) {
    const auto way = [&](Way way, const char* icon, const QString& title, const QString& detail) {
        return listRow({.leading = iconBadge(icon, theme::lavender), .title = title, .subtitle = detail})
            .padding(0, 8)
            .reach(10)
            .onTap([leave, way] { leave(way); });
    };
    return dialogPanel(
        {.title = tr("Share"),
         .body = column(
             {text(document.title).weight(theme::semibold), space(8),
              text(tr("Quelmo can't open a share menu on this computer. The document is saved and can go on "
                      "from there."))
                  .color(theme::secondary),
              space(12), way(Way::email, "mail", tr("Attach to an email"), tr("In your email program")),
              way(Way::program, "open_in_new", tr("Open in another program"), tr("And share it from there")),
              way(Way::folder, "folder_open", tr("Show in folder"), tr("To copy it or drag it elsewhere"))}),
         .actions = {textButton(tr("Cancel"), [leave] { leave(); })}});
}

Task<> shareDocument(FinishedDocument document) { co_await wasShared(std::move(document)); }

Task<bool> wasShared(FinishedDocument document) {
    const auto way =
        co_await ask<Way>([document](const LeaveWith<Way>& leave) { return shareDialog(document, leave); });
    if (!way) co_return false;
    const QString path = co_await reports().saveBytes(document.pdf, document.fileName);
    QString problem;
    try {
        switch (*way) {
        case Way::email:
            co_await reports().attachToEmail(path);
            reports().markPrinted();
            break;
        case Way::program: co_await reports().open(path); break;
        case Way::folder: co_await reports().reveal(path); break;
        }
    } catch (const std::exception&) {
        problem = friendlyError(std::current_exception());
    }
    if (problem.isEmpty()) co_return true;
    snack(problem + ' ' + tr("Saved to {path}", {{"path", path}}));
    co_return false;
}
