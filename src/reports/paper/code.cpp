#include "reports/paper/code.h"

#include "models/article_number.h"
#include "reports/paper/layout.h"
#include "reports/paper/text.h"

#include <ZXing/BitMatrix.h>
#include <ZXing/MultiFormatWriter.h>
#include <algorithm>
#include <cairo.h>
#include <cmath>
#include <optional>
#include <stdexcept>

namespace paper {
namespace {

constexpr int quietZones = 20; // modules left blank beside bars, on both sides together

// In whole printer dots, because a printer draws half a dot as none or as one. A code that only fits in
// single dots is better off with the exact width, and with the paper's own edges as its quiet zones.
double barModule(int modules, double width) {
    for (const int blank : {quietZones, 0})
        if (const double dots = std::floor(width / (modules + blank) / printerDot + 1e-6); dots >= 2)
            return dots * printerDot;
    return width / modules;
}

double squareModule(int modules, double side, Printed printed) {
    const double exact = side / modules;
    const double dots = std::floor(exact / printerDot + 1e-6);
    return printed == Printed::onRoll && dots >= 1 ? dots * printerDot : exact;
}

void drawModules(cairo_t* canvas, const ZXing::BitMatrix& matrix, double left, double top, double across,
                 double down) {
    // One shape, so that no fine lines show between them.
    for (int y = 0; y < matrix.height(); ++y)
        for (int x = 0, end = 0; x < matrix.width(); x = end + 1) {
            for (end = x; end < matrix.width() && matrix.get(end, y);) ++end;
            if (end > x) cairo_rectangle(canvas, left + x * across, top + y * down, (end - x) * across, down);
        }
    setColor(canvas, {0});
    cairo_fill(canvas);
}

class Square : public Block {
public:
    Square(ZXing::BitMatrix matrix, double side, Printed printed)
        : matrix_(std::move(matrix))
        , side_(side)
        , printed_(printed) {}
    double width() const override { return side_; }
    double height(double) const override { return side_; }
    void draw(cairo_t* canvas, const Rect& place) const override {
        const double side = std::min(side_, place.width);
        const double module = squareModule(matrix_.width(), side, printed_);
        const double blank = (side - module * matrix_.width()) / 2;
        const auto begin = [&](double edge) {
            return printed_ == Printed::onRoll ? onDot(edge + blank) : edge;
        };
        drawModules(canvas, matrix_, begin(place.x), begin(place.y), module, module);
    }

private:
    ZXing::BitMatrix matrix_;
    double side_;
    Printed printed_;
};

constexpr double spread = 0.15 * printerDot;

class Bars : public Block {
public:
    Bars(ZXing::BitMatrix matrix, double width, double height)
        : matrix_(std::move(matrix))
        , width_(width)
        , height_(height) {}
    double width() const override { return width_; }
    double height(double) const override { return height_; }
    void draw(cairo_t* canvas, const Rect& place) const override {
        const double width = width_ > 0 ? std::min(width_, place.width) : place.width;
        const double module = barModule(matrix_.width(), width);
        const double left = onDot(place.x + (width - module * matrix_.width()) / 2);
        for (int x = 0, end = 0; x < matrix_.width(); x = end + 1) {
            for (end = x; end < matrix_.width() && matrix_.get(end, 0);) ++end;
            // A printer blackens each dot that a bar touches, so it touches no dot beside its own.
            if (end > x)
                cairo_rectangle(canvas, left + x * module + spread, place.y, (end - x) * module - 2 * spread,
                                height_);
        }
        setColor(canvas, {0});
        cairo_fill(canvas);
    }

private:
    ZXing::BitMatrix matrix_;
    double width_, height_;
};

// None when the format has no signs or no room for the data; the document is still made.
std::optional<ZXing::BitMatrix> encode(ZXing::BarcodeFormat format, const QString& data,
                                       int correction = -1) {
    ZXing::MultiFormatWriter writer(format);
    writer.setMargin(0).setEncoding(ZXing::CharacterSet::UTF8);
    if (correction >= 0) writer.setEccLevel(correction);
    try {
        return writer.encode(data.toStdWString(), 0, 0);
    } catch (const std::invalid_argument&) {
        return {};
    }
}

BlockPtr barcode(ZXing::BarcodeFormat format, const QString& data, const BarcodeStyle& style) {
    auto matrix = encode(format, data);
    if (!matrix) return nullptr;
    const BlockPtr bars = make<Bars>(std::move(*matrix), style.width, style.barHeight);
    if (style.textSize <= 0) return bars;
    return column({bars, text(data, {.size = style.textSize}, {.align = Align::center, .maxLines = 1})});
}

} // namespace

BlockPtr qrCode(const QString& data, double side, Correction correction, Printed printed) {
    auto matrix = encode(ZXing::BarcodeFormat::QRCode, data, correction == Correction::low ? 1 : 3);
    return matrix ? make<Square>(std::move(*matrix), side, printed) : nullptr;
}

BlockPtr code128(const QString& data, const BarcodeStyle& style) {
    return barcode(ZXing::BarcodeFormat::Code128, data, style);
}

BlockPtr articleCode(const QString& data, const BarcodeStyle& style) {
    const QString ean = completeArticleNumber(data);
    return ean.isEmpty() ? code128(data, style) : barcode(ZXing::BarcodeFormat::EAN13, ean, style);
}

double moduleWidth(const QString& data, double width) {
    const QString ean = completeArticleNumber(data);
    const auto matrix = ean.isEmpty() ? encode(ZXing::BarcodeFormat::Code128, data)
                                      : encode(ZXing::BarcodeFormat::EAN13, ean);
    return matrix ? barModule(matrix->width(), width) : 0;
}

} // namespace paper
