#include "ui/shared/signature.h"
#include "l10n/l10n.h"
#include "ui/kit/controls.h"
#include "ui/kit/drawing.h"
#include "ui/kit/layer.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/pointer.h"
#include "ui/kit/scroll.h"
#include "ui/kit/window.h"
#include "util/background.h"

#include <QBuffer>
#include <QPainterPath>
#include <cmath>

namespace {

using Strokes = QList<QPolygonF>;
constexpr QRgb inkColor = 0xFF191C1F, lineColor = 0xFFE2E2E7, markColor = 0xFF8D969E;

QPainterPath smooth(const QPolygonF& stroke) {
    QPainterPath path(stroke[0]);
    for (int i = 1; i + 1 < stroke.size(); ++i) path.quadTo(stroke[i], (stroke[i] + stroke[i + 1]) / 2);
    path.lineTo(stroke.last());
    return path;
}

void paintInk(QPainter& painter, const Strokes& strokes) {
    const QColor ink = theme::color(inkColor);
    for (const QPolygonF& stroke : strokes) {
        if (stroke.size() == 1) {
            painter.setPen(Qt::NoPen);
            painter.setBrush(ink);
            painter.drawEllipse(stroke[0], 1.4, 1.4);
        } else {
            painter.setPen(QPen(ink, 2.6, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
            painter.setBrush(Qt::NoBrush);
            painter.drawPath(smooth(stroke));
        }
    }
}

// The ink alone, at twice its size.
QByteArray pngOf(const Strokes& strokes, QSize area) {
    QImage image(area * 2, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.scale(2, 2);
    paintInk(painter, strokes);
    painter.end();
    QByteArray png;
    QBuffer buffer(&png);
    buffer.open(QIODevice::WriteOnly);
    image.save(&buffer, "PNG");
    return png;
}

// White paper with a line to sign on.
struct Paper {
    Strokes strokes;
    bool operator==(const Paper&) const = default;
    void paint(QPainter& painter, const QRectF& in) const {
        paintLook(painter, in, {.fill = theme::white, .radius = 18});
        const double line = in.top() + 0.72 * in.height();
        painter.setPen(QPen(theme::color(lineColor), 1.2));
        painter.drawLine(QPointF(in.left() + 24, line), QPointF(in.right() - 24, line));
        painter.setPen(theme::color(markColor));
        painter.setFont(theme::font(18));
        painter.drawText(QRectF(in.left() + 26, line - 44, 40, 40), Qt::AlignBottom | Qt::AlignLeft, "✕");
        painter.translate(in.topLeft());
        paintInk(painter, strokes);
        painter.translate(-in.topLeft());
    }
};

class SignaturePage : public View {
public:
    SignaturePage(SignatureRequest request, LeaveWith<QByteArray> leave)
        : request(std::move(request))
        , leave(std::move(leave)) {}

private:
    Element build() override {
        const bool isSigned = std::ranges::any_of(strokes, [](const auto& s) { return s.size() > 1; });
        const int most = windowHeight();
        const auto terms = scroll(text(request.statement).font(15)).grow(0).maxHeight(int(0.35 * most));
        const auto body = column({terms, space(20), pad().height(std::min(300, int(0.37 * most))), space(10),
                                  caption(tr("Sign with a finger, pen or mouse.")).align(Qt::AlignHCenter)})
                              .upTo(760);
        return fullPage(
            {.title = request.title,
             .close = [this] { leave(); },
             .actions = {textButton(tr("Clear"), [this] { strokes.clear(), refresh(); }).enabled(isSigned),
                         filledButton(tr("Done"), [this] { return finish(); }).enabled(isSigned && !saving)},
             .body = column({body}).across(Across::center).padding(pagePadding())});
    }
    PointerArea pad() {
        return pointerArea(drawing(Paper{strokes}))
            .onDown([this](const PointerAt& p) {
                area = p.area;
                strokes << QPolygonF({p.at});
                refresh();
            })
            .onMove([this](const PointerAt& p) {
                if (strokes.isEmpty()) return; // cleared meanwhile
                strokes.last() << p.at;
                refresh();
            })
            .label(request.title)
            .name("signature-pad");
    }
    Task<> finish() {
        if (std::exchange(saving, true)) co_return;
        refresh();
        const auto draw = [strokes = strokes, area = area] { return pngOf(strokes, area); };
        leave(co_await background.run(draw));
    }

    SignatureRequest request;
    LeaveWith<QByteArray> leave;
    Strokes strokes;
    QSize area;
    bool saving = false;
    Background background{1};
};

} // namespace

Task<std::optional<QByteArray>> captureSignature(SignatureRequest request) {
    const auto page = [request](LeaveWith<QByteArray> leave) { return view<SignaturePage>(request, leave); };
    return ask<QByteArray>(page, {.kind = LayerKind::page});
}
