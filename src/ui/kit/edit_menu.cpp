#include "ui/kit/edit_menu.h"
#include "l10n/l10n.h"
#include "ui/kit/menu.h"
#include "ui/kit/press_widget.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QLineEdit>
#include <QPlainTextEdit>

// The selection is taken back first: it goes while the menu has the focus.
template <class Edit, class Reselect>
static void show(Edit& edit, QPoint at, bool canCopy, Reselect reselect) {
    const auto doing = [edit = QPointer<Edit>(&edit), reselect](void (*act)(Edit&)) {
        return [edit, reselect, act] {
            if (!edit) return;
            reselect(*edit);
            act(*edit);
        };
    };
    const bool writes = !edit.isReadOnly(),
               pastes = writes && !QGuiApplication::clipboard()->text().isEmpty();
    const auto keys = [](QKeySequence::StandardKey key) {
        return QKeySequence(key).toString(QKeySequence::NativeText);
    };
    MenuItems items{
        MenuItem(tr("Cut"), doing([](Edit& e) { e.cut(); }), "content_cut")
            .keys(keys(QKeySequence::Cut))
            .enabled(canCopy && writes),
        MenuItem(tr("Copy"), doing([](Edit& e) { e.copy(); }), "content_copy")
            .keys(keys(QKeySequence::Copy))
            .enabled(canCopy),
        MenuItem(tr("Paste"), doing([](Edit& e) { e.paste(); }), "content_paste")
            .keys(keys(QKeySequence::Paste))
            .enabled(pastes),
        MenuItem(tr("Select all"), doing([](Edit& e) { e.selectAll(); }), "select_all")
            .keys(keys(QKeySequence::SelectAll)),
    };
    actFor({&edit, edit.mapTo(edit.window(), at)}, [&] { showMenu(std::move(items)); });
}

void showEditMenu(QLineEdit& edit, QPoint at) {
    const int from = edit.selectionStart(), length = edit.selectionLength();
    show(edit, at, length > 0 && edit.echoMode() == QLineEdit::Normal, [from, length](QLineEdit& e) {
        if (length > 0) e.setSelection(from, length);
    });
}
void showEditMenu(QPlainTextEdit& edit, QPoint at) {
    const QTextCursor cursor = edit.textCursor();
    show(edit, at, cursor.hasSelection(), [cursor](QPlainTextEdit& e) { e.setTextCursor(cursor); });
}
