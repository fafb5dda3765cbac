#include "ui/kit/selectable.h"
#include "l10n/l10n.h"
#include "ui/kit/canvas.h"
#include "ui/kit/drawn_text.h"
#include "ui/kit/menu.h"
#include "ui/kit/press_widget.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMouseEvent>
#include <QPainter>
#include <QTextBoundaryFinder>
#include <QTextLayout>
#include <cmath>

namespace {

class SelectableWidget : public Canvas {
public:
    SelectableWidget(Node& node, QWidget* parent)
        : Canvas(node, parent) {
        setCursor(Qt::IBeamCursor);
        setFocusPolicy(Qt::ClickFocus);
    }
    void take(const SelectableSpec& wanted) {
        const QFont font = drawnFont(wanted.weight);
        share = drawnShare(wanted.size);
        color = wanted.color;
        step = wanted.size * 1.45 * theme::textScale();
        const QString lines = QString(wanted.text).replace(u'\n', QChar::LineSeparator);
        if (layout.text() == lines && layout.font() == font) return update();
        layout.setFont(font);
        layout.setText(lines);
        from = to = 0;
        update();
    }
    QSize layOut(int width) {
        QTextOption option;
        option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
        layout.setTextOption(option);
        layout.beginLayout();
        double widest = 0, y = 0;
        for (QTextLine line = layout.createLine(); line.isValid(); line = layout.createLine()) {
            line.setLineWidth(std::max(1, width) / share);
            line.setPosition({0, y + (step / share - line.height()) / 2});
            y += step / share;
            widest = std::max(widest, line.naturalTextWidth());
        }
        layout.endLayout();
        return {std::min(width, int(std::ceil(widest * share))), int(std::ceil(y * share))};
    }

private:
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        painter.setRenderHints(QPainter::Antialiasing | QPainter::TextAntialiasing);
        painter.scale(share, share);
        painter.setPen(theme::color(color));
        QTextLayout::FormatRange selected;
        selected.start = std::min(from, to), selected.length = std::abs(to - from);
        selected.format.setBackground(theme::color(theme::at(0.55, theme::indigo)));
        layout.draw(&painter, {0, 0}, selected.length ? QList{selected} : QList<QTextLayout::FormatRange>());
    }
    int placeAt(QPointF at) const {
        const int line = std::clamp(int(at.y() / step), 0, std::max(0, layout.lineCount() - 1));
        return layout.lineCount() ? layout.lineAt(line).xToCursor(at.x() / share) : 0;
    }
    void select(int a, int b) {
        from = a, to = b;
        update();
    }
    void mousePressEvent(QMouseEvent* event) override {
        if (event->button() == Qt::LeftButton) select(placeAt(event->position()), placeAt(event->position()));
    }
    void mouseMoveEvent(QMouseEvent* event) override {
        if (event->buttons() & Qt::LeftButton) select(from, placeAt(event->position()));
    }
    void mouseDoubleClickEvent(QMouseEvent* event) override {
        QTextBoundaryFinder words(QTextBoundaryFinder::Word, layout.text());
        words.setPosition(placeAt(event->position()));
        const int start = words.isAtBoundary() ? int(words.position()) : int(words.toPreviousBoundary());
        const int end = int(words.toNextBoundary());
        if (end > start) select(start, end);
    }
    void focusOutEvent(QFocusEvent* event) override {
        if (event->reason() != Qt::PopupFocusReason && event->reason() != Qt::OtherFocusReason) select(0, 0);
    }
    void keyPressEvent(QKeyEvent* event) override {
        if (event->matches(QKeySequence::Copy))
            copy();
        else if (event->matches(QKeySequence::SelectAll))
            select(0, int(layout.text().size()));
        else
            event->ignore();
    }
    void contextMenuEvent(QContextMenuEvent* event) override {
        const auto showIt = [this] {
            showMenu({MenuItem(
                tr("Copy"), [this] { copy(); }, "content_copy")});
        };
        actFor({this, mapTo(window(), event->pos())}, showIt);
    }
    // What is selected, else all of it.
    void copy() {
        const QString part = layout.text().mid(std::min(from, to), std::abs(to - from));
        QString copied = part.isEmpty() ? layout.text() : part;
        QGuiApplication::clipboard()->setText(copied.replace(QChar::LineSeparator, u'\n'));
    }
    static QString tr(const char* text) { return ::tr(text); }

    QTextLayout layout;
    QRgb color = 0;
    double step = 20, share = 1;
    int from = 0, to = 0;
};

class SelectableNode : public Node {
public:
    ~SelectableNode() override {
        Canvas* canvas = surface;
        surface = nullptr;
        Canvas::release(canvas);
    }

private:
    const SelectableSpec& own() const { return static_cast<const SelectableSpec&>(spec()); }
    QWidget* widget() const override { return surface; }
    QString shownText() const override { return own().text; }
    void apply(const Spec& now, const Spec*) override {
        const auto& a = static_cast<const SelectableSpec&>(now);
        if (!surface) surface = new SelectableWidget(*this, parent()->canvas());
        surface->setObjectName(a.name);
        surface->setAccessibleName(a.text);
        surface->take(a);
        relayout();
    }
    QSize doMeasure(int maxWidth) override { return surface->layOut(maxWidth); }
    void doPlace() override {
        surface->layOut(rect().width());
        surface->setGeometry(rect());
        surface->show();
    }
    SelectableWidget* surface = nullptr;
};

} // namespace

std::unique_ptr<Node> SelectableSpec::create() const { return std::make_unique<SelectableNode>(); }
