#include "ui/kit/in_place.h"

#include <QWidget>

int Place::windowWidth() const { return node.canvas()->window()->width(); }

namespace {

class InPlaceNode : public Wrapper {
    void apply(const Spec& now, const Spec*) override {
        wrap(static_cast<const InPlaceSpec&>(now).make(Place(*this)));
    }
};

} // namespace

std::unique_ptr<Node> InPlaceSpec::create() const { return std::make_unique<InPlaceNode>(); }
