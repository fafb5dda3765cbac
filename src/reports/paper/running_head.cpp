#include "reports/paper/layout.h"

#include <algorithm>

namespace paper {
namespace {

class UnderHead : public Block {
public:
    UnderHead(BlockPtr head, BlockPtr body)
        : head_(std::move(head))
        , body_(std::move(body)) {}

    double width() const override { return std::max(head_->width(), body_->width()); }
    double height(double width) const override { return head_->height(width) + body_->height(width); }
    double baseline(double width) const override { return head_->baseline(width); }

    void draw(cairo_t* canvas, const Rect& place) const override {
        const double above = head_->height(place.width);
        head_->draw(canvas, {place.x, place.y, place.width, above});
        body_->draw(canvas, {place.x, place.y + above, place.width, place.height - above});
    }

    Broken breakAt(double width, Room room) const override {
        const double above = head_->height(width);
        const Broken body = body_->breakAt(width, {room.left - above, room.page - above});
        if (!body.fits) return Block::breakAt(width, room);
        return {make<UnderHead>(head_, body.fits), body.rest ? make<UnderHead>(head_, body.rest) : nullptr};
    }

private:
    BlockPtr head_, body_;
};

} // namespace

BlockPtr underHead(BlockPtr head, BlockPtr body) { return make<UnderHead>(std::move(head), std::move(body)); }

} // namespace paper
