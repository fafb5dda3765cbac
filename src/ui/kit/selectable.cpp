#include "ui/kit/selectable.h"
#include "ui/kit/node.h"

#include <QFontMetrics>
#include <QLabel>
#include <cmath>

namespace {

class SelectableNode : public Node {
public:
    ~SelectableNode() override {
        label->hide();
        label->deleteLater();
    }

private:
    const SelectableSpec& own() const { return static_cast<const SelectableSpec&>(spec()); }
    QWidget* widget() const override { return label; }
    QString shownText() const override { return own().text; }
    void apply(const Spec& now, const Spec*) override {
        const auto& a = static_cast<const SelectableSpec&>(now);
        if (!label) {
            label = new QLabel(parent()->canvas());
            label->setTextFormat(Qt::PlainText);
            label->setWordWrap(true);
            label->setTextInteractionFlags(Qt::TextSelectableByMouse);
            label->setCursor(Qt::IBeamCursor);
            label->setAlignment(Qt::AlignTop | Qt::AlignLeft);
        }
        label->setObjectName(a.name);
        const QFont font = theme::font(a.size, a.weight);
        QPalette palette = label->palette();
        palette.setColor(QPalette::WindowText, theme::color(a.color));
        if (label->palette() != palette) label->setPalette(palette);
        if (label->text() == a.text && label->font() == font) return;
        label->setFont(font);
        label->setText(a.text); // a selection in an unchanged text stays
        relayout();
    }
    // Its lines are closer than those of other texts; the first stands level with a text beside it.
    int above() const {
        const double step = own().size * 1.45 * theme::textScale();
        return std::max(0, int(std::ceil((step - QFontMetrics(label->font()).height()) / 2)));
    }
    QSize doMeasure(int maxWidth) override {
        const int natural = label->fontMetrics().size(0, own().text).width() + 2;
        const int width = std::min(maxWidth, natural);
        return {width, label->heightForWidth(width) + 2 * above()};
    }
    void doPlace() override {
        label->setGeometry(rect().adjusted(0, above(), 0, 0));
        label->show();
    }
    QLabel* label = nullptr;
};

} // namespace

std::unique_ptr<Node> SelectableSpec::create() const { return std::make_unique<SelectableNode>(); }
