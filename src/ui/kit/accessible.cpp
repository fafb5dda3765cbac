#include "ui/kit/accessible.h"
#include "l10n/l10n.h"
#include "ui/kit/accessible_events.h"
#include "ui/kit/accessible_parts.h"
#include "ui/kit/focus_ring.h"
#include "ui/kit/layer_node.h"
#include "ui/kit/neighbours.h"
#include "ui/kit/press_widget.h"
#include "ui/kit/scroll_node.h"
#include "ui/kit/window.h"

#include <QAccessibleWidget>
#include <QLineEdit>

namespace {

// A widget of the kit, with what is painted on it.
class AccessibleCanvas : public QAccessibleWidget {
public:
    explicit AccessibleCanvas(Canvas* canvas)
        : QAccessibleWidget(canvas, QAccessible::Client) {}

protected:
    Canvas& canvas() const { return *static_cast<Canvas*>(widget()); }
    const Node* node() const { return canvas().node; }

    virtual Accessibles find() const {
        if (!node()) return {};
        if (node()->widget() != widget()) // a viewport, with the page that it shows
            return {QAccessible::queryAccessibleInterface(node()->widget())};
        Accessibles all = accessiblesIn(*node());
        if (QWidget* edit = canvas().focusProxy()) all.prepend(QAccessible::queryAccessibleInterface(edit));
        return all;
    }

private:
    const Accessibles& children() const {
        return known.get([this] { return find(); });
    }
    int childCount() const override { return int(children().size()); }
    QAccessibleInterface* child(int i) const override { return children().value(i); }
    int indexOfChild(const QAccessibleInterface* child) const override {
        return int(children().indexOf(const_cast<QAccessibleInterface*>(child)));
    }
    QAccessibleInterface* parent() const override {
        const bool inTree = node() && node()->parent() && node()->widget() == widget();
        const Node* list = inTree ? listAround(*node()) : nullptr;
        return list ? accessibleOf(*list) : QAccessibleWidget::parent();
    }

protected:
    QAccessible::State state() const override {
        auto state = QAccessibleWidget::state();
        state.passwordEdit = !secret().isEmpty();
        return state;
    }

private:
    bool isText() const { return node() && !node()->shownText().isEmpty() && !canvas().focusProxy(); }
    // An area in which a secret is typed has the name of that.
    QString secret() const {
        const bool inTree = node() && node()->parent();
        const auto* area = inTree ? dynamic_cast<const FocusAreaSpec*>(&node()->spec()) : nullptr;
        return area ? area->secret : QString();
    }
    QAccessible::Role role() const override {
        if (!secret().isEmpty()) return QAccessible::EditableText;
        if (node() && isWalkedList(*node())) return QAccessible::List;
        if (isText()) return QAccessible::StaticText;
        return widget()->accessibleName().isEmpty() ? QAccessibleWidget::role() : QAccessible::Section;
    }
    QString text(QAccessible::Text kind) const override {
        return kind == QAccessible::Name && !secret().isEmpty() ? secret() : QAccessibleWidget::text(kind);
    }
    KnownAccessibles known;
};

const TextSpec* firstHeading(const Node& in) {
    const TextSpec* found = nullptr;
    in.visit([&](Node& child) {
        if (found) return;
        const TextSpec* text = spokenText(child);
        found = text && text->says == Says::heading ? text : firstHeading(child);
    });
    return found;
}

// The texts before the first control; false once that is reached.
bool collectOpening(const Node& in, QStringList& found) {
    bool more = true;
    in.visit([&](Node& child) {
        if (!more) return;
        const QWidget* widget = child.widget();
        if (dynamic_cast<const PressWidget*>(widget) || (widget && widget->focusProxy()))
            more = false;
        else if (!child.shownText().isEmpty())
            found << child.shownText();
        else
            more = collectOpening(child, found);
    });
    return more;
}

// A page, dialog, menu or message: named by its heading, and explained by what one reads before the first
// control.
class AccessibleLayer : public AccessibleCanvas {
public:
    AccessibleLayer(Canvas* surface, LayerKind kind)
        : AccessibleCanvas(surface)
        , kind(kind) {}

private:
    QAccessible::Role role() const override {
        switch (kind) {
        case LayerKind::dialog:
        case LayerKind::drawer: return QAccessible::Dialog;
        case LayerKind::menu: return QAccessible::PopupMenu;
        case LayerKind::list: return QAccessible::List;
        case LayerKind::tip: return QAccessible::ToolTip;
        case LayerKind::note:
        case LayerKind::page:
        case LayerKind::cover: break;
        }
        return QAccessible::Section; // of a pane, all texts would be read out whenever one comes there
    }
    QString text(QAccessible::Text wanted) const override {
        if (!node()) return {};
        if (kind == LayerKind::tip) return wanted == QAccessible::Name ? wordsIn(*node()) : QString();
        const TextSpec* heading = firstHeading(*node());
        if (wanted == QAccessible::Name && heading) return heading->text;
        if (wanted != QAccessible::Description || kind != LayerKind::dialog) return {};
        QStringList words;
        collectOpening(*node(), words);
        if (heading) words.removeOne(heading->text);
        return words.join(u' ');
    }
    QAccessible::State state() const override {
        auto state = AccessibleCanvas::state();
        state.modal = kind == LayerKind::dialog;
        return state;
    }
    const LayerKind kind;
};

// What lies under a dialog can't be reached.
class AccessibleWindow : public QAccessibleWidget {
public:
    explicit AccessibleWindow(Window* window)
        : QAccessibleWidget(window, QAccessible::Window) {}

private:
    Accessibles children() const {
        Accessibles all;
        const Layer* top = static_cast<Window*>(widget())->top();
        bool reached = false;
        for (QObject* child : widget()->children()) { // the lowest first
            auto* canvas = dynamic_cast<Canvas*>(child);
            if (!canvas || canvas->isHidden()) continue;
            reached |= top && canvas == top->widget();
            if (reached) all << QAccessible::queryAccessibleInterface(canvas);
        }
        return all;
    }
    int childCount() const override { return int(children().size()); }
    QAccessibleInterface* child(int i) const override { return children().value(i); }
    int indexOfChild(const QAccessibleInterface* child) const override {
        return int(children().indexOf(const_cast<QAccessibleInterface*>(child)));
    }
};

class AccessiblePress : public AccessibleCanvas {
public:
    explicit AccessiblePress(PressWidget* press)
        : AccessibleCanvas(press) {}

private:
    PressWidget& press() const { return *static_cast<PressWidget*>(widget()); }
    const PressSpec* spec() const {
        return node() ? static_cast<const PressSpec*>(&node()->spec()) : nullptr;
    }
    QAccessible::Role role() const override {
        if (node() && press().role() == Role::button && rowOf(*node()).list) return QAccessible::ListItem;
        switch (press().role()) {
        case Role::button: return QAccessible::Button;
        case Role::checkBox: return QAccessible::CheckBox;
        case Role::radio: return QAccessible::RadioButton;
        case Role::tab: return QAccessible::PageTab;
        case Role::menuItem: return QAccessible::MenuItem;
        case Role::listItem: return QAccessible::ListItem;
        case Role::link: return QAccessible::Link;
        case Role::picker: return QAccessible::ComboBox;
        case Role::expander: return QAccessible::Button;
        }
        return QAccessible::Button;
    }
    // Its texts are its name; only controls on it are met by themselves.
    Accessibles find() const override {
        Accessibles all = AccessibleCanvas::find();
        all.removeIf([](const auto* one) { return !one->object(); });
        return all;
    }

    QString name() const { return spec()->of.isEmpty() ? ownName() : ownName() + ", " + spec()->of; }
    QString ownName() const {
        const QString label = spec()->label.isEmpty() ? spec()->frameLabel : spec()->label;
        const QString words = wordsIn(*node());
        if (label.isEmpty()) return words.isEmpty() ? spec()->tip : words;
        return press().role() == Role::picker && words != label ? label + ", " + words : label;
    }
    // A list tells how many of its rows exist; who listens wants to know how many there are.
    QString place() const {
        const auto [list, row] = rowOf(*node());
        if (!list) return {};
        return ::tr("{number} of {count}", {{"number", QString::number(list->numberOf(*row) + 1)},
                                            {"count", QString::number(list->count())}});
    }
    QString text(QAccessible::Text kind) const override {
        if (!spec() || (kind != QAccessible::Name && kind != QAccessible::Description)) return {};
        if (kind == QAccessible::Name) return name();
        // Not every screen reader tells which tab is chosen.
        if (press().role() == Role::tab && press().isChecked()) return ::tr("Selected\4tab");
        return spec()->tip.isEmpty() || spec()->tip == ownName() ? place() : spec()->tip;
    }

    QAccessible::State state() const override {
        auto state = AccessibleCanvas::state();
        const bool on = press().isChecked();
        state.disabled = spec() && !spec()->enabled;
        state.checkable = press().role() == Role::checkBox || press().role() == Role::radio;
        state.checked = state.checkable && on;
        state.selectable = role() == QAccessible::PageTab || role() == QAccessible::ListItem;
        state.selected = state.selectable && on;
        state.expandable = press().role() == Role::expander;
        state.expanded = state.expandable && on;
        state.hasPopup = press().role() == Role::picker;
        if (press().isPointedAt()) state.focusable = state.focused = true;
        return state;
    }

    QStringList actionNames() const override {
        QStringList all{pressAction()};
        if (spec() && spec()->contextMenu) all << showMenuAction();
        return all;
    }
    void doAction(const QString& name) override {
        countAsKeyboard();
        if (name == pressAction()) press().activate();
        if (name == showMenuAction()) press().showContextMenu();
    }
};

// A field of one line. Qt's own tells of its letters as runs without an end, and a screen reader then leaves
// out the last one: it reads 150 where 1500 stands.
class AccessibleLine : public QAccessibleWidget,
                       public QAccessibleTextInterface,
                       public QAccessibleEditableTextInterface {
public:
    explicit AccessibleLine(QLineEdit* edit)
        : QAccessibleWidget(edit, QAccessible::EditableText) {}

private:
    QLineEdit& edit() const { return *static_cast<QLineEdit*>(widget()); }
    bool isSecret() const { return edit().echoMode() != QLineEdit::Normal; }

    void* interface_cast(QAccessible::InterfaceType type) override {
        if (type == QAccessible::TextInterface) return static_cast<QAccessibleTextInterface*>(this);
        if (type == QAccessible::EditableTextInterface)
            return static_cast<QAccessibleEditableTextInterface*>(this);
        return QAccessibleWidget::interface_cast(type);
    }
    QString text(QAccessible::Text kind) const override {
        return kind == QAccessible::Value ? edit().displayText() : QAccessibleWidget::text(kind);
    }
    void setText(QAccessible::Text kind, const QString& text) override {
        kind == QAccessible::Value ? edit().setText(text) : QAccessibleWidget::setText(kind, text);
    }
    QAccessible::State state() const override {
        auto state = QAccessibleWidget::state();
        state.editable = state.selectableText = true;
        state.readOnly = edit().isReadOnly();
        state.passwordEdit = isSecret();
        return state;
    }

    QString text(int from, int to) const override {
        return isSecret() ? QString() : edit().text().mid(from, to - from);
    }
    int characterCount() const override { return int(edit().text().size()); }
    QString attributes(int, int* from, int* to) const override {
        *from = 0, *to = characterCount();
        return {};
    }
    int cursorPosition() const override { return edit().cursorPosition(); }
    void setCursorPosition(int at) override { edit().setCursorPosition(at); }
    int selectionCount() const override { return edit().hasSelectedText(); }
    void selection(int, int* from, int* to) const override {
        *from = *to = 0;
        if (edit().hasSelectedText()) *from = edit().selectionStart(), *to = edit().selectionEnd();
    }
    void setSelection(int, int from, int to) override { edit().setSelection(from, to - from); }
    void addSelection(int from, int to) override { setSelection(0, from, to); }
    void removeSelection(int) override { edit().deselect(); }
    void scrollToSubstring(int from, int) override { edit().setCursorPosition(from); }
    QRect characterRect(int at) const override {
        const auto width = [&](int letters) {
            return edit().fontMetrics().horizontalAdvance(edit().displayText().left(letters));
        };
        const QRect cursor = edit().inputMethodQuery(Qt::ImCursorRectangle).toRect();
        const QPoint corner(cursor.center().x() + width(at) - width(cursorPosition()), cursor.top());
        return {edit().mapToGlobal(corner), QSize(width(at + 1) - width(at), cursor.height())};
    }
    int offsetAtPoint(const QPoint& point) const override {
        return edit().cursorPositionAt(edit().mapFromGlobal(point));
    }

    void deleteText(int from, int to) override { replaceText(from, to, {}); }
    void insertText(int at, const QString& text) override { replaceText(at, at, text); }
    void replaceText(int from, int to, const QString& text) override {
        edit().setText(edit().text().replace(from, to - from, text));
    }
};

QAccessibleInterface* make(const QString&, QObject* object) {
    if (auto* press = dynamic_cast<PressWidget*>(object)) return new AccessiblePress(press);
    if (auto* window = dynamic_cast<Window*>(object)) return new AccessibleWindow(window);
    if (auto* line = qobject_cast<QLineEdit*>(object)) return new AccessibleLine(line);
    auto* canvas = dynamic_cast<Canvas*>(object);
    if (!canvas) return nullptr;
    if (const auto* layer = dynamic_cast<const Layer*>(canvas->node))
        return new AccessibleLayer(canvas, layer->options.kind);
    return new AccessibleCanvas(canvas);
}

} // namespace

void installAccessibility() {
    static const bool once = [] {
        listenForSecrets();
        QAccessible::installFactory(make);
        return true;
    }();
    (void)once;
}
