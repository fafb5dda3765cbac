#include "reports/paper/code.h"

#include "models/article_number.h"
#include "reports/paper/layout.h"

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
        const double exact = width / matrix_.width(), whole = barModule(matrix_.width(), width);
        const double module = whole > 0 ? whole : exact;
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

} // namespace

BlockPtr qrCode(const QString& data, double side, Correction correction, Printed printed) {
    auto matrix = encode(ZXing::BarcodeFormat::QRCode, data, correction == Correction::low ? 1 : 3);
    return matrix ? make<Square>(std::move(*matrix), side, printed) : nullptr;
}

BlockPtr code128(const QString& data, const BarcodeStyle& style) {
    auto matrix = encode(ZXing::BarcodeFormat::Code128, data);
    return matrix ? make<Bars>(std::move(*matrix), style.width, style.barHeight) : nullptr;
}

BlockPtr articleCode(const QString& data, double width, double height) {
    const QString ean = completeArticleNumber(data);
    auto matrix = ean.isEmpty() ? encode(ZXing::BarcodeFormat::Code128, data)
                                : encode(ZXing::BarcodeFormat::EAN13, ean);
    if (!matrix) return nullptr;
    if (barModule(matrix->width(), width) > 0) return make<Bars>(std::move(*matrix), width, height);
    return column({qrCode(data, height, Correction::low, Printed::onRoll)}, Align::center);
}

} // namespace paper
