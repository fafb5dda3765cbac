#include "ui/kit/zoom_picture.h"
#include "l10n/l10n.h"
#include "ui/kit/controls.h"
#include "ui/kit/drawing.h"
#include "ui/kit/keys.h"
#include "ui/kit/labels.h"
#include "ui/kit/picture.h"
#include "ui/kit/pointer.h"
#include "ui/kit/progress.h"
#include "ui/kit/view.h"
#include "util/background.h"

#include <cmath>

namespace {

constexpr double nearest = 6;

struct Sight {
    QImage image;
    double zoom = 1;
    QPointF middle; // what stands in the middle, counted from that of the picture, at its whole size

    bool operator==(const Sight& other) const {
        return image.cacheKey() == other.image.cacheKey() && zoom == other.zoom && middle == other.middle;
    }
    QSizeF sizeIn(QSizeF area) const { return QSizeF(image.size()).scaled(area, Qt::KeepAspectRatio) * zoom; }
    void paint(QPainter& painter, const QRectF& in) const {
        QRectF to(QPointF(), sizeIn(in.size()));
        to.moveCenter(in.center() - middle * zoom);
        painter.save();
        painter.setClipRect(in, Qt::IntersectClip);
        painter.setRenderHint(QPainter::SmoothPixmapTransform);
        painter.drawImage(to, image);
        painter.restore();
    }
    // No more of it leaves the area than has to.
    void keepIn(QSizeF area) {
        const QSizeF beyond = (sizeIn(area) - area) / 2 / zoom;
        const auto within = [](double at, double most) { return std::clamp(at, -most, most); };
        middle = {within(middle.x(), std::max(0.0, beyond.width())),
                  within(middle.y(), std::max(0.0, beyond.height()))};
    }
    // The point under the pointer stays there.
    void bring(double nearer, QPointF fromMiddle, QSizeF area) {
        const double before = std::exchange(zoom, std::clamp(zoom * nearer, 1.0, nearest));
        middle += fromMiddle * (1 / before - 1 / zoom);
        keepIn(area);
    }
};

class ZoomPicture : public View {
public:
    explicit ZoomPicture(const PictureToZoom& picture)
        : picture(picture) {
        start(load());
    }

private:
    Element build() override {
        if (isReading) return centered(spinner(32));
        if (sight.image.isNull()) return centered(icon("broken_image", 48, theme::secondary));
        const auto zoomBy = [this](double factor) {
            return [this, factor] {
                sight.bring(factor, {}, area);
                refresh();
            };
        };
        const auto buttons =
            row({iconButton("remove", tr("Smaller"), zoomBy(1 / 1.5)).enabled(sight.zoom > 1),
                 iconButton("add", tr("Larger"), zoomBy(1.5)).enabled(sight.zoom < nearest)})
                .gap(0);
        return withKeys({{Qt::Key_Plus, zoomBy(1.5)}, {Qt::Key_Minus, zoomBy(1 / 1.5)}},
                        column({stack({looking()}).grow(), row({buttons}).along(Along::center)}).gap(8));
    }
    Element looking() {
        return pointerArea(drawing(sight))
            .onDown([this](const PointerAt& p) { grip = p.at; })
            .onMove([this](const PointerAt& p) {
                sight.middle -= (p.at - std::exchange(grip, p.at)) / sight.zoom;
                sight.keepIn(area = p.area);
                refresh();
            })
            .onWheel([this](const PointerAt& p, double notches) {
                area = p.area;
                sight.bring(std::pow(1.25, notches), p.at - QRectF(QPointF(), area).center(), area);
                refresh();
            })
            .label(picture.label);
    }
    Task<> load() {
        sight.image = co_await shown(picture.draw());
        isReading = false;
        refresh();
    }

    const PictureToZoom picture;
    Sight sight;
    QSizeF area{1, 1};
    QPointF grip;
    bool isReading = true;
};

} // namespace

static Task<QImage> readInBackground(QString file) {
    static Background reading(1);
    constexpr QSize enough(4096, 4096); // for six times a large window
    co_return co_await reading.run([file, enough] { return readPicture({}, file, enough, true); });
}

Element zoomPicture(const QString& file) {
    return zoomPicture(
        {.key = file, .label = tr("Photo"), .draw = [file] { return readInBackground(file); }});
}
Element zoomPicture(const PictureToZoom& picture) { return view<ZoomPicture>(picture).key(picture.key); }
