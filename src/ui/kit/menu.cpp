#include "ui/kit/menu.h"
#include "ui/kit/focus_ring.h"
#include "ui/kit/keys.h"
#include "ui/kit/labels.h"
#include "ui/kit/layer.h"
#include "ui/kit/press_widget.h"
#include "ui/kit/scroll.h"
#include "ui/kit/view.h"

#include <QElapsedTimer>

namespace {

constexpr int rowHeight = 40, mostRows = 11, edge = 6;

class Menu : public View {
public:
    Menu(MenuItems items, int width, std::function<void(int)> aside, std::function<void(Action)> choose)
        : items(std::move(items))
        , focuses(this->items.size())
        , width(width)
        , aside(std::move(aside))
        , choose(std::move(choose)) {
        int start = -1;
        for (int i = 0; i < count(); ++i)
            if (this->items[size_t(i)].isChosen && start < 0) start = i;
        if (start >= 0)
            focuses[size_t(start)].take();
        else if (keyboardInUse())
            go(-1, 1);
    }

private:
    int count() const { return int(items.size()); }

    Element build() override {
        Elements rows;
        for (int i = 0; i < count(); ++i) {
            if (items[size_t(i)].lineAbove && i > 0) rows.push_back(divider(9));
            rows.push_back(line(i));
        }
        Element all = padded({edge, edge, edge, edge}, column(std::move(rows)));
        if (count() > mostRows) all = scroll(all).with(scroller).height(mostRows * rowHeight + edge);
        const auto surface = box(all)
                                 .look({.fill = theme::raised, .border = theme::line, .radius = 12})
                                 .minWidth(width)
                                 .maxWidth(std::max(width, 420));
        return withKeys({{Qt::Key_Down, [this] { step(1); }},
                         {Qt::Key_Up, [this] { step(-1); }},
                         {Qt::Key_Home, [this] { go(-1, 1); }},
                         {Qt::Key_End, [this] { go(count(), -1); }},
                         {Qt::Key_Left, [this] { leaveTo(-1); }, [this] { return bool(aside); }},
                         {Qt::Key_Right, [this] { leaveTo(1); }, [this] { return bool(aside); }}},
                        surface)
            .onText([this](const QString& typed) { find(typed); });
    }

    Element line(int i) {
        const MenuItem& item = items[size_t(i)];
        const QRgb ink = item.dangerous ? theme::error : theme::white;
        Elements parts, end;
        if (!item.icon.isEmpty()) parts.push_back(icon(item.icon, 18, item.dangerous ? ink : item.ink));
        parts.push_back(
            text(item.label).color(ink).weight(item.isChosen ? theme::semibold : theme::regular).cut());
        if (!item.shortcut.isEmpty()) end.push_back(text(item.shortcut).font(12).color(theme::hint));
        if (item.isChosen) end.push_back(icon("check", 18));
        return press(row({row(std::move(parts)), row(std::move(end))}).gap(24).along(Along::between))
            .looks({.radius = 8}, {.fill = 0x14FFFFFF, .radius = 8})
            .padding(10, 0)
            .height(rowHeight)
            .role(Role::menuItem)
            .name(QString("menu-item-%1").arg(i))
            .enabled(item.works)
            .focus(focuses[size_t(i)])
            .onTap([this, i] { choose(items[size_t(i)].act); });
    }

    int now() const {
        for (int i = 0; i < count(); ++i)
            if (focuses[size_t(i)].isHere()) return i;
        return -1;
    }
    void step(int by) {
        const int from = now();
        go(from < 0 && by < 0 ? count() : from, by);
    }
    // To the next line from there that works, round the end.
    void go(int from, int by) {
        for (int tried = 0; tried < count(); ++tried) {
            from = (from + by + count()) % count();
            if (items[size_t(from)].works) return moveTo(from);
        }
    }
    void leaveTo(int side) {
        choose([aside = aside, side] { aside(side); });
    }
    void moveTo(int i) {
        focuses[size_t(i)].take();
        scroller.reveal(QString("menu-item-%1").arg(i));
    }
    // Letters typed quickly make up a beginning; the same one again and again walks through its lines.
    void find(const QString& letter) {
        if (!sinceTyped.isValid() || sinceTyped.elapsed() > 1000) typed.clear();
        sinceTyped.start();
        typed += letter;
        const bool walking = typed.count(letter, Qt::CaseInsensitive) == typed.size();
        const QString wanted = walking ? letter : typed;
        const int from = std::max(0, now() + (walking ? 1 : 0));
        for (int n = 0; n < count(); ++n) {
            const int i = (from + n) % count();
            if (items[size_t(i)].works && items[size_t(i)].label.startsWith(wanted, Qt::CaseInsensitive))
                return moveTo(i);
        }
    }

    MenuItems items;
    std::vector<Focus> focuses;
    int width;
    std::function<void(int)> aside;
    std::function<void(Action)> choose;
    Scroller scroller;
    QString typed;
    QElapsedTimer sinceTyped;
};

} // namespace

void showMenu(MenuItems items, MenuOptions options) {
    const Acting from = Acting::now();
    const int width = options.asWide && from.control ? from.control->width() : 180;
    // What was chosen runs when the menu has gone and the focus is back where it was.
    const auto chosen = std::make_shared<Action>();
    openLayer(
        [=](Leave leave) {
            return view<Menu>(items, width, options.aside, std::function<void(Action)>([=](Action act) {
                                  *chosen = std::move(act);
                                  leave();
                              }));
        },
        {.kind = LayerKind::menu,
         .anchor = from.control,
         .at = from.at,
         .closed =
             [=, hung = !!from.control] {
                 // With the control, the screen has gone that would act.
                 if (*chosen && (from.control || !hung)) actFor(from, *chosen);
             },
         .inBar = options.inBar});
}
