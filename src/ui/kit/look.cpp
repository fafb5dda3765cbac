#include "ui/kit/look.h"

#include <QCache>
#include <QLinearGradient>
#include <QPainter>
#include <cmath>
#include <vector>

// Round corners, gradients and shadows are dear to paint, and most surfaces look alike. Each is painted once
// into a picture no wider or higher than it needs to be. From then on its corners are copied to their places,
// and what lies between them is copied as often as it takes.

namespace {

// Copies pictures pixel by pixel, whatever the density of the display.
class Copier {
public:
    explicit Copier(QPainter& painter)
        : painter(painter)
        , toDevice(painter.deviceTransform())
        , density(toDevice.m11()) {}

    bool works() const {
        return toDevice.type() <= QTransform::TxScale && toDevice.m22() == density && density > 0;
    }
    QRect map(const QRectF& rect) const { return toDevice.mapRect(rect).toRect(); }
    int pixels(double length) const { return int(std::lround(length * density)); }

    template <class Draw> void draw(Draw copy) const {
        // Pixels aren't mixed here; with this hint Qt would go the long way.
        const bool smooth = painter.testRenderHint(QPainter::SmoothPixmapTransform);
        painter.setRenderHint(QPainter::SmoothPixmapTransform, false);
        inPixels(copy);
        painter.setRenderHint(QPainter::SmoothPixmapTransform, smooth);
    }
    template <class Draw> void inPixels(Draw copy) const {
        const QPoint shift(int(toDevice.dx()), int(toDevice.dy()));
        if (toDevice == QTransform::fromTranslate(shift.x(), shift.y())) {
            return copy([&](QPoint at, const QImage& image, const QRect& part) {
                painter.drawImage(at - shift, image, part);
            });
        }
        const QTransform before = painter.worldTransform();
        painter.setWorldTransform(toDevice.inverted() * before);
        copy([&](QPoint at, const QImage& image, const QRect& part) { painter.drawImage(at, image, part); });
        painter.setWorldTransform(before);
    }

    QPainter& painter;
    const QTransform toDevice;
    const double density;
};

// A side of a picture and of the place that it fills: both ends as they are, the middle over and over.
struct Side {
    struct Piece {
        int to, from, length;
    };
    static std::vector<Piece> pieces(int start, int length, int pictureLength, int end) {
        if (length == pictureLength) return {{start, 0, length}};
        std::vector<Piece> all{{start, 0, end}};
        const int middle = pictureLength - 2 * end;
        for (int at = end; at < length - end; at += middle)
            all.push_back({start + at, end, std::min(middle, length - end - at)});
        all.push_back({start + length - end, pictureLength - end, end});
        return all;
    }
};

constexpr int middle = 128; // of a picture that is wider than its ends

void paintDirectly(QPainter& painter, const QRectF& rect, const Look& look) {
    const double edge = qAlpha(look.border) ? look.borderWidth : 0;
    const QRectF in = rect.adjusted(edge / 2, edge / 2, -edge / 2, -edge / 2);
    const double radius = std::min({look.radius, in.width() / 2, in.height() / 2});
    painter.setPen(edge > 0 ? QPen(theme::color(look.border), edge) : QPen(Qt::NoPen));
    if (look.fillTo) {
        QLinearGradient gradient(rect.topLeft(), rect.bottomLeft());
        gradient.setColorAt(0, theme::color(look.fill));
        gradient.setColorAt(1, theme::color(look.fillTo));
        painter.setBrush(gradient);
    } else {
        painter.setBrush(qAlpha(look.fill) ? QBrush(theme::color(look.fill)) : QBrush(Qt::NoBrush));
    }
    if (radius > 0)
        painter.drawRoundedRect(in, radius, radius);
    else
        painter.drawRect(in);
}

// What a picture was painted from.
struct Painted {
    QSize size;
    double density;
    Look look;
    bool isShadow = false;
    bool operator==(const Painted&) const = default;
    friend size_t qHash(const Painted& p, size_t seed) {
        return qHashMulti(seed, p.size.width(), p.size.height(), p.density, p.isShadow, p.look.fill,
                          p.look.fillTo, p.look.border, p.look.radius, p.look.borderWidth);
    }
};
struct Picture {
    QImage image;
    QMargins empty = {}; // there is nothing to see so far in from the edges
};
template <class Paint> const Picture& picture(const Painted& key, QSize size, Paint paint) {
    static QCache<Painted, Picture> known(64 << 20);
    if (const Picture* old = known.object(key)) return *old;
    auto* fresh = new Picture{QImage(size, QImage::Format_ARGB32_Premultiplied)};
    paint(*fresh);
    known.insert(key, fresh, fresh->image.sizeInBytes());
    return *fresh;
}

// A colour at a share of its opacity, from 0 to 255.
QRgb faded(QRgb premultiplied, uint share) {
    const auto part = [&](int shift) {
        return (((premultiplied >> shift) & 0xFF) * share + 127) / 255 << shift;
    };
    return share == 255 ? premultiplied : part(24) | part(16) | part(8) | part(0);
}

QRgb over(QRgb top, QRgb below) { return top + faded(below, 255 - uint(qAlpha(top))); }

// How far each pixel lies outside of a round shape; less than nothing inside of it. Qt's own shapes would do,
// but it spreads the painting of each over many threads, and waits longer for them than this takes.
class Outline {
public:
    Outline(const QRectF& shape, double radius, double density)
        : middle(shape.center() * density)
        , straightX(density * (shape.width() / 2 - radius))
        , straightY(density * (shape.height() / 2 - radius))
        , radius(radius * density) {}
    double distance(int x, int y) const {
        const double aside = std::abs(x + 0.5 - middle.x()) - straightX,
                     above = std::abs(y + 0.5 - middle.y()) - straightY;
        if (aside <= 0 || above <= 0) return std::max(aside, above) - radius;
        return std::sqrt(aside * aside + above * above) - radius;
    }

private:
    const QPointF middle;
    const double straightX, straightY, radius;
};
// What a pixel has of a shape whose edge is so far away, from 0 to 255.
uint covered(double distance) { return uint(255 * std::clamp(0.5 - distance, 0.0, 1.0) + 0.5); }

const QImage& pictureOf(const Look& look, QSize size, double density) {
    const auto paint = [&](Picture& picture) {
        const double edge = qAlpha(look.border) ? look.borderWidth / 2 : 0;
        const QRectF in = QRectF(QPointF(0, 0), QSizeF(size) / density).adjusted(edge, edge, -edge, -edge);
        const Outline outline(in, std::min({look.radius, in.width() / 2, in.height() / 2}), density);
        const QRgb border = qPremultiply(look.border);
        for (int y = 0; y < size.height(); ++y) {
            const double share = (y + 0.5) / size.height();
            const QRgb fill = qPremultiply(look.fillTo ? mix(look.fill, look.fillTo, share) : look.fill);
            auto* line = reinterpret_cast<QRgb*>(picture.image.scanLine(y));
            for (int x = 0; x < size.width(); ++x) {
                const double away = outline.distance(x, y);
                line[x] = faded(fill, covered(away));
                if (edge <= 0) continue;
                const uint ring = covered(away - edge * density) - covered(away + edge * density);
                if (ring) line[x] = over(faded(border, ring), line[x]);
            }
        }
    };
    return picture({size, density, look}, size, paint).image;
}

// 28 down, blurred by 56, 32 smaller than the panel on every side.
constexpr double sigma = 28, spread = 32, down = 28;
constexpr int reachAside = shadowMargins.left(), reachAbove = shadowMargins.top(),
              reachBelow = shadowMargins.bottom();
constexpr int corner = 116; // what a shadow's end takes of the panel

// How dark it is along one side of a panel.
std::vector<double> profile(int pixels, double density, double length, double start, double shift) {
    std::vector<double> values(static_cast<size_t>(pixels));
    const double from = spread + shift, to = length - spread + shift, soft = sigma * std::sqrt(2.0);
    for (int i = 0; i < pixels; ++i) {
        const double at = (i + 0.5) / density - start;
        values[size_t(i)] = std::max(0.0, std::erf((at - from) / soft) - std::erf((at - to) / soft)) / 2;
    }
    return values;
}

// The shadow of a panel of so many pixels, with the panel cut out.
const Picture& shadowOf(QSize pixels, QMargins around, double radius, double density) {
    const Painted key{pixels, density, {.radius = radius}, true};
    return picture(key, pixels.grownBy(around), [&](Picture& picture) {
        QImage& image = picture.image;
        QRect dark;
        const QSizeF panel = QSizeF(pixels) / density;
        const Outline outline({QPointF(reachAside, reachAbove), panel}, radius, density);
        const auto across = profile(image.width(), density, panel.width(), reachAside, 0);
        const auto along = profile(image.height(), density, panel.height(), reachAbove, down);
        for (int y = 0; y < image.height(); ++y) {
            auto* line = reinterpret_cast<QRgb*>(image.scanLine(y));
            for (int x = 0; x < image.width(); ++x) {
                const double beside = (255 - covered(outline.distance(x, y))) / 255.0;
                line[x] = QRgb(0xF2 * along[size_t(y)] * across[size_t(x)] * beside + 0.5) << 24;
                if (line[x]) dark |= QRect(x, y, 1, 1);
            }
        }
        picture.empty = {dark.left(), dark.top(), image.width() - 1 - dark.right(),
                         image.height() - 1 - dark.bottom()};
    });
}

} // namespace

QRgb mix(QRgb a, QRgb b, double t) {
    if (a == b) return a;
    // A colour without any opacity lends its share, not its black.
    if (!qAlpha(a)) a = b & 0xFFFFFF;
    if (!qAlpha(b)) b = a & 0xFFFFFF;
    const auto part = [t](int from, int to) { return int(from + (to - from) * t + 0.5); };
    return qRgba(part(qRed(a), qRed(b)), part(qGreen(a), qGreen(b)), part(qBlue(a), qBlue(b)),
                 part(qAlpha(a), qAlpha(b)));
}

void paintLook(QPainter& painter, const QRectF& rect, const Look& look) {
    if (!qAlpha(look.fill) && !look.fillTo && !qAlpha(look.border)) return;
    if (!look.radius && !look.fillTo && !qAlpha(look.border))
        return painter.fillRect(rect, theme::color(look.fill));
    Copier copier(painter);
    if (!copier.works()) return paintDirectly(painter, rect, look);
    const QRect place = copier.map(rect);
    const int end =
        int(std::ceil((std::min(look.radius, rect.height() / 2) + look.borderWidth + 1) * copier.density));
    const int width = std::min(place.width(), 2 * end + middle);
    // A gradient needs its whole height; a picture of a very high one isn't worth its memory.
    if (width * place.height() > 2'000'000) return paintDirectly(painter, rect, look);
    const QImage& surface = pictureOf(look, {width, place.height()}, copier.density);
    copier.draw([&](auto copy) {
        for (const auto& x : Side::pieces(place.x(), place.width(), width, end))
            copy({x.to, place.y()}, surface, {x.from, 0, x.length, place.height()});
    });
}

void paintShadow(QPainter& painter, const QRect& panel, double radius) {
    if (std::min(panel.width(), panel.height()) <= 64) return;
    Copier copier(painter);
    if (!copier.works()) return;
    const QRect there = copier.map(panel);
    const QMargins around(copier.pixels(reachAside), copier.pixels(reachAbove), copier.pixels(reachAside),
                          copier.pixels(reachBelow));
    const int end = copier.pixels(corner + reachAside);
    const int most = 2 * copier.pixels(corner) + middle;
    const Picture& shadow = shadowOf(there.size().boundedTo({most, most}), around, radius, copier.density);

    const int round = copier.pixels(radius);
    const QRect all = there.marginsAdded(around);
    const QRegion seen =
        QRegion(all.marginsRemoved(shadow.empty)) - there.adjusted(round, round, -round, -round);
    const auto columns = Side::pieces(all.x(), all.width(), shadow.image.width(), end);
    const auto rows = Side::pieces(all.y(), all.height(), shadow.image.height(), end);
    copier.draw([&](auto copy) {
        for (const auto& y : rows)
            for (const auto& x : columns)
                for (const QRect& part : seen& QRect(x.to, y.to, x.length, y.length))
                    copy(part.topLeft(), shadow.image, part.translated(x.from - x.to, y.from - y.to));
    });
}

void paintPixels(QPainter& painter, const QRect& part, const std::function<QImage(const QRect&)>& pixels) {
    const Copier copier(painter);
    const QPoint origin = copier.map({0, 0, 0, 0}).topLeft();
    const QRect all = copier.map(part);
    // Not all at once: Qt would wake other threads to help, which takes longer than copying.
    const int lines = std::max(1, 60'000 / std::max(1, all.width()));
    copier.draw([&](auto copy) {
        for (int y = all.top(); y <= all.bottom(); y += lines) {
            const QRect band(all.x(), y, all.width(), std::min(lines, all.bottom() + 1 - y));
            const QImage image = pixels(band.translated(-origin));
            copy(band.topLeft(), image, image.rect());
        }
    });
}
