#include "reports/paper/picture.h"

#include <QBuffer>
#include <QImage>
#include <QImageReader>
#include <QPainter>
#include <algorithm>
#include <cairo.h>
#include <cmath>
#include <iterator>

namespace paper {
namespace {

constexpr double photoDotsPerPoint = 225.0 / 72;
constexpr double drawingDotsPerPoint = 600.0 / 72;

using Surface = std::shared_ptr<cairo_surface_t>;

Surface surfaceOf(const QImage& image) {
    const bool clear = image.hasAlphaChannel();
    auto* pixels =
        new QImage(image.convertToFormat(clear ? QImage::Format_ARGB32_Premultiplied : QImage::Format_RGB32));
    static const cairo_user_data_key_t key{};
    cairo_surface_t* surface =
        cairo_image_surface_create_for_data(pixels->bits(), clear ? CAIRO_FORMAT_ARGB32 : CAIRO_FORMAT_RGB24,
                                            pixels->width(), pixels->height(), int(pixels->bytesPerLine()));
    cairo_surface_set_user_data(surface, &key, pixels, [](void* old) { delete static_cast<QImage*>(old); });
    return {surface, cairo_surface_destroy};
}

// The PDF then holds the compressed photo in place of its pixels.
void attachJpeg(cairo_surface_t* surface, const QImage& image) {
    auto* jpeg = new QByteArray;
    QBuffer buffer(jpeg);
    buffer.open(QIODevice::WriteOnly);
    image.save(&buffer, "JPEG", 82);
    cairo_surface_set_mime_data(
        surface, CAIRO_MIME_TYPE_JPEG, reinterpret_cast<const unsigned char*>(jpeg->constData()),
        static_cast<unsigned long>(jpeg->size()), [](void* old) { delete static_cast<QByteArray*>(old); },
        jpeg);
}

// Photos are many times finer than paper needs, and are read at a coarser size from the start.
QImage read(const QString& path, QSize frame, Qt::AspectRatioMode mode) {
    QImageReader reader(path);
    reader.setDecideFormatFromContent(true);
    reader.setAutoTransform(true);
    const bool turned = reader.transformation() & QImageIOHandler::TransformationRotate90;
    const QSize stored = reader.size();
    const QSize wanted = stored.scaled(turned ? frame.transposed() : frame, mode);
    const bool twoColours = reader.imageFormat() == QImage::Format_Mono; // Qt would lose them
    if (stored.isValid() && wanted.width() < stored.width() && !twoColours)
        reader.setScaledSize(wanted.expandedTo({1, 1}));
    return reader.read();
}

QSize dots(double width, double height, double density) {
    return {int(std::lround(width * density)), int(std::lround(height * density))};
}

class PictureBlock : public Block {
public:
    PictureBlock(const Picture& picture, double width, double height)
        : picture_(picture)
        , width_(width)
        , height_(height) {}
    double width() const override { return width_; }
    double height(double) const override { return height_; }

    void draw(cairo_t* canvas, const Rect& place) const override {
        const double pixelsWide = cairo_image_surface_get_width(picture_.surface());
        const double pixelsHigh = cairo_image_surface_get_height(picture_.surface());
        const double scale = std::min(std::min(width_, place.width) / pixelsWide, height_ / pixelsHigh);
        cairo_save(canvas);
        cairo_translate(canvas, place.x + (std::min(width_, place.width) - pixelsWide * scale) / 2,
                        place.y + (height_ - pixelsHigh * scale) / 2);
        cairo_scale(canvas, scale, scale);
        cairo_set_source_surface(canvas, picture_.surface(), 0, 0);
        cairo_rectangle(canvas, 0, 0, pixelsWide, pixelsHigh);
        cairo_fill(canvas);
        cairo_restore(canvas);
    }

private:
    Picture picture_;
    double width_, height_;
};

} // namespace

Picture::Picture(const QImage& image) {
    if (!image.isNull()) surface_ = surfaceOf(image);
}

Picture Picture::fromFile(const QString& path, double width, double height) {
    return Picture(read(path, dots(width, height, drawingDotsPerPoint), Qt::KeepAspectRatio));
}

Picture Picture::photo(const QString& path, double width, double height) {
    const QSize frame = dots(width, height, photoDotsPerPoint);
    QImage image = read(path, frame, Qt::KeepAspectRatioByExpanding);
    if (image.isNull()) return {};
    const QSize cut = frame.scaled(image.size(), Qt::KeepAspectRatio);
    image = image.copy(
        QRect(QPoint((image.width() - cut.width()) / 2, (image.height() - cut.height()) / 2), cut));
    Picture picture(image.convertToFormat(QImage::Format_RGB32));
    attachJpeg(picture.surface(), image);
    return picture;
}

Picture Picture::black(const QString& path, double width, double height) {
    const QImage drawing = read(path, dots(width, height, drawingDotsPerPoint), Qt::KeepAspectRatio);
    if (drawing.isNull()) return {};
    QImage onPaper(drawing.size(), QImage::Format_RGB32);
    onPaper.fill(Qt::white);
    QPainter(&onPaper).drawImage(0, 0, drawing);
    QImage grey = onPaper.convertToFormat(QImage::Format_Grayscale8);

    uchar darkest = 255;
    const auto eachPixel = [&](auto visit) {
        for (int y = 0; y < grey.height(); ++y)
            for (uchar *at = grey.scanLine(y), *end = at + grey.width(); at < end; ++at) visit(*at);
    };
    eachPixel([&](uchar pixel) { darkest = std::min(darkest, pixel); });
    eachPixel([&](uchar& pixel) { pixel = pixel <= (darkest + 255) / 2 && pixel < 250 ? 0 : 255; });
    return Picture(grey);
}

Picture Picture::ink(const QString& path) {
    const QImage image = QImage(path).convertToFormat(QImage::Format_ARGB32_Premultiplied);
    QRect drawn;
    for (int y = 0; y < image.height(); ++y) {
        const auto* line = reinterpret_cast<const QRgb*>(image.constScanLine(y));
        const auto isInk = [](QRgb pixel) { return qAlpha(pixel) > 0; };
        const QRgb *end = line + image.width(), *first = std::find_if(line, end, isInk);
        if (first == end) continue;
        const auto last = std::find_if(std::reverse_iterator(end), std::reverse_iterator(line), isInk);
        drawn |= QRect(QPoint(int(first - line), y), QPoint(int(last.base() - line) - 1, y));
    }
    return Picture(image.copy(drawn));
}

double Picture::pixelsWide() const { return cairo_image_surface_get_width(surface()); }

double Picture::aspect() const {
    return double(cairo_image_surface_get_width(surface())) / cairo_image_surface_get_height(surface());
}

BlockPtr picture(const Picture& picture, double width, double height) {
    return picture ? make<PictureBlock>(picture, width, height) : nullptr;
}

} // namespace paper
