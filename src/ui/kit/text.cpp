/*
 * Lays out and paints text and icons, and measures text. Fonts are made at a common drawn size and
 * scaled while painting, so layout widths are divided by the scale and measured widths multiplied
 * by it. A TextNode keeps one layout for measuring, placing and painting; apply discards it when
 * something that shapes the text changes, and layOut makes it anew only when the width calls for
 * it. Non-breaking characters and the ellipsis go into a copy, so the text of the spec stays as
 * given.
 */
#include "ui/kit/text.h"
#include "ui/kit/drawn_text.h"
#include "ui/kit/node.h"

#include <QFontMetricsF>
#include <QHash>
#include <QPainter>
#include <QRegularExpression>
#include <QTextLayout>
#include <algorithm>
#include <cmath>

namespace {

// No line ends between a number and what it counts: 100,00 € and 60 %.
void keepAmountsWhole(QString& text) {
    static const QStringList words{"kr", "zł", "lei"};
    // Starts at 1, so there is a character before each space looked at. One character replaces
    // another, so positions stay valid during the loop.
    for (qsizetype at = text.indexOf(u' ', 1); at > 0; at = text.indexOf(u' ', at + 1)) {
        const QStringView rest = QStringView(text).sliced(at + 1);
        if (rest.isEmpty() || !text[at - 1].isDigit()) continue;
        const bool sign = rest[0] == u'%' || rest[0].category() == QChar::Symbol_Currency;
        if (sign || std::ranges::any_of(words, [&](const QString& word) { return rest.startsWith(word); }))
            text[at] = QChar::Nbsp;
    }
}

// Nor does one within Wi-Fi or ce mois-ci.
void keepShortEndsWhole(QString& text) {
    // Matches the empty place after a hyphen between letters when just two or three letters
    // follow. Wi-Fi gets a joiner there, while well-known may still break.
    static const QRegularExpression shortEnd("(?<=\\p{L}-)(?=\\p{L}{2,3}(?![\\p{L}\\d]))");
    constexpr QChar wordJoiner(0x2060);
    if (text.contains(u'-')) text.replace(shortEnd, QString(wordJoiner));
}

class TextNode : public Node {
    const TextSpec& own() const { return static_cast<const TextSpec&>(spec()); }
    QString shownText() const override { return own().text; }
    bool isCut() const override { return cut; }

    void apply(const Spec& now, const Spec* before) override {
        const auto& a = static_cast<const TextSpec&>(now);
        const auto* b = static_cast<const TextSpec*>(before);
        // The text scale counts as part of the shape, because it can change while the spec stays
        // the same.
        const bool sameShape = b && a.text == b->text && a.size == b->size && a.weight == b->weight &&
                               a.shrinks == b->shrinks && a.spacing == b->spacing &&
                               a.lineHeight == b->lineHeight && a.maxLines == b->maxLines &&
                               a.align == b->align && a.struck == b->struck && scale == theme::textScale();
        if (!sameShape) {
            scale = theme::textScale();
            laidOutFor = -1;
            relayout();
            repaint();
        } else if (a.color != b->color) {
            repaint();
        }
    }

    double lineStep() const { return own().size * own().lineHeight * scale; }

    // Lines break at the same words for every width down to that of the longest line.
    bool suits(int width) const {
        // Laid out for 300 with a longest line of 180, the layout serves any width from 180 to
        // 300. A wider one needs new breaks unless everything already fits in one line.
        return width == laidOutFor || (laidOutFor > width && width >= widest) ||
               (laidOutFor >= 0 && width > laidOutFor && fitsInOneLine);
    }
    void layOut(int width) {
        if (suits(width)) return;
        laidOutFor = width;
        shrink = drawnShare(own().size);
        QFont font = drawnFont(own().weight);
        font.setStrikeOut(own().struck);
        // Divided by shrink because painting multiplies by it again.
        if (own().spacing != 0) font.setLetterSpacing(QFont::AbsoluteSpacing, own().spacing * scale / shrink);

        QString shown = own().text;
        shown.replace(u'\n', QChar::LineSeparator);
        keepAmountsWhole(shown);
        keepShortEndsWhole(shown);
        layout.setFont(font);
        layout.setText(shown);
        breakLines(width / shrink);
        const bool tooLong = own().shrinks && layout.lineCount() > 1;
        if (tooLong) {
            breakLines(oneLine);
            // Puts all on one line and picks the scale that makes it fit: 500 units in a width of
            // 200 give 0.4. The lower bound of 1 keeps the scale above zero.
            shrink = std::max(1, width) / layout.lineAt(0).naturalTextWidth();
        }
        fitsInOneLine = layout.lineCount() == 1 && !tooLong;
        cut = breaksWords();
        if (own().maxLines > 0 && layout.lineCount() > own().maxLines) {
            cut = true;
            const QTextLine last = layout.lineAt(own().maxLines - 1);
            // Everything from the start of the last allowed line is joined into one and shortened
            // with an ellipsis; the lines before it stay. The layout then has to be broken again,
            // as its text is new.
            const QString rest = shown.mid(last.textStart()).replace(QChar::LineSeparator, u' ');
            const QString end = QFontMetricsF(font).elidedText(rest, Qt::ElideRight, width / shrink);
            layout.setText(shown.left(last.textStart()) + end);
            breakLines(width / shrink);
        }
        widest = 0;
        for (int i = 0; i < layout.lineCount(); ++i)
            widest = std::max(widest, layout.lineAt(i).naturalTextWidth() * shrink);
    }
    static constexpr double oneLine = 1e6;
    void breakLines(double width) {
        QTextOption option;
        option.setWrapMode(own().maxLines == 1 ? QTextOption::WrapAnywhere
                                               : QTextOption::WrapAtWordBoundaryOrAnywhere);
        layout.setTextOption(option);
        layout.beginLayout();
        // The small addition keeps rounding from wrapping a line that fits exactly, and the
        // minimum gives each line some width even when there is no room.
        for (QTextLine line = layout.createLine(); line.isValid(); line = layout.createLine())
            line.setLineWidth(std::max(1.0, width + 0.01));
        layout.endLayout();
    }
    bool breaksWords() const {
        const QString text = layout.text();
        for (int i = 1; i < layout.lineCount(); ++i)
            if (const int at = layout.lineAt(i).textStart(); text[at - 1].isLetter() && text[at].isLetter())
                return true;
        return false;
    }
    int shownLines() const {
        // At least one, so that empty text keeps the height of a line.
        const int all = std::max(1, layout.lineCount());
        return own().maxLines > 0 ? std::min(all, own().maxLines) : all;
    }

    QSize doMeasure(int maxWidth) override {
        layOut(maxWidth);
        // The height comes from the line step, not the font: size 14 with a line height of 1.5 at
        // scale 1 gives 21 a line, so 42 for two.
        return {std::min(maxWidth, int(std::ceil(widest))), int(std::ceil(lineStep() * shownLines()))};
    }
    // The width given may differ from the one measured, and paint uses the layout as it finds it.
    void doPlace() override { layOut(rect().width()); }

    void paint(QPainter& painter, const QRect& clip) override {
        // Letters may reach a little beyond their box, so the test allows 4 on each side.
        if (!rect().adjusted(-4, -4, 4, 4).intersects(clip)) return;
        painter.setPen(theme::color(own().color));
        const double above = std::max(0.0, (rect().height() - lineStep() * shownLines()) / 2);
        for (int i = 0; i < std::min(shownLines(), layout.lineCount()); ++i) {
            const QTextLine line = layout.lineAt(i);
            // In real widths: 150 units at a scale of 0.5 take 75 of 100, which leaves 25.
            // Right-aligned text starts at 25, centred text at 12.5.
            const double spare = rect().width() - line.naturalTextWidth() * shrink;
            const double x = own().align & Qt::AlignRight     ? spare
                             : own().align & Qt::AlignHCenter ? spare / 2
                                                              : 0;
            const double y = above + lineStep() * i + (lineStep() - line.height() * shrink) / 2;
            painter.save();
            painter.translate(rect().x() + x, rect().y() + y);
            // Moved first and scaled after, so that the position itself isn't scaled.
            painter.scale(shrink, shrink);
            line.draw(&painter, -QPointF(line.x(), line.y()));
            painter.restore();
        }
    }

    QTextLayout layout;
    double shrink = 1, widest = 0, scale = 0;
    int laidOutFor = -1;
    bool fitsInOneLine = false, cut = false;
};

class IconNode : public Node {
    const IconSpec& own() const { return static_cast<const IconSpec&>(spec()); }
    void apply(const Spec& now, const Spec* before) override {
        const auto& a = static_cast<const IconSpec&>(now);
        const auto* b = static_cast<const IconSpec*>(before);
        // A new colour or icon takes the same square and needs only a repaint.
        if (b && a.size != b->size) relayout();
        if (!b || a.icon != b->icon || a.color != b->color || a.size != b->size) repaint();
    }
    QSize doMeasure(int) override { return QSize(int(std::ceil(own().size)), int(std::ceil(own().size))); }
    void paint(QPainter& painter, const QRect& clip) override {
        if (rect().intersects(clip)) drawIcon(painter, own().icon, rect(), own().size, own().color);
    }
};

} // namespace

int widthOf(const QString& text, double size, int weight) {
    // Rounded up so that the text fits into the result. Letter spacing isn't counted.
    return int(std::ceil(QFontMetricsF(drawnFont(weight)).horizontalAdvance(text) * drawnShare(size)));
}

void drawIcon(QPainter& painter, const QString& name, const QRectF& in, double size, QRgb color) {
    constexpr int room = 2 * drawnSize;
    painter.save();
    painter.setFont(theme::icons(drawnSize));
    painter.setPen(theme::color(color));
    painter.translate(in.center());
    painter.scale(size / drawnSize, size / drawnSize);
    // The name is drawn as text in the icon font, around the middle of the area. The wide
    // rectangle leaves the size to the scale alone, not to the area given.
    painter.drawText(QRectF(-room, -room, 2 * room, 2 * room), Qt::AlignCenter | Qt::TextSingleLine, name);
    painter.restore();
}

std::unique_ptr<Node> TextSpec::create() const { return std::make_unique<TextNode>(); }
std::unique_ptr<Node> IconSpec::create() const { return std::make_unique<IconNode>(); }
