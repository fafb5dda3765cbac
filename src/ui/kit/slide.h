#pragma once

#include "ui/kit/element.h"
#include "ui/kit/view.h"

#include <QVariantAnimation>

// A value that a view moves from one end to the other.
class Movement {
public:
    explicit Movement(View& view, double at = 0);
    void to(double end, int ms = 160);
    void jump(double to);
    double at() const { return now; }

private:
    View& view;
    QVariantAnimation animation;
    double now;
};

struct SlideSpec : Spec {
    Element child;
    double share = 1;
    std::unique_ptr<Node> create() const override;
};

// Comes in from the left: so much of its child's width is there.
class Slide : public Made<Slide, SlideSpec> {
public:
    Slide(double share, Element child) { data().share = share, data().child = std::move(child); }
};
inline Slide slide(double share, Element child) { return {share, std::move(child)}; }
