#pragma once

#include "ui/kit/box.h"

struct PanelSpec : Spec {
    Element child;
    QMargins padding;
    bool selected = false;
    QString label, tip;
    Action tap, contextMenu;
    std::optional<Draggable> drag;
    std::unique_ptr<Node> create() const override;
};

// The card surface of every page. A panel inside another is flatter and casts no shadow.
class Panel : public Made<Panel, PanelSpec> {
public:
    Panel(Element child, int padding) {
        data().child = std::move(child), data().padding = {padding, padding, padding, padding};
    }
    Panel& padding(int horizontal, int vertical) {
        return set([&] { data().padding = {horizontal, vertical, horizontal, vertical}; });
    }
    Panel& padding(QMargins v) {
        return set([&] { data().padding = v; });
    }
    Panel& selected(bool v) {
        return set([&] { data().selected = v; });
    }
    Panel& label(const QString& v) {
        return set([&] { data().label = v; });
    }
    Panel& tip(const QString& v) {
        return set([&] { data().tip = v; });
    }
    Panel& draggable(const Draggable& v) {
        return set([&] { data().drag = v; });
    }
    template <class F> Panel& onTap(F f) {
        return set([&] { data().tap = action(std::move(f)); });
    }
    template <class F> Panel& onContextMenu(F f) {
        return set([&] { data().contextMenu = action(std::move(f)); });
    }
};
inline Panel panel(Element child, int padding = 20) { return {std::move(child), padding}; }
