#include "ui/kit/accessible_parts.h"
#include "ui/kit/focus.h"
#include "ui/kit/layer_node.h"
#include "ui/kit/scroll_node.h"

#include <QHash>
#include <QPointer>
#include <QWidget>
#include <QWindow>

unsigned& treeVersion() {
    static unsigned version = 1;
    return version;
}

const TextSpec* spokenText(const Node& node) {
    const auto* text = dynamic_cast<const TextSpec*>(&node.spec());
    return text && text->says != Says::nothing && !text->text.trimmed().isEmpty() ? text : nullptr;
}

bool isNews(const Node& node) {
    const TextSpec* text = spokenText(node);
    const auto* canvas = text ? dynamic_cast<const Canvas*>(node.canvas()) : nullptr;
    const auto* layer = canvas ? dynamic_cast<const Layer*>(canvas->node) : nullptr;
    return text && (text->says == Says::problem || text->says == Says::news ||
                    (layer && layer->options.kind == LayerKind::note));
}

static const Node* onlyChild(const Node& node) {
    const Node* found = nullptr;
    int count = 0;
    node.visit([&](const Node& child) { found = &child, ++count; });
    return count == 1 ? found : nullptr;
}
bool isWalkedList(const Node& area) {
    if (!area.parent() || !dynamic_cast<const FocusAreaSpec*>(&area.spec())) return false;
    for (const Node* n = onlyChild(area); n && !n->widget(); n = onlyChild(*n))
        if (dynamic_cast<const RowPlaces*>(n)) return true;
    return false;
}

static bool isList(const Node& node) {
    if (!dynamic_cast<const RowPlaces*>(&node)) return false;
    const auto* canvas = dynamic_cast<const Canvas*>(node.canvas());
    return !canvas || !canvas->node || !isWalkedList(*canvas->node);
}

const Node* listAround(const Node& node) {
    for (const Node* n = node.parent(); n && !n->widget(); n = n->parent())
        if (isList(*n)) return n;
    return nullptr;
}

static void collect(const Node& in, Accessibles& found) {
    in.visit([&](Node& child) {
        if (QWidget* widget = child.widget()) {
            // The page of a scrolling area stands in its viewport.
            QWidget* around = widget->parentWidget();
            const bool scrolls = around != in.canvas() && around->parentWidget() == in.canvas();
            found << QAccessible::queryAccessibleInterface(scrolls ? around : widget);
        } else if (isList(child) || spokenText(child)) {
            found << accessibleOf(child);
        } else {
            collect(child, found);
        }
    });
}
Accessibles accessiblesIn(const Node& node) {
    Accessibles found;
    collect(node, found);
    return found;
}

namespace {

class Painted : public QAccessibleInterface {
public:
    explicit Painted(const Node& node)
        : node(&node) {}
    const Node* node; // none when it has gone

private:
    bool isValid() const override { return node; }
    QObject* object() const override { return nullptr; }
    QWindow* window() const override { return node ? node->canvas()->window()->windowHandle() : nullptr; }
    QAccessibleInterface* parent() const override {
        if (!node) return nullptr;
        if (const Node* list = listAround(*node)) return accessibleOf(*list);
        return QAccessible::queryAccessibleInterface(node->canvas());
    }
    const Accessibles& children() const {
        return known.get([this] { return node && isList(*node) ? accessiblesIn(*node) : Accessibles(); });
    }
    int childCount() const override { return int(children().size()); }
    QAccessibleInterface* child(int i) const override { return children().value(i); }
    int indexOfChild(const QAccessibleInterface* child) const override {
        return int(children().indexOf(const_cast<QAccessibleInterface*>(child)));
    }
    QAccessibleInterface* childAt(int x, int y) const override {
        for (QAccessibleInterface* child : children())
            if (child->rect().contains(x, y)) return child;
        return nullptr;
    }

    QString text(QAccessible::Text kind) const override {
        const TextSpec* words = node && kind == QAccessible::Name ? spokenText(*node) : nullptr;
        return words ? words->heard() : QString();
    }
    void setText(QAccessible::Text, const QString&) override {}
    QRect rect() const override {
        if (!node) return {};
        return {node->canvas()->mapToGlobal(node->rect().topLeft()), node->rect().size()};
    }
    QAccessible::Role role() const override {
        if (!node) return QAccessible::NoRole;
        if (isList(*node)) return QAccessible::List;
        if (isNews(*node)) return QAccessible::Notification;
        const TextSpec* words = spokenText(*node);
        return words && words->says == Says::heading ? QAccessible::Heading : QAccessible::StaticText;
    }
    QAccessible::State state() const override {
        QAccessible::State state;
        state.readOnly = true;
        state.invisible = !node || !node->canvas()->isVisible();
        return state;
    }
    KnownAccessibles known;
};

class Words : public QAccessibleInterface {
public:
    Words(QWidget& on, QString words)
        : on(&on)
        , words(std::move(words)) {}

private:
    bool isValid() const override { return on; }
    QObject* object() const override { return nullptr; }
    QWindow* window() const override { return on ? on->window()->windowHandle() : nullptr; }
    QAccessibleInterface* parent() const override { return QAccessible::queryAccessibleInterface(on); }
    int childCount() const override { return 0; }
    QAccessibleInterface* child(int) const override { return nullptr; }
    int indexOfChild(const QAccessibleInterface*) const override { return -1; }
    QAccessibleInterface* childAt(int, int) const override { return nullptr; }
    QString text(QAccessible::Text kind) const override {
        return kind == QAccessible::Name ? words : QString();
    }
    void setText(QAccessible::Text, const QString&) override {}
    QRect rect() const override { return {}; }
    QAccessible::Role role() const override { return QAccessible::Notification; }
    QAccessible::State state() const override { return {}; }

    const QPointer<QWidget> on;
    const QString words;
};

QHash<const Node*, QAccessible::Id>& painted() {
    static auto* all = new QHash<const Node*, QAccessible::Id>;
    return *all;
}

} // namespace

QAccessibleInterface* accessibleOf(const Node& node) {
    auto& id = painted()[&node];
    if (!id) id = QAccessible::registerAccessibleInterface(new Painted(node));
    return QAccessible::accessibleInterface(id);
}

QAccessibleInterface* accessibleWords(QWidget& on, const QString& words) {
    static QAccessible::Id last = 0;
    if (last) QAccessible::deleteAccessibleInterface(last);
    last = QAccessible::registerAccessibleInterface(new Words(on, words));
    return QAccessible::accessibleInterface(last);
}

void forgetAccessible(const Node& node) {
    if (painted().isEmpty()) return;
    const auto id = painted().take(&node);
    if (!id) return;
    ++treeVersion();
    static_cast<Painted*>(QAccessible::accessibleInterface(id))->node = nullptr;
    QAccessible::deleteAccessibleInterface(id);
}
