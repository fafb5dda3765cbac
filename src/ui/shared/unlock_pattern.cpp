#include "ui/shared/unlock_pattern.h"
#include "l10n/l10n.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/drawing.h"
#include "ui/kit/keys.h"
#include "ui/kit/layer.h"
#include "ui/kit/pointer.h"
#include "ui/kit/view.h"

#include <QLineF>
#include <QStringList>

static QString joined(const QList<int>& dots, const QString& by) {
    QStringList numbers;
    for (const int dot : dots) numbers << QString::number(dot);
    return numbers.join(by);
}

QList<int> parsePattern(const QString& text) {
    QList<int> dots;
    for (const QString& part : text.split('-')) {
        bool isNumber = false;
        const int dot = part.trimmed().toInt(&isNumber);
        if (isNumber && dot >= 1 && dot <= 9) dots << dot;
    }
    return dots;
}

namespace {

constexpr int rowOf(int dot) { return (dot - 1) / 3; }
constexpr int columnOf(int dot) { return (dot - 1) % 3; }
QPointF centerOf(int dot, double cell) { return {(columnOf(dot) + 0.5) * cell, (rowOf(dot) + 0.5) * cell}; }

struct PatternDrawing {
    QList<int> dots;
    std::optional<QPointF> pointer;
    bool operator==(const PatternDrawing&) const = default;

    void paint(QPainter& painter, const QRectF& in) const {
        const double cell = in.width() / 3;
        painter.translate(in.topLeft());
        if (!dots.isEmpty()) {
            QPolygonF way;
            for (const int dot : dots) way << centerOf(dot, cell);
            if (pointer) way << *pointer;
            painter.setPen(QPen(theme::color(theme::at(0.8, theme::lavender)), 0.08 * cell, Qt::SolidLine,
                                Qt::RoundCap, Qt::RoundJoin));
            painter.drawPolyline(way);
        }
        painter.setPen(Qt::NoPen);
        for (int dot = 1; dot <= 9; ++dot) {
            const bool drawn = dots.contains(dot);
            painter.setBrush(theme::color(drawn ? theme::lavender : theme::secondary));
            const double radius = (drawn ? 0.12 : 0.08) * cell;
            painter.drawEllipse(centerOf(dot, cell), radius, radius);
        }
        if (!dots.isEmpty()) { // where it starts
            painter.setPen(QPen(theme::color(theme::good), 0.04 * cell));
            painter.setBrush(Qt::NoBrush);
            painter.drawEllipse(centerOf(dots[0], cell), 0.2 * cell, 0.2 * cell);
        }
        painter.translate(-in.topLeft());
    }
};

class PatternDialog : public View {
public:
    explicit PatternDialog(LeaveWith<QString> leave)
        : leave(std::move(leave)) {}

private:
    static constexpr int side = 280, fewest = 4;

    Element build() override {
        const auto save = [this] { leave(joined(dots, "-")); };
        const auto body = column({
            text(tr("Ask the customer to draw it, starting from the first dot. The dots can also be tapped "
                    "one after another."))
                .color(theme::secondary),
            centered(pad()),
            text(dots.isEmpty() ? " " : joined(dots, " → ")).align(Qt::AlignHCenter),
        });
        const auto dialog =
            dialogPanel({.title = tr("Draw the unlock pattern"),
                         .body = Line(body).gap(14),
                         .actions = {textButton(tr("Clear"), [this] { clear(); }),
                                     textButton(tr("Cancel"), [this] { leave(); }),
                                     filledButton(tr("Save"), save).enabled(dots.size() >= fewest)},
                         .width = 360});
        return withKeys({}, dialog).onText([this](const QString& typed) {
            if (const int dot = typed.toInt(); dot >= 1 && dot <= 9) add(dot);
        });
    }
    Element pad() {
        return pointerArea(drawing(PatternDrawing{dots, pointer}).size(side, side))
            .onDown([this](const PointerAt& p) { pressed = p.at; })
            .onMove([this](const PointerAt& p) { move(p.at); })
            .onUp([this](const PointerAt& p) { release(p.at); })
            .label(tr("Draw the unlock pattern"))
            .name("pattern-pad")
            .size(side, side);
    }

    void clear() {
        dots.clear();
        pointer.reset();
        refresh();
    }
    // A movement begins the pattern anew; taps go on with it.
    void move(QPointF to) {
        if (!pointer) {
            if (QLineF(pressed, to).length() < 8) return;
            dots.clear();
            hit(pressed);
        }
        pointer = to;
        hit(to);
        refresh();
    }
    void release(QPointF at) {
        if (!pointer) hit(at);
        pointer.reset();
        refresh();
    }
    void hit(QPointF at) {
        constexpr double cell = side / 3.0;
        for (int dot = 1; dot <= 9; ++dot)
            if (QLineF(centerOf(dot, cell), at).length() < 0.32 * cell) return add(dot);
    }
    void add(int dot) {
        if (dots.contains(dot)) return;
        // A phone takes along the dot that lies between two others.
        if (!dots.isEmpty()) {
            const int rows = rowOf(dots.last()) + rowOf(dot), columns = columnOf(dots.last()) + columnOf(dot);
            const int between = rows / 2 * 3 + columns / 2 + 1;
            if (rows % 2 == 0 && columns % 2 == 0 && !dots.contains(between)) dots << between;
        }
        dots << dot;
        refresh();
    }

    LeaveWith<QString> leave;
    QList<int> dots;
    std::optional<QPointF> pointer; // while it draws
    QPointF pressed;
};

} // namespace

Element patternPicture(const QString& pattern, int size) {
    return drawing(PatternDrawing{parsePattern(pattern), {}}).size(size, size);
}

Task<std::optional<QString>> capturePattern() {
    return ask<QString>([](LeaveWith<QString> leave) { return view<PatternDialog>(leave); });
}
