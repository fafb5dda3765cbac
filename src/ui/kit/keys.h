#pragma once

#include "ui/kit/box.h"
#include "ui/kit/node.h"

#include <QKeySequence>

class QKeyEvent;

// A key and what it does. It is asked after the control that has the focus, from the innermost element out,
// so a field keeps the keys that it needs for typing.
struct Key {
    QKeySequence keys;
    Action act;
    std::function<bool()> when = nullptr; // otherwise the key goes on
};

struct KeysSpec : Spec {
    Element child;
    std::vector<Key> keys;
    std::function<void(const QString&)> text;
    std::unique_ptr<Node> create() const override;
};
class Keys : public Made<Keys, KeysSpec> {
public:
    Keys(std::vector<Key> keys, Element child) {
        data().keys = std::move(keys), data().child = std::move(child);
    }
    // Letters that no field takes.
    Keys& onText(std::function<void(const QString&)> v) {
        return set([&] { data().text = std::move(v); });
    }
};
// Keys that work anywhere on the page or dialog on which this element stands.
inline Keys withKeys(std::vector<Key> keys, Element child) { return Keys(std::move(keys), std::move(child)); }

class KeysNode : public Node {
public:
    bool handle(QKeyEvent& event) const;

private:
    void visit(const std::function<void(Node&)>& see) const override;
    void paint(QPainter& painter, const QRect& clip) override { paintChildren(*this, painter, clip); }
    void apply(const Spec& now, const Spec* before) override;
    QSize doMeasure(int maxWidth) override;
    void doPlace() override;
    std::unique_ptr<Node> child;
};
