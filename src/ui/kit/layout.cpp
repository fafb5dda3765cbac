#include "ui/kit/layout.h"
#include "ui/kit/node.h"

#include <QWidget>
#include <algorithm>
#include <numeric>

namespace {

// A light node whose element has a list of children.
template <class S> class Group : public Node {
public:
    void visit(const std::function<void(Node&)>& see) const override {
        for (const auto& child : children) see(*child);
    }
    void paint(QPainter& painter, const QRect& clip) override { paintChildren(*this, painter, clip); }

protected:
    const S& own() const { return static_cast<const S&>(spec()); }
    void apply(const Spec& now, const Spec* before) override {
        const auto& wanted = static_cast<const S&>(now);
        if (before && !sameLayout(wanted, static_cast<const S&>(*before))) relayout();
        update(children, wanted.children, this);
    }
    virtual bool sameLayout(const S& a, const S& b) const = 0;

    std::vector<std::unique_ptr<Node>> children;
};

class LineNode : public Group<LineSpec> {
    bool sameLayout(const LineSpec& a, const LineSpec& b) const override {
        return a.vertical == b.vertical && a.gap == b.gap && a.across == b.across && a.along == b.along &&
               a.padding == b.padding;
    }
    int gaps() const { return own().gap * std::max(0, int(children.size()) - 1); }
    // A fixed size along the line leaves nothing to share.
    double share(const Node& n) const {
        const Room& room = n.spec().room;
        return (own().vertical ? room.height : room.width) < 0 ? room.grow : 0;
    }

    QSize doMeasure(int maxWidth) override {
        const QMargins pad = own().padding;
        const int inner = std::max(0, maxWidth - pad.left() - pad.right());
        QSize size = own().vertical ? measureColumn(inner) : measureRow(inner);
        return size.grownBy(pad);
    }
    QSize measureColumn(int width) const {
        QSize all(0, gaps());
        for (size_t i = 0; i < children.size(); ++i) {
            const QSize one = children[i]->measure(width);
            all = QSize(std::max(all.width(), one.width()), all.height() + one.height() + roomAbove(i));
        }
        return all;
    }
    // A label that stands on the edge of its field would crowd what is above.
    int roomAbove(size_t child) const {
        constexpr int enough = 20;
        const bool wanted = child > 0 && own().gap > 0 && children[child]->hasRaisedLabel();
        return wanted ? std::max(0, enough - own().gap) : 0;
    }
    bool hasRaisedLabel() const override {
        const auto raised = [](const auto& child) { return child->hasRaisedLabel(); };
        return own().padding.top() == 0 && !children.empty() &&
               std::all_of(children.begin(), children.end(), raised);
    }
    QSize measureRow(int width) const {
        const auto widths = widthsIn(width);
        QSize all(std::accumulate(widths.begin(), widths.end(), gaps()), 0);
        for (size_t i = 0; i < children.size(); ++i)
            all.setHeight(std::max(all.height(), children[i]->measure(widths[i]).height()));
        return all;
    }

    // Fixed children take what they need, in order; the growing ones share the rest.
    std::vector<int> widthsIn(int width) const {
        std::vector<int> widths(children.size());
        int left = width - gaps();
        double shares = 0;
        for (size_t i = 0; i < children.size(); ++i) {
            if (share(*children[i]) > 0) {
                shares += share(*children[i]);
                continue;
            }
            widths[i] = children[i]->measure(std::max(0, left)).width();
            left -= widths[i];
        }
        left = std::max(0, left);
        for (size_t i = 0; i < children.size(); ++i)
            if (const double s = share(*children[i]); s > 0) {
                widths[i] = int(left * s / shares + 0.5);
                left -= widths[i], shares -= s;
            }
        return widths;
    }

    void doPlace() override {
        const QRect inner = rect().marginsRemoved(own().padding);
        own().vertical ? placeColumn(inner) : placeRow(inner);
    }
    void placeRow(const QRect& in) {
        const auto widths = widthsIn(in.width());
        auto [x, gap] = start(in.width() - std::accumulate(widths.begin(), widths.end(), 0));
        for (size_t i = 0; i < children.size(); ++i) {
            const int height = children[i]->measure(widths[i]).height();
            const auto [y, h] = across(in.height(), std::min(height, in.height()));
            children[i]->place(QRect(in.x() + x, in.y() + y, widths[i], h));
            x += widths[i] + gap;
        }
    }
    void placeColumn(const QRect& in) {
        std::vector<int> heights;
        int left = in.height() - gaps();
        double shares = 0;
        for (const auto& child : children) {
            heights.push_back(share(*child) > 0 ? 0 : child->measure(in.width()).height());
            left -= heights.back(), shares += share(*child);
        }
        for (size_t i = 0; i < children.size(); ++i) left -= roomAbove(i);
        if (shares > 0) left = std::max(0, left);
        for (size_t i = 0; i < children.size(); ++i)
            if (const double s = share(*children[i]); s > 0) {
                heights[i] = int(left * s / shares + 0.5);
                left -= heights[i], shares -= s;
            }
        auto [y, gap] = start(left + gaps());
        for (size_t i = 0; i < children.size(); ++i) {
            const auto [x, w] = acrossColumn(*children[i], in.width());
            y += roomAbove(i);
            children[i]->place(QRect(in.x() + x, in.y() + y, w, heights[i]));
            y += heights[i] + gap;
        }
    }
    // Where the first child starts and what lies between two, with so much room beyond the children.
    std::pair<int, int> start(int free) const {
        const int gap = own().gap, rest = free - gaps();
        switch (own().along) {
        case Along::start: return {0, gap};
        case Along::center: return {std::max(0, rest / 2), gap};
        case Along::end: return {std::max(0, rest), gap};
        case Along::between:
            return {0, children.size() > 1 ? std::max(gap, free / int(children.size() - 1)) : gap};
        }
        return {0, gap};
    }
    std::pair<int, int> across(int room, int size) const {
        switch (own().across) {
        case Across::start: return {0, size};
        case Across::center: return {(room - size) / 2, size};
        case Across::end: return {room - size, size};
        case Across::stretch: return {0, room};
        }
        return {0, size};
    }
    std::pair<int, int> acrossColumn(Node& child, int width) const {
        const Room& room = child.spec().room;
        if (own().across == Across::stretch && room.width < 0)
            return {0, room.maxWidth < 0 ? width : std::min(width, room.maxWidth)};
        const int size = std::min(width, child.measure(width).width());
        return own().across == Across::stretch ? std::pair(0, size) : across(width, size);
    }
};

class WrapNode : public Group<WrapSpec> {
    bool sameLayout(const WrapSpec& a, const WrapSpec& b) const override {
        return a.gap == b.gap && a.lineGap == b.lineGap && a.along == b.along;
    }
    struct Row {
        size_t first, end;
        int width, height;
    };
    std::vector<Row> rowsIn(int width) const {
        std::vector<Row> rows;
        for (size_t i = 0; i < children.size(); ++i) {
            const QSize size = children[i]->measure(width);
            if (rows.empty() || rows.back().width + own().gap + size.width() > width)
                rows.push_back({i, i, -own().gap, 0});
            Row& row = rows.back();
            row = {row.first, i + 1, row.width + own().gap + size.width(),
                   std::max(row.height, size.height())};
        }
        return rows;
    }
    QSize doMeasure(int maxWidth) override {
        QSize size(0, 0);
        for (const Row& row : rowsIn(maxWidth))
            size = QSize(std::max(size.width(), row.width),
                         size.height() + row.height + (size.height() ? own().lineGap : 0));
        return size;
    }
    void doPlace() override {
        int y = rect().y();
        for (const Row& row : rowsIn(rect().width())) {
            const int free = std::max(0, rect().width() - row.width), between = int(row.end - row.first) - 1;
            const auto grows = [&](size_t i) { return children[i]->spec().room.grow > 0; };
            bool filled = false;
            for (size_t i = row.first; i < row.end; ++i) filled |= grows(i);
            const Along along = filled ? Along::start : own().along;
            int x = rect().x() + (along == Along::end ? free : along == Along::center ? free / 2 : 0);
            const int extra = along == Along::between && between > 0 ? free / between : 0;
            for (size_t i = row.first; i < row.end; ++i) {
                QSize size = children[i]->measure(rect().width());
                if (grows(i)) size.rwidth() += free;
                children[i]->place(QRect(QPoint(x, y + (row.height - size.height()) / 2), size));
                x += size.width() + own().gap + extra;
            }
            y += row.height + own().lineGap;
        }
    }
};

class GridNode : public Group<GridSpec> {
    bool sameLayout(const GridSpec& a, const GridSpec& b) const override {
        return a.minTile == b.minTile && a.gap == b.gap;
    }
    int columnsIn(int width) const {
        const int tiles = int(children.size());
        const int most = std::clamp(width / std::max(1, own().minTile), 1, std::max(1, tiles));
        const auto leavesOneAlone = [&](int columns) { return columns < tiles && tiles % columns == 1; };
        for (int columns = most; columns > 1; --columns)
            if (!leavesOneAlone(columns)) return columns;
        return most;
    }
    int tileIn(int width) const {
        const int columns = columnsIn(width);
        return std::max(0, (width - (columns - 1) * own().gap) / columns);
    }
    template <class F> int eachRow(int width, F see) const {
        const size_t columns = size_t(columnsIn(width));
        const int tile = tileIn(width);
        int y = 0;
        for (size_t first = 0; first < children.size(); first += columns) {
            const size_t end = std::min(first + columns, children.size());
            int height = 0;
            for (size_t i = first; i < end; ++i)
                height = std::max(height, children[i]->measure(tile).height());
            see(first, end, y, height);
            y += height + own().gap;
        }
        return std::max(0, y - own().gap);
    }
    QSize doMeasure(int maxWidth) override {
        return {children.empty() ? 0 : maxWidth, eachRow(maxWidth, [](size_t, size_t, int, int) {})};
    }
    void doPlace() override {
        // Pixels that can't be shared evenly are spread over the columns, so that the last one ends at the
        // edge.
        const int columns = columnsIn(rect().width()), gap = own().gap;
        const auto left = [&](int column) { return column * (rect().width() + gap) / columns; };
        eachRow(rect().width(), [&](size_t first, size_t end, int y, int height) {
            for (size_t i = first; i < end; ++i) {
                const int at = left(int(i - first)), width = left(int(i - first) + 1) - gap - at;
                children[i]->place(QRect(rect().x() + at, rect().y() + y, width, height));
            }
        });
    }
};

// Widgets stand over one another in the order in which they were made, which isn't always that of the stack.
void raiseWidgets(Node& node, QWidget* canvas) {
    QWidget* own = node.widget();
    if (!own) return node.visit([=](Node& child) { raiseWidgets(child, canvas); });
    while (own->parentWidget() != canvas) own = own->parentWidget();
    own->raise();
}

class StackNode : public Group<StackSpec> {
    bool sameLayout(const StackSpec&, const StackSpec&) const override { return true; }
    QSize doMeasure(int maxWidth) override {
        QSize size(0, 0);
        for (const auto& child : children) size = size.expandedTo(child->measure(maxWidth));
        return size;
    }
    void doPlace() override {
        for (const auto& child : children) {
            child->place(rect());
            if (children.size() > 1) raiseWidgets(*child, canvas());
        }
    }
};

class SpaceNode : public Node {
    void apply(const Spec&, const Spec*) override {}
    QSize doMeasure(int) override { return {0, 0}; }
};

class ByWidthNode : public Node {
    void visit(const std::function<void(Node&)>& see) const override {
        if (child) see(*child);
    }
    void paint(QPainter& painter, const QRect& clip) override { paintChildren(*this, painter, clip); }
    void apply(const Spec&, const Spec*) override {
        if (builtFor >= 0) build(builtFor);
    }
    void build(int width) {
        builtFor = width;
        update(child, static_cast<const ByWidthSpec&>(spec()).make(width), this);
    }
    QSize doMeasure(int maxWidth) override {
        if (builtFor != maxWidth) build(maxWidth);
        return {maxWidth, child ? child->measure(maxWidth).height() : 0};
    }
    void doPlace() override {
        if (builtFor != rect().width()) build(rect().width());
        if (child) child->place(rect());
    }
    std::unique_ptr<Node> child;
    int builtFor = -1;
};

} // namespace

std::unique_ptr<Node> LineSpec::create() const { return std::make_unique<LineNode>(); }
std::unique_ptr<Node> WrapSpec::create() const { return std::make_unique<WrapNode>(); }
std::unique_ptr<Node> GridSpec::create() const { return std::make_unique<GridNode>(); }
std::unique_ptr<Node> StackSpec::create() const { return std::make_unique<StackNode>(); }
std::unique_ptr<Node> SpaceSpec::create() const { return std::make_unique<SpaceNode>(); }
std::unique_ptr<Node> ByWidthSpec::create() const { return std::make_unique<ByWidthNode>(); }

Line::Line(bool vertical, Elements children) {
    data().children = std::move(children);
    data().vertical = vertical;
    data().across = vertical ? Across::stretch : Across::center;
    data().gap = vertical ? 0 : 12;
}
Line row(Elements children) { return Line(false, std::move(children)); }
Line column(Elements children) { return Line(true, std::move(children)); }
