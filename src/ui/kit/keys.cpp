#include "ui/kit/keys.h"

#include <QKeyEvent>

std::unique_ptr<Node> KeysSpec::create() const { return std::make_unique<KeysNode>(); }

bool KeysNode::handle(QKeyEvent& event) const {
    const bool isPressed = event.type() == QEvent::KeyPress; // otherwise somebody asks who would take it
    const int pressed =
        QKeyCombination(event.modifiers() & ~Qt::KeypadModifier, Qt::Key(event.key())).toCombined();
    // A copy: what it does may build this page anew.
    for (const Key& key : std::vector(static_cast<const KeysSpec&>(spec()).keys)) {
        if (key.keys.isEmpty() || key.keys[0].toCombined() != pressed || (key.when && !key.when())) continue;
        if (isPressed) perform(key.act);
        return true;
    }
    const auto take = static_cast<const KeysSpec&>(spec()).text;
    const bool typed = isPressed && take && !event.text().isEmpty() && event.text()[0].isPrint() &&
                       !(event.modifiers() & ~(Qt::ShiftModifier | Qt::KeypadModifier));
    if (typed) take(event.text());
    return typed;
}

void KeysNode::visit(const std::function<void(Node&)>& see) const {
    if (child) see(*child);
}
void KeysNode::apply(const Spec& now, const Spec*) {
    update(child, static_cast<const KeysSpec&>(now).child, this);
}
QSize KeysNode::doMeasure(int maxWidth) { return child ? child->measure(maxWidth) : QSize(0, 0); }
void KeysNode::doPlace() {
    if (child) child->place(rect());
}
