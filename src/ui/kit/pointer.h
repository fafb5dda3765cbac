#pragma once

#include "ui/kit/element.h"

#include <QPointF>
#include <QSize>
#include <functional>
#include <optional>

// Where a finger, a pen or the mouse is, in an area of this size.
struct PointerAt {
    QPointF at;
    QSize area;
};

struct PointerAreaSpec : Spec {
    Element child;
    std::function<void(std::optional<PointerAt>)> hovered;
    std::function<void(const PointerAt&)> down, moved, up;
    std::function<void(const PointerAt&, double)> turned;
    QString label;
    std::unique_ptr<Node> create() const override;
};

// An area that is drawn on. Movements are told while the pointer is down.
class PointerArea : public Made<PointerArea, PointerAreaSpec> {
public:
    using Told = std::function<void(const PointerAt&)>;
    explicit PointerArea(Element child) { data().child = std::move(child); }
    // Also while nothing is pressed; told of no place when the pointer leaves.
    PointerArea& onHover(std::function<void(std::optional<PointerAt>)> v) {
        return set([&] { data().hovered = std::move(v); });
    }
    PointerArea& onDown(Told v) {
        return set([&] { data().down = std::move(v); });
    }
    PointerArea& onMove(Told v) {
        return set([&] { data().moved = std::move(v); });
    }
    PointerArea& onUp(Told v) {
        return set([&] { data().up = std::move(v); });
    }
    // The wheel, or two fingers: how many notches up.
    PointerArea& onWheel(std::function<void(const PointerAt&, double)> v) {
        return set([&] { data().turned = std::move(v); });
    }
    PointerArea& label(const QString& v) {
        return set([&] { data().label = v; });
    }
};
inline PointerArea pointerArea(Element child) { return PointerArea(std::move(child)); }
