#include "ui/kit/layout.h"
#include "ui/kit/scroll_node.h"

#include <algorithm>
#include <numeric>

namespace {

class ListNode : public Node, public RowPlaces {
public:
    ~ListNode() override {
        if (scroll) scroll->detach(this);
    }

    QRect placeOf(int row) const override {
        row = std::clamp(row, 0, std::max(0, own().count - 1));
        return {rect().x(), rect().top() + topOf(row), rect().width(),
                own().count ? heights[size_t(row)] : 0};
    }
    int numberOf(const Node& row) const override {
        return first + int(std::ranges::find(rows, &row, &std::unique_ptr<Node>::get) - rows.begin());
    }
    int count() const override { return own().count; }

private:
    const ListSpec& own() const { return static_cast<const ListSpec&>(spec()); }
    void visit(const std::function<void(Node&)>& see) const override {
        for (const auto& row : rows) see(*row);
    }
    void paint(QPainter& painter, const QRect& clip) override { paintChildren(*this, painter, clip); }

    void apply(const Spec& now, const Spec* before) override {
        const auto& a = static_cast<const ListSpec&>(now);
        const auto* b = static_cast<const ListSpec*>(before);
        if (!scroll && (scroll = ancestor<ScrollNode>())) scroll->attach(this, [this] { show(); });
        if (b) keepSeenRow();
        if (!b || int(heights.size()) != a.count || a.gap != b->gap) {
            heights.resize(size_t(a.count), a.usualHeight);
            relayout();
        }
        // Rows that come in between push others down, which stay what they are.
        if (b && a.count > b->count) end += std::min(a.count - b->count, 50);
        if (b) build();
    }

    // Rows that come or go above what is seen don't move it under somebody's mouse.
    void keepSeenRow() {
        const int above = scroll ? scroll->seen().top() - rect().top() : 0;
        int row = first, top = topOf(first);
        while (row < end && top + heights[size_t(row)] <= above) top += heights[size_t(row++)] + own().gap;
        if (above <= 0 || row >= end) return;
        // One row may have been moved alone: the neighbours tell where the rest is.
        int now = -1;
        for (; row < end; top += heights[size_t(row++)] + own().gap) {
            now = findRow(keyAt(row), row);
            if (now >= 0 && (row + 1 == end || (now + 1 < own().count && keyNow(now + 1) == keyAt(row + 1))))
                break;
        }
        if (row >= end) return;
        if (now < 0 || now == row) return;
        const int moved = now - row; // the rows around it moved along
        if (moved > 0) {
            heights.insert(heights.begin() + first, size_t(moved), own().usualHeight);
        } else {
            const auto from = heights.begin() + std::max(0, first + moved);
            heights.erase(from, from - moved);
        }
        first = std::max(0, first + moved), end = std::max(first, end + moved);
        scroll->keepInPlace(topOf(now) - top);
        relayout();
    }
    QString keyAt(int row) const { return rows[size_t(row - first)]->spec().key; }
    QString keyNow(int row) const {
        const Element element = own().row(row);
        return element ? element.get()->key : QString();
    }
    int findRow(const QString& key, int near) const {
        for (int away = 0; away < 50 && !key.isEmpty(); ++away)
            for (const int row : {near + away, near - away})
                if (row >= 0 && row < own().count)
                    if (const Element element = own().row(row); element && element.get()->key == key)
                        return row;
        return -1;
    }

    // The row in which somebody types.
    int rowWithFocus() const {
        const QWidget* focused = canvas()->window()->focusWidget();
        if (!focused || !canvas()->isAncestorOf(focused)) return -1;
        const QPoint there = focused->mapTo(canvas(), QPoint(0, 0));
        for (size_t i = 0; i < rows.size(); ++i)
            if (rows[i]->rect().contains(there)) return first + int(i);
        return -1;
    }

    // Rows first to end, exactly as they should be now.
    void build() {
        end = std::min(end, own().count), first = std::min(first, end);
        Elements wanted;
        for (int i = first; i < end; ++i) {
            const Element row = own().row(i);
            wanted.push_back(row ? row : space(0));
        }
        update(rows, wanted, this);
    }

    QSize doMeasure(int maxWidth) override {
        return {maxWidth,
                std::accumulate(heights.begin(), heights.end(), own().gap * std::max(0, own().count - 1))};
    }

    void doPlace() override {
        if (width != rect().width()) {
            width = rect().width();
            takeHeights();
        }
        show();
    }

    // Builds the rows that came into view, drops those that left it, and puts each in its place.
    void show() {
        if (placing || width <= 0) return;
        placing = true;
        const QRect seen = seenPart();
        constexpr int ahead = 200;
        // A few rounds: rows that turn out smaller than usual make room for more.
        for (int round = 0; round < 4; ++round) {
            auto [from, to] =
                rowsWithin(seen.top() - rect().top() - ahead, seen.bottom() - rect().top() + ahead);
            // Unless it is far away, the row in which somebody types stays.
            if (const int typing = rowWithFocus(); typing >= std::max(0, from - 60) && typing < to + 60)
                from = std::min(from, typing), to = std::max(to, typing + 1);
            const bool same = from == first && to == end;
            if (!same) {
                first = from, end = to;
                build();
            }
            if (!takeHeights() && same) break;
        }
        int y = rect().top() + topOf(first);
        for (size_t i = 0; i < rows.size(); ++i) {
            rows[i]->place(QRect(rect().x(), y, width, heights[first + i]));
            y += heights[first + i] + own().gap;
        }
        placing = false;
    }

    // In the coordinates of its canvas, which may lie within the scrolling page.
    QRect seenPart() const {
        if (!scroll) return rect();
        return scroll->seen().translated(-canvas()->mapTo(scroll->canvas(), QPoint()));
    }

    std::pair<int, int> rowsWithin(int from, int to) const {
        int y = 0, i = 0;
        while (i < own().count && y + heights[i] < from) y += heights[i++] + own().gap;
        const int start = i;
        while (i < own().count && y <= to) y += heights[i++] + own().gap;
        return {start, i};
    }
    int topOf(int row) const {
        return std::accumulate(heights.begin(), heights.begin() + row, row * own().gap);
    }

    // Takes the rows' real heights; true when one was another than thought.
    bool takeHeights() {
        int grown = 0, grownAbove = 0;
        const int seenFrom = scroll ? seenPart().top() - rect().top() : 0;
        int y = topOf(first);
        bool changed = false;
        for (size_t i = 0; i < rows.size(); ++i) {
            int& known = heights[first + i];
            const int real = rows[i]->measure(width).height();
            if (real != known) {
                changed = true, grown += real - known;
                if (y + known <= seenFrom) grownAbove += real - known;
                known = real;
            }
            y += known + own().gap;
        }
        if (changed) {
            if (scroll && grownAbove) scroll->keepInPlace(grownAbove);
            relayout();
        }
        return changed;
    }

    std::vector<std::unique_ptr<Node>> rows;
    std::vector<int> heights;
    ScrollNode* scroll = nullptr;
    int first = 0, end = 0, width = 0;
    bool placing = false;
};

} // namespace

std::unique_ptr<Node> ListSpec::create() const { return std::make_unique<ListNode>(); }
