#include "ui/shared/take_photo.h"
#include "l10n/l10n.h"
#include "ui/kit/controls.h"
#include "ui/kit/layer.h"
#include "ui/kit/page_parts.h"
#include "ui/shared/camera.h"

namespace {

struct Taken {
    QImage image;
    std::exception_ptr error;
};

class PhotoPage : public View {
public:
    explicit PhotoPage(LeaveWith<Taken> leave)
        : leave(std::move(leave))
        , camera(openCamera({.seen = [this](const QImage& image) { now = image, refresh(); },
                             .failed =
                                 [this](std::exception_ptr error) {
                                     this->leave({{}, error});
                                 }})) {}

private:
    Element build() override {
        const auto take = [this] { leave({now, {}}); };
        const auto button = filledButton(tr("Take photo"), take, "photo_camera").enabled(!now.isNull());
        return fullPage({.title = tr("Take photo"),
                         .close = [this] { leave(); },
                         .body = cameraPicture(now),
                         .bottom = centered(button)});
    }
    LeaveWith<Taken> leave;
    QImage now;
    std::unique_ptr<Camera> camera;
};

} // namespace

Task<std::optional<QImage>> takePhoto() {
    const auto taken = co_await ask<Taken>([](LeaveWith<Taken> leave) { return view<PhotoPage>(leave); },
                                           {.kind = LayerKind::page});
    if (!taken) co_return std::nullopt;
    if (taken->error) std::rethrow_exception(taken->error);
    co_return taken->image;
}
