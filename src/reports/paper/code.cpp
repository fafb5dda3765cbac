#include "reports/paper/code.h"

#include "models/article_number.h"
#include "models/code_dots.h"
#include "reports/paper/layout.h"

#include <algorithm>
#include <cairo.h>
#include <cmath>

namespace paper {
namespace {

constexpr int quietZones = 20; // modules left blank beside bars, on both sides together

// In whole printer dots, because a printer draws half a dot as none or as one. Scanners need two.
double barModule(int modules, double width) {
    const double dots = std::floor(width / (modules + quietZones) / printerDot + 1e-6);
    return dots >= 2 ? dots * printerDot : 0;
}

double squareModule(int modules, double side, Printed printed) {
    const double exact = side / modules;
    const double dots = std::floor(exact / printerDot + 1e-6);
    return printed == Printed::onRoll && dots >= 1 ? dots * printerDot : exact;
}

void drawModules(cairo_t* canvas, const CodeDots& code, double left, double top, double across, double down) {
    // One shape, so that no fine lines show between them.
    for (int y = 0; y < code.height; ++y)
        for (int x = 0, end = 0; x < code.width; x = end + 1) {
            for (end = x; end < code.width && code.isDark(end, y);) ++end;
            if (end > x) cairo_rectangle(canvas, left + x * across, top + y * down, (end - x) * across, down);
        }
    setColor(canvas, {0});
    cairo_fill(canvas);
}

class Square : public Block {
public:
    Square(CodeDots code, double side, Printed printed)
        : code_(std::move(code))
        , side_(side)
        , printed_(printed) {}
    double width() const override { return side_; }
    double height(double) const override { return side_; }
    void draw(cairo_t* canvas, const Rect& place) const override {
        const double side = std::min(side_, place.width);
        const double module = squareModule(code_.width, side, printed_);
        const double blank = (side - module * code_.width) / 2;
        const auto begin = [&](double edge) {
            return printed_ == Printed::onRoll ? onDot(edge + blank) : edge;
        };
        drawModules(canvas, code_, begin(place.x), begin(place.y), module, module);
    }

private:
    CodeDots code_;
    double side_;
    Printed printed_;
};

constexpr double spread = 0.15 * printerDot;

class Bars : public Block {
public:
    Bars(CodeDots code, double width, double height)
        : code_(std::move(code))
        , width_(width)
        , height_(height) {}
    double width() const override { return width_; }
    double height(double) const override { return height_; }
    void draw(cairo_t* canvas, const Rect& place) const override {
        const double width = width_ > 0 ? std::min(width_, place.width) : place.width;
        const double exact = width / code_.width, whole = barModule(code_.width, width);
        const double module = whole > 0 ? whole : exact;
        const double left = onDot(place.x + (width - module * code_.width) / 2);
        for (int x = 0, end = 0; x < code_.width; x = end + 1) {
            for (end = x; end < code_.width && code_.isDark(end, 0);) ++end;
            // A printer blackens each dot that a bar touches, so it touches no dot beside its own.
            if (end > x)
                cairo_rectangle(canvas, left + x * module + spread, place.y, (end - x) * module - 2 * spread,
                                height_);
        }
        setColor(canvas, {0});
        cairo_fill(canvas);
    }

private:
    CodeDots code_;
    double width_, height_;
};

} // namespace

BlockPtr qrCode(const QString& data, double side, Correction correction, Printed printed) {
    CodeDots code = codeDots(correction == Correction::low ? CodeKind::smallQr : CodeKind::qr, data);
    return code.width ? make<Square>(std::move(code), side, printed) : nullptr;
}

BlockPtr code128(const QString& data, const BarcodeStyle& style) {
    CodeDots code = codeDots(CodeKind::code128, data);
    return code.width ? make<Bars>(std::move(code), style.width, style.barHeight) : nullptr;
}

BlockPtr articleCode(const QString& data, double width, double height) {
    const QString ean = completeArticleNumber(data);
    CodeDots code = ean.isEmpty() ? codeDots(CodeKind::code128, data) : codeDots(CodeKind::ean13, ean);
    if (!code.width) return nullptr;
    if (barModule(code.width, width) > 0) return make<Bars>(std::move(code), width, height);
    return column({qrCode(data, height, Correction::low, Printed::onRoll)}, Align::center);
}

} // namespace paper
