#pragma once

#include "ui/kit/node.h"

#include <QPainter>
#include <any>

struct DrawingSpec : Spec {
    std::any state;
    bool (*same)(const std::any&, const std::any&) = nullptr;
    void (*paint)(const std::any&, QPainter&, const QRectF&) = nullptr;
    std::unique_ptr<Node> create() const override;
};

// A picture that is painted from a few values, and again only when they change:
//     struct Bar { double share; bool operator==(const Bar&) const = default;
//                  void paint(QPainter&, const QRectF& in) const; };
//     drawing(Bar{0.4}).height(6)
class Drawing : public Made<Drawing, DrawingSpec> {
public:
    template <class Picture> static Drawing of(Picture picture) {
        Drawing drawing;
        drawing.data().state = std::move(picture);
        drawing.data().same = [](const std::any& a, const std::any& b) {
            const auto *x = std::any_cast<Picture>(&a), *y = std::any_cast<Picture>(&b);
            return x && y && *x == *y;
        };
        drawing.data().paint = [](const std::any& state, QPainter& painter, const QRectF& in) {
            std::any_cast<const Picture&>(state).paint(painter, in);
        };
        return drawing;
    }
};
template <class Picture> Drawing drawing(Picture picture) { return Drawing::of(std::move(picture)); }
