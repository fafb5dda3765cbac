#include "ui/shop/photo_viewer.h"
#include "data/edit.h"
#include "models/format.h"
#include "ui/kit/controls.h"
#include "ui/kit/layer.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/zoom_picture.h"
#include "ui/shop/allowed.h"

namespace {

class PhotoViewer : public View {
public:
    PhotoViewer(QString jobId, QString file, Leave leave)
        : jobId(std::move(jobId))
        , file(std::move(file))
        , leave(std::move(leave)) {
        follow(*store);
    }

private:
    std::optional<JobPhoto> photo() const {
        const Ref<Job> job = store->job(jobId);
        if (!job) return {};
        const auto at = std::ranges::find(job->photos, file, &JobPhoto::file);
        return at == job->photos.end() ? std::nullopt : std::optional(*at);
    }
    Element build() override {
        const auto now = photo();
        if (!now) return leave(), Element(); // deleted, perhaps elsewhere
        return box(fullPage({.title = fmtDateTime(now->at),
                             .close = leave,
                             .actions = {iconButton("delete_outline", tr("Delete photo"),
                                                    [this] { start(remove()); })},
                             .body = padded({16, 16, 16, 8}, filling(zoomPicture(store->mediaFile(file))))}))
            .look({.fill = theme::black});
    }
    Task<> remove() {
        const bool wanted = co_await shown(confirm({.title = tr("Delete photo?"),
                                                    .message = tr("The photo is removed from this job."),
                                                    .confirmLabel = tr("Delete"),
                                                    .destructive = true}));
        const auto now = photo();
        if (!wanted || !now || !mayChangeData()) co_return;
        edit([&](AppStore& shop) { shop.removePhoto(shop.job(jobId), *now); });
        leave();
    }

    const QString jobId, file;
    const Leave leave;
};

} // namespace

void showPhoto(const QString& jobId, const QString& file) {
    openLayer([=](Leave leave) { return view<PhotoViewer>(jobId, file, leave); }, {.kind = LayerKind::page});
}
