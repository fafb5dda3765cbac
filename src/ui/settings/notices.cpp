/*
 * Shows the program's name and version with a list of bundled licence texts, and opens one text on
 * a page of its own. The list comes from the file names in a resource folder, and a tap hands the
 * name to showNotice, which reads and splits the file. Both pages are layers that close through
 * the leave callback they are given.
 */
#include "ui/settings/notices.h"
#include "l10n/l10n.h"
#include "ui/kit/dialog.h"
#include "ui/kit/labels.h"
#include "ui/kit/layer.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/scroll.h"

#include <QDir>
#include <QRegularExpression>

namespace {

const QString folder = QStringLiteral(":/assets/notices");

// A long text, of which only the paragraphs in view are laid out.
void showNotice(const QString& name) {
    QFile file(folder + '/' + name);
    if (!file.open(QIODevice::ReadOnly)) return;
    // Paragraphs end at a newline followed by one or more lines that are blank or hold just a dot.
    // So "A\n\nB" and "A\n.\nB" both give "A" and "B", while "A\nB" stays one paragraph.
    static const QRegularExpression emptyLines("\\n(\\s*\\.?\\s*\\n)+");
    const QStringList paragraphs = QString::fromUtf8(file.readAll()).split(emptyLines, Qt::SkipEmptyParts);
    openLayer(
        [=](Leave leave) {
            // Holds its own copy of the paragraphs, since the list asks for them by index after
            // showNotice has returned.
            const auto paragraph = [paragraphs](int i) {
                return Element(centered(text(paragraphs[i]).font(13).color(theme::secondary).upTo(760)));
            };
            return fullPage(
                {.title = name,
                 .close = leave,
                 .body = scroll(list(int(paragraphs.size()), paragraph).gap(12).usualHeight(60))});
        },
        {.kind = LayerKind::page});
}

} // namespace

void showNotices() {
    openLayer(
        [](Leave leave) {
            const auto product =
                row({padded({0, 12, 0, 12}, productMark(56)),
                     column({text("Quelmo Technician Console").font(18, theme::bold),
                             caption(tr("Version {version}", {{"version", QUELMO_VERSION}}))})})
                    .gap(16);
            const auto entry = [](const QString& name) {
                return listRow({.title = name, .trailing = icon("chevron_right", 20, theme::secondary)})
                    .onTap([name] { showNotice(name); });
            };
            // Whatever the folder contains is listed, so another licence file needs no change
            // here.
            const auto rows = column(each(QDir(folder).entryList(), entry));
            return fullPage(
                {.title = tr("Third-party licences"),
                 .close = leave,
                 .body = scroll(centered(column({product, rows}).gap(12).upTo(560)).padding(20))});
        },
        {.kind = LayerKind::page});
}
