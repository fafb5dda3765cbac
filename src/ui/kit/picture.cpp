#include "ui/kit/picture.h"
#include "ui/kit/box.h"
#include "ui/kit/node.h"
#include "ui/kit/text.h"
#include "util/background.h"

#include <QBuffer>
#include <QImageReader>
#include <QPainter>
#include <QPainterPath>
#include <QWidget>

namespace {

Background& readers() {
    static Background readers(3);
    return readers;
}

class PictureNode : public Node {
    const PictureSpec& own() const { return static_cast<const PictureSpec&>(spec()); }

    void apply(const Spec& now, const Spec* before) override {
        const auto& a = static_cast<const PictureSpec&>(now);
        const auto* b = static_cast<const PictureSpec*>(before);
        if (b && a.file == b->file && a.whole == b->whole && a.radius == b->radius &&
            (a.bytes.constData() == b->bytes.constData() || a.bytes == b->bytes))
            return;
        readFor = {};
        relayout();
    }

    QSize doMeasure(int maxWidth) override {
        if (image.isNull()) return {maxWidth, 0};
        const double height = double(maxWidth) * image.height() / image.width();
        return {maxWidth, int(std::ceil(height))};
    }

    void doPlace() override {
        const QSize room = rect().size() * canvas()->devicePixelRatioF();
        // Without a height of its own, the first reading finds out how high it is.
        const QSize wanted(std::max(1, room.width()), room.height() > 0 ? room.height() : 1 << 14);
        if (readFor.width() >= wanted.width() && (room.height() == 0 || readFor.height() >= room.height()))
            return;
        readFor = wanted;
        startFlow(load(wanted));
    }

    Task<> load(QSize room) {
        const std::weak_ptr here = standing;
        const auto read = [bytes = own().bytes, file = own().file,
                           whole = own().whole || own().room.height < 0,
                           room] { return readPicture(bytes, file, room, whole); };
        QImage result = co_await readers().run(read);
        if (here.expired() || readFor != room) co_return;
        const bool first = image.isNull();
        image = std::move(result);
        failed = image.isNull();
        if (first && spec().room.height < 0) relayout();
        repaint();
    }

    void paint(QPainter& painter, const QRect&) override {
        const QRectF in = rect();
        if (image.isNull()) {
            paintLook(painter, in, {.fill = theme::field, .border = theme::line, .radius = own().radius});
            if (failed) drawIcon(painter, "broken_image", in, 24, theme::secondary);
            return;
        }
        const QSizeF size =
            QSizeF(image.size())
                .scaled(in.size(), own().whole ? Qt::KeepAspectRatio : Qt::KeepAspectRatioByExpanding);
        QRectF to(QPointF(), size);
        to.moveCenter(in.center());
        const QRectF shown = to & in;
        QPainterPath shape;
        shape.addRoundedRect(shown, own().radius, own().radius);
        QBrush brush(image);
        brush.setTransform(
            QTransform::fromScale(size.width() / image.width(), size.height() / image.height()) *
            QTransform::fromTranslate(to.x(), to.y()));
        painter.fillPath(shape, brush); // smooth at the round corners, where a clip isn't
    }

    QImage image;
    QSize readFor;
    bool failed = false;
    std::shared_ptr<bool> standing = std::make_shared<bool>(true);
};

} // namespace

QImage readPicture(const QByteArray& bytes, const QString& file, QSize room, bool whole) {
    QBuffer buffer;
    QImageReader reader(file);
    if (file.isEmpty()) {
        buffer.setData(bytes);
        buffer.open(QIODevice::ReadOnly);
        reader.setDevice(&buffer);
    }
    reader.setAutoTransform(true);
    QSize size = reader.size();
    const bool turned = reader.transformation() & QImageIOHandler::TransformationRotate90;
    if (size.isValid()) {
        const QSize wanted = size.scaled(turned ? room.transposed() : room,
                                         whole ? Qt::KeepAspectRatio : Qt::KeepAspectRatioByExpanding);
        const bool twoColours = reader.imageFormat() == QImage::Format_Mono; // Qt would lose them
        if (wanted.width() < size.width() && !twoColours) reader.setScaledSize(wanted);
    }
    return reader.read().convertToFormat(QImage::Format_ARGB32_Premultiplied);
}

std::unique_ptr<Node> PictureSpec::create() const { return std::make_unique<PictureNode>(); }
