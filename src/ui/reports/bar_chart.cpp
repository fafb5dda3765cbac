#include "ui/reports/bar_chart.h"
#include "ui/kit/box.h"
#include "ui/kit/drawing.h"
#include "ui/kit/layout.h"
#include "ui/kit/text.h"

#include <QPainterPath>

namespace {

// One bar with its part of the zero line. All share the scale from `bottom` to `top`.
struct Bar {
    double value, top, bottom;
    QRgb color;
    bool operator==(const Bar&) const = default;

    void paint(QPainter& painter, const QRectF& in) const {
        constexpr double line = 1, widest = 96;
        const double scale = (in.height() - line) / std::max(top - bottom, 1e-9);
        const double zero = top > bottom ? in.y() + top * scale : in.bottom() - line;
        painter.fillRect(QRectF(in.x(), zero, in.width(), line), theme::color(theme::line));
        const double high = std::abs(value) * scale;
        if (high < 0.5) return;

        const double width = std::min(widest, in.width() - std::min(5.0, in.width() / 4));
        const double left = in.center().x() - width / 2, radius = std::min({4.0, high, width / 2});
        // Round at its end, straight where it stands on the line.
        const QRectF bar =
            value > 0 ? QRectF(left, zero - high, width, high) : QRectF(left, zero + line, width, high);
        QPainterPath round;
        round.setFillRule(Qt::WindingFill);
        round.addRoundedRect(bar, radius, radius);
        round.addRect(value > 0 ? bar.adjusted(0, radius, 0, 0) : bar.adjusted(0, 0, 0, -radius));
        painter.fillPath(round.simplified(), theme::color(color));
    }
};

class BarChart : public View {
public:
    explicit BarChart(BarChartData data)
        : data(std::move(data)) {}
    void update(BarChartData now) { data = std::move(now); }

private:
    Element build() override {
        if (data.bars.empty()) return space(0).height(data.height);
        const auto& shown = data.bars[place()];
        const auto header = row({text(shown.name).font(12).color(theme::secondary).cut().grow(),
                                 text(data.format(shown.value)).weight(theme::bold)});
        return column({header, space(8), byWidth([this](int width) { return bars(width); })});
    }

    size_t place() const { return std::min(chosen.value_or(data.bars.size() - 1), data.bars.size() - 1); }

    Element bars(int width) {
        double top = 0, bottom = 0;
        int widestLabel = 1;
        for (const auto& bar : data.bars) {
            top = std::max(top, bar.value), bottom = std::min(bottom, bar.value);
            widestLabel = std::max(widestLabel, widthOf(bar.label, labelSize) + 6);
        }
        // Where labels would touch each other, only some stand there, counted from the last.
        const size_t count = data.bars.size();
        const size_t step =
            std::max<size_t>(1, (widestLabel * count + size_t(width) - 1) / size_t(std::max(1, width)));
        Elements all;
        for (size_t i = 0; i < count; ++i)
            all.push_back(bar(i, top, bottom, (count - 1 - i) % step == 0, step > 1));
        return row(std::move(all)).gap(0);
    }

    Element bar(size_t i, double top, double bottom, bool labelled, bool crowded) {
        const auto& one = data.bars[i];
        const bool isShown = i == place();
        const QRgb color = one.value < 0 ? theme::error : data.color;
        const QString words = one.name + ": " + data.format(one.value);
        auto label = text(labelled ? one.label : QString())
                         .font(crowded ? labelSize - 1 : labelSize)
                         .color(isShown ? theme::white : theme::secondary)
                         .align(Qt::AlignHCenter)
                         .says(Says::nothing);
        return press(column({drawing(Bar{one.value, top, bottom, isShown ? color : theme::at(0.55, color)})
                                 .height(data.height),
                             space(0).height(6), label.height(theme::scaled(16))}))
            .look({.radius = 4})
            .oneStop()
            .role(Role::radio, isShown)
            .label(words)
            .tip(words)
            .onTap([this, i] {
                chosen = i;
                refresh();
            })
            .grow();
    }

    static constexpr double labelSize = 10.5;
    BarChartData data;
    std::optional<size_t> chosen;
};

} // namespace

Placed barChart(const BarChartData& data) { return view<BarChart>(data); }
