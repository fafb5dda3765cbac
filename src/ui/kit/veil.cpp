#include "ui/kit/veil.h"
#include "ui/kit/canvas.h"
#include "ui/kit/theme.h"

#include <QPainter>

namespace {

class Cloth : public QWidget {
public:
    using QWidget::QWidget;

private:
    void paintEvent(QPaintEvent*) override {
        QPainter(this).fillRect(rect(), theme::color(theme::at(0.45, theme::page)));
    }
    // Whatever comes is for nobody.
    void mousePressEvent(QMouseEvent*) override {}
    void mouseReleaseEvent(QMouseEvent*) override {}
    void wheelEvent(QWheelEvent*) override {}
};

class VeilNode : public Node {
public:
    ~VeilNode() override {
        child.reset();
        delete cloth;
    }

private:
    bool isReachable() const override { return !static_cast<const VeilSpec&>(spec()).drawn; }
    void visit(const std::function<void(Node&)>& see) const override {
        if (child) see(*child);
    }
    void paint(QPainter& painter, const QRect& clip) override { paintChildren(*this, painter, clip); }
    void apply(const Spec& now, const Spec* before) override {
        const auto& wanted = static_cast<const VeilSpec&>(now);
        if (!before || static_cast<const VeilSpec*>(before)->drawn != wanted.drawn) relayout();
        if (!cloth) cloth = new Cloth(parent()->canvas());
        update(child, wanted.child, this);
    }
    QSize doMeasure(int maxWidth) override { return child ? child->measure(maxWidth) : QSize(0, 0); }
    void doPlace() override {
        if (child) child->place(rect());
        cloth->setGeometry(rect());
        cloth->setVisible(!isReachable());
        if (isReachable()) return;
        cloth->raise();
        QWidget *on = cloth->parentWidget(), *focused = cloth->window()->focusWidget();
        if (focused && on->isAncestorOf(focused) && rect().contains(focused->mapTo(on, QPoint(0, 0))))
            focused->clearFocus();
    }
    std::unique_ptr<Node> child;
    QPointer<Cloth> cloth;
};

} // namespace

std::unique_ptr<Node> VeilSpec::create() const { return std::make_unique<VeilNode>(); }
