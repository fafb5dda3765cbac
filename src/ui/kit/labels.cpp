#include "ui/kit/labels.h"
#include "ui/kit/drawing.h"
#include "ui/kit/selectable.h"

Box pill(const QString& label, QRgb color, QRgb textColor) {
    const QRgb ink = textColor ? textColor : color;
    return box(text(label).font(11.5, theme::semibold).color(ink).cut())
        .look({.fill = theme::at(0.14, color), .radius = 20})
        .padding(9, 3);
}

Element sectionTitle(const QString& title, Element trailing) {
    const auto words = heading(title).font(16, theme::semibold, -0.2);
    if (!trailing) return padded({0, 0, 0, 12}, words);
    return padded({0, 0, 0, 12}, wrap({words, std::move(trailing)}).gap(8, 6).along(Along::between));
}

Box iconBadge(const QString& name, QRgb color, int size) {
    return box(centered(icon(name, 0.5 * size, color)))
        .look({.fill = theme::at(0.14, color), .radius = 0.3 * size})
        .size(size, size);
}

Box discBadge(Element inside, QRgb fill, int size) {
    return box(centered(std::move(inside))).look({.fill = fill, .radius = size / 2.0}).size(size, size);
}

Box stepBadge(int number) {
    return discBadge(text(QString::number(number)).font(12.5, theme::bold), theme::indigo, 24);
}

Element emptyState(const QString& name, const QString& title, const QString& message, Element action) {
    Elements all{
        icon(name, 40, theme::secondary),
        space(12),
        heading(title).font(16, theme::bold).align(Qt::AlignHCenter),
        space(6),
        text(message).color(theme::secondary).align(Qt::AlignHCenter),
    };
    if (action) all.insert(all.end(), {space(16), std::move(action)});
    return column(std::move(all)).across(Across::center).padding(16, 36);
}

Element infoRow(const QString& label, const QString& value) {
    if (value.trimmed().isEmpty()) return {};
    const Element name = padded({0, 0, 8, 0}, text(label).font(13).color(theme::secondary));
    return row({column({name}).width(110), selectable(value).font(13).grow()})
        .gap(0)
        .across(Across::start)
        .padding({0, 0, 0, 6});
}

QRgb scoreColor(std::optional<int> score) {
    if (!score) return theme::secondary;
    return *score >= 85   ? theme::good
           : *score >= 70 ? theme::lavender
           : *score >= 50 ? theme::warning
                          : theme::error;
}

namespace {
struct Ring {
    std::optional<int> percent;
    QRgb color;
    bool operator==(const Ring&) const = default;
    void paint(QPainter& painter, const QRectF& in) const {
        const double stroke = in.width() / 11;
        const QRectF circle = in.adjusted(stroke / 2, stroke / 2, -stroke / 2, -stroke / 2);
        painter.setBrush(Qt::NoBrush);
        painter.setPen(QPen(theme::color(theme::line), stroke));
        painter.drawEllipse(circle);
        const int filled = std::clamp(percent.value_or(0), 0, 100);
        if (!filled) return;
        painter.setPen(QPen(theme::color(color), stroke, Qt::SolidLine, Qt::FlatCap));
        painter.drawArc(circle, 90 * 16, -filled * 360 * 16 / 100);
    }
};
} // namespace

Element ring(std::optional<int> percent, QRgb color, int size, Element inside) {
    return stack({drawing(Ring{percent, color}).size(size, size), centered(std::move(inside))})
        .size(size, size);
}

Element scoreRing(std::optional<int> score, int size) {
    const QRgb color = scoreColor(score);
    const QString shown = score ? QString::number(*score) : QStringLiteral("–");
    return ring(score, color, size, text(shown).font(0.3 * size, theme::extrabold).color(color));
}

namespace {
struct Mark {
    bool operator==(const Mark&) const = default;
    void paint(QPainter& painter, const QRectF& in) const {
        static const QImage mark(QStringLiteral(":/assets/brand/mark.png"));
        const double scale = painter.device()->devicePixelRatioF();
        painter.drawImage(
            in, mark.scaled((in.size() * scale).toSize(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
    }
};
} // namespace

Element productMark(int size) { return drawing(Mark()).size(size, size); }

Element brandMark(bool compact) {
    const int size = compact ? 30 : 38, letters = compact ? 12 : 14;
    const auto word = [&](const char* half, QRgb color) {
        return text(QString::fromLatin1(half))
            .font(letters, theme::semibold, 2.5)
            .lineHeight(1.1)
            .color(color);
    };
    return row({productMark(size), column({word("QUEL", theme::white), word("MO", theme::violet)})})
        .gap(10)
        .name("brand-mark");
}

Element hairline() { return box({}).look({.fill = theme::line}).height(1); }
Element divider(int room) { return padded({0, (room - 1) / 2, 0, room - 1 - (room - 1) / 2}, hairline()); }
