#include "models/format.h"
#include "support/screen_test.h"
#include "ui/kit/layout.h"
#include "ui/kit/panel.h"
#include "ui/reports/bar_chart.h"
#include "ui/reports/figures.h"

namespace {

class BarChartTest : public ScreenTest {
protected:
    static Element chart(const std::vector<double>& values) {
        BarChartData data{.format = fmtMoney};
        for (const double value : values) {
            const int month = int(data.bars.size()) % 12 + 1;
            data.bars.push_back(
                {QString::number(month), "Month " + QString::number(data.bars.size() + 1), value});
        }
        return panel(barChart(data));
    }
    QRgb at(const QString& bar, double height) {
        QWidget* widget = user->find(bar);
        return window->grab().toImage().pixel(
            widget->mapTo(window.get(), QPoint(widget->width() / 2, int(170 * height))));
    }
};

TEST_F(BarChartTest, NegativeValuesHangBelowTheLine) {
    open(column({chart({10, -5, 0})}), {600, 300});
    const auto isRed = [](QRgb color) { return qRed(color) > qBlue(color) + 30; };
    const auto isViolet = [](QRgb color) { return qBlue(color) > qRed(color) + 30; };
    EXPECT_TRUE(isViolet(at("Month 1: 10,00 kr.", 0.1)));
    EXPECT_TRUE(isViolet(at("Month 1: 10,00 kr.", 0.6)));
    EXPECT_FALSE(isViolet(at("Month 1: 10,00 kr.", 0.75)));
    EXPECT_FALSE(isRed(at("Month 2: -5,00 kr.", 0.6)));
    EXPECT_TRUE(isRed(at("Month 2: -5,00 kr.", 0.75)));
    EXPECT_TRUE(user->sees("Month 3")) << "the last is shown first";
    user->click("Month 2: -5,00 kr.");
    user->waitToSee("-5,00 kr.");
}

TEST_F(BarChartTest, LooksRightWithFewAndManyBars) {
    std::vector<double> years;
    for (int i = 0; i < 36; ++i) years.push_back(4000 * std::sin(i / 3.0) + 2500);
    QList<BarRow> bars;
    for (int i = 0; i < 13; ++i) bars.append({"Customer " + QString::number(i), 600.0 - 100 * i, "1 time"});
    open(column({chart({}), chart({0, 0}), chart({420}), chart(years),
                 panel(barList(bars, fmtMoney, theme::lavender))})
             .gap(12)
             .padding(12),
         {620, 1560});
    user->screenshot("charts");
    EXPECT_EQ(user->cutTexts(), QStringList());
    EXPECT_TRUE(user->sees("and 1 more"));
}

} // namespace
