#pragma once

#include "ui/kit/element.h"

struct VeilSpec : Spec {
    Element child;
    bool drawn = false;
    std::unique_ptr<Node> create() const override;
};

// Behind a drawn veil things can still be read, but neither pressed nor reached by the keyboard.
class Veil : public Made<Veil, VeilSpec> {
public:
    Veil(bool drawn, Element child) { data().drawn = drawn, data().child = std::move(child); }
};
inline Veil veil(bool drawn, Element child) { return {drawn, std::move(child)}; }
