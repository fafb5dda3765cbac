#include "ui/kit/node.h"
#include "ui/kit/accessible.h"
#include "ui/kit/look.h"

#include <QStringList>
#include <QWidget>
#include <algorithm>
#include <typeinfo>

Node::~Node() { accessible::gone(*this); }

static bool matches(const Node& node, const Spec& wanted) {
    const Spec& now = node.spec();
    return typeid(now) == typeid(wanted) && now.key == wanted.key && now.kind() == wanted.kind();
}

void Node::take(const std::shared_ptr<Spec>& wanted) {
    const auto before = std::exchange(current, wanted);
    if (!before || before->room != wanted->room) relayout();
    apply(*wanted, before.get());
    accessible::built(*this, before.get());
}

void Node::update(std::unique_ptr<Node>& standing, const Element& wanted, Node* parent) {
    if (!wanted) {
        if (!standing) return;
        standing.reset();
        return parent->relayout();
    }
    const auto& spec = wanted.get();
    if (standing && matches(*standing, *spec)) return standing->take(spec);
    // What stood there goes last: a text field hands over its cursor.
    const auto before = std::exchange(standing, spec->create());
    standing->above = parent;
    standing->take(spec);
}

void Node::update(std::vector<std::unique_ptr<Node>>& standing, const Elements& wanted, Node* parent) {
    std::vector<std::unique_ptr<Node>> before;
    before.swap(standing);
    standing.reserve(wanted.size());
    size_t next = 0; // most children stand where they stood
    bool moved = false;
    for (const Element& element : wanted) {
        if (!element) continue;
        std::unique_ptr<Node> node;
        while (next < before.size() && !before[next]) ++next;
        auto match = before.begin() + next;
        if (match == before.end() || !matches(**match, *element.get())) {
            match = std::find_if(match, before.end(),
                                 [&](const auto& n) { return n && matches(*n, *element.get()); });
            moved = true;
        }
        if (match != before.end()) node = std::move(*match);
        update(node, element, parent);
        standing.push_back(std::move(node));
    }
    moved |= std::any_of(before.begin(), before.end(), [](const auto& n) { return bool(n); });
    before.clear();
    if (moved) parent->relayout();
}

QSize Node::measure(int maxWidth) {
    maxWidth = std::max(0, maxWidth);
    for (auto& known : measured)
        if (known.maxWidth == maxWidth) return known.size;

    const Room room = current ? current->room : Room();
    int width = maxWidth;
    if (room.maxWidth >= 0) width = std::min(width, room.maxWidth);
    if (room.width >= 0) width = room.width;
    QSize size = doMeasure(width);
    size.setWidth(room.width >= 0 ? room.width : std::max(size.width(), std::min(room.minWidth, maxWidth)));
    if (room.maxWidth >= 0) size.setWidth(std::min(size.width(), room.maxWidth));
    size.setHeight(room.height >= 0 ? room.height : std::max(size.height(), room.minHeight));
    if (room.maxHeight >= 0) size.setHeight(std::min(size.height(), room.maxHeight));
    measured[1] = measured[0];
    measured[0] = {maxWidth, size};
    return size;
}

void Node::place(QRect rect) {
    if (placed == rect && !stale) return;
    if (placed != rect && above && above->canvas()) {
        repaint();
        placed = rect;
        repaint();
    }
    placed = rect;
    stale = false;
    doPlace();
}

bool Node::hasRaisedLabel() const {
    if (widget()) return false;
    int children = 0;
    bool raised = false;
    visit([&](Node& child) { raised = child.hasRaisedLabel(), ++children; });
    return children == 1 && raised;
}

QWidget* Node::canvas() const {
    for (const Node* n = this; n; n = n->above)
        if (QWidget* w = n->widget()) return w;
    return nullptr;
}

void Node::relayout() {
    accessible::treeChanged();
    Node* n = this;
    for (;; n = n->above) {
        n->stale = true;
        n->measured[0].maxWidth = n->measured[1].maxWidth = -1;
        if (!n->above) break;
    }
    n->layoutWanted();
}

void Node::repaint() {
    if (QWidget* w = above ? above->canvas() : canvas()) w->update(placed.marginsAdded(overhang()));
    if (QWidget* w = widget()) w->update();
}

Node* findNamed(const Node& in, const QString& name) {
    Node* found = nullptr;
    in.visit([&](Node& child) {
        if (!found) found = child.spec().name == name ? &child : findNamed(child, name);
    });
    return found;
}

QString wordsIn(const Node& node) {
    QStringList words;
    node.visit([&](Node& child) {
        const QString text = child.shownText().isEmpty() ? wordsIn(child) : child.shownText();
        if (!text.isEmpty()) words << text;
    });
    return words.join(u' ');
}

void paintChildren(const Node& node, QPainter& painter, const QRect& clip) {
    node.visit([&](Node& child) {
        // Something inside may cast a shadow.
        if (child.rect().marginsAdded(shadowMargins).intersects(clip)) child.paint(painter, clip);
    });
}
