#pragma once

#include "ui/kit/drag.h"
#include "ui/kit/element.h"
#include "ui/kit/flow.h"
#include "ui/kit/focus.h"
#include "ui/kit/look.h"

#include <QMargins>
#include <optional>

struct BoxSpec : Spec {
    Element child;
    Look look;
    QMargins padding;
    bool shadow = false;
    std::unique_ptr<Node> create() const override;
};

// A surface around one child, which fills it.
class Box : public Made<Box, BoxSpec> {
public:
    explicit Box(Element child) { data().child = std::move(child); }
    Box& look(const Look& v) {
        return set([&] { data().look = v; });
    }
    Box& padding(int horizontal, int vertical) {
        return set([&] { data().padding = {horizontal, vertical, horizontal, vertical}; });
    }
    Box& padding(int all) { return padding(all, all); }
    Box& padding(QMargins v) {
        return set([&] { data().padding = v; });
    }
    Box& shadow(bool v = true) {
        return set([&] { data().shadow = v; });
    }
};
inline Box box(Element child) { return Box(std::move(child)); }

using Action = std::function<void()>;

// An action is a plain function, or one that returns a flow. Errors of both are shown as short messages.
void perform(const Action& action);
template <class F> Action action(F f) {
    if constexpr (std::is_same_v<std::invoke_result_t<F>, Task<>>)
        return [f] { startFlow(kept(f)); };
    else
        return f;
}

enum class Role { button, checkBox, radio, tab, menuItem, listItem, link, picker, expander };

struct PressSpec : Spec {
    Element child;
    Look look, hovered, down;
    QMargins padding;
    bool shadow = false, enabled = true, focusable = true, checked = false;
    bool oneStop = false; // with its neighbours, for the Tab key
    Role role = Role::button;
    QString label, tip; // the accessible name when the text inside isn't enough; the tooltip
    QString of;
    int reach = 0; // its surface lies so far beyond its sides, while what it says stays in line with the rest
    int room = 0;  // it takes presses so far beyond its looks, on all sides
    QString frameLabel; // stands in the top border, as that of a text field
    std::optional<Focus> focus;
    std::optional<Draggable> drag;
    Action tap, doubleTap, contextMenu;
    std::unique_ptr<Node> create() const override;
};

// A surface that can be pressed, with the mouse or with Space and Return.
class Press : public Made<Press, PressSpec> {
public:
    explicit Press(Element child) { data().child = std::move(child); }
    Press& look(const Look& v) { return looks(v, v, v); }
    Press& looks(const Look& normal, const Look& hovered) { return looks(normal, hovered, hovered); }
    Press& looks(const Look& normal, const Look& hovered, const Look& down) {
        return set([&] { data().look = normal, data().hovered = hovered, data().down = down; });
    }
    Press& padding(int horizontal, int vertical) {
        return set([&] { data().padding = {horizontal, vertical, horizontal, vertical}; });
    }
    Press& padding(int all) { return padding(all, all); }
    Press& padding(QMargins v) {
        return set([&] { data().padding = v; });
    }
    Press& shadow(bool v = true) {
        return set([&] { data().shadow = v; });
    }
    Press& enabled(bool v) {
        return set([&] { data().enabled = v; });
    }
    Press& focusable(bool v) {
        return set([&] { data().focusable = v; });
    }
    Press& oneStop(bool v = true) {
        return set([&] { data().oneStop = v; });
    }
    Press& role(Role v, bool checked = false) {
        return set([&] { data().role = v, data().checked = checked; });
    }
    Press& label(const QString& v) {
        return set([&] { data().label = v; });
    }
    // What it belongs to, for somebody who can't see beside what it stands.
    Press& of(const QString& v) {
        return set([&] { data().of = v; });
    }
    Press& tip(const QString& v) {
        return set([&] { data().tip = v; });
    }
    Press& reach(int v) {
        return set([&] { data().reach = v; });
    }
    Press& room(int v) {
        return set([&] { data().room = v; });
    }
    Press& frameLabel(const QString& v) {
        return set([&] { data().frameLabel = v; });
    }
    Press& focus(const Focus& v) {
        return set([&] { data().focus = v; });
    }
    Press& draggable(const Draggable& v) {
        return set([&] { data().drag = v; });
    }
    template <class F> Press& onTap(F f) {
        return set([&] { data().tap = action(std::move(f)); });
    }
    template <class F> Press& onDoubleTap(F f) {
        return set([&] { data().doubleTap = action(std::move(f)); });
    }
    template <class F> Press& onContextMenu(F f) {
        return set([&] { data().contextMenu = action(std::move(f)); });
    }
};
inline Press press(Element child) { return Press(std::move(child)); }
