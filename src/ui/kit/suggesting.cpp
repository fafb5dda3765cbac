/*
 * Shows suggestions in a layer below a text field while the keyboard stays in the field. Each
 * change of the text runs find, puts the results into the shared Offer, and opens, rebuilds or
 * closes the list. Arrow keys move the mark in the Offer, and Return or a tap runs the action of a
 * line. The field and the list both hold the Offer, so the list can outlast the field; the field
 * clears the Offer's choose when it goes.
 */
#include "ui/kit/suggesting.h"
#include "ui/kit/keys.h"
#include "ui/kit/layout.h"
#include "ui/kit/scroll.h"
#include "ui/kit/text.h"

#include <QApplication>
#include <QTimer>
#include <QWidget>
#include <algorithm>

static constexpr int rowHeight = 52, mostHeight = 280, edge = 6;

struct SuggestingField::Offer {
    std::vector<Suggestion> all;
    // Index into all, or -1 when no line is marked.
    int marked = 0;
    std::function<void(int)> choose; // none when the field has gone
    Scroller scroller;
    Notifier changed;

    auto listen(std::function<void()> action) { return changed.listen(std::move(action)); }
};

namespace {

class SuggestionList : public View {
public:
    SuggestionList(std::shared_ptr<SuggestingField::Offer> offer, int width)
        : offer(std::move(offer))
        , width(width) {
        follow(*this->offer);
    }

private:
    Element build() override {
        Elements rows;
        for (int i = 0; i < int(offer->all.size()); ++i) rows.push_back(line(i));
        // The list grows with its rows up to a limit: three rows give 3 * 52 + 2 * 6 = 168, while
        // six would give 324 and are held to 280, with the rest scrolled.
        const int height = std::min(mostHeight, int(rows.size()) * rowHeight + 2 * edge);
        const auto all = padded({edge, edge, edge, edge}, column(std::move(rows)));
        return box(scroll(all).with(offer->scroller).height(height))
            .look({.fill = theme::raised, .border = theme::line, .radius = 14})
            .width(width);
    }
    Element line(int i) {
        const Suggestion& one = offer->all[size_t(i)];
        Elements words{text(one.title).weight(theme::medium).lineHeight(1.3).cut()};
        if (!one.detail.isEmpty()) words.push_back(caption(one.detail).font(12).lineHeight(1.3).cut());
        const QRgb fill = i == offer->marked ? 0x1FFFFFFF : theme::nothing;
        return press(row({icon(one.icon, 20, theme::secondary), column(std::move(words)).grow()}))
            .looks({.fill = fill, .radius = 10}, {.fill = 0x1FFFFFFF, .radius = 10})
            .padding(10, 0)
            .height(rowHeight)
            .name(QString("suggestion-%1").arg(i))
            .focusable(false) // the field keeps the keyboard
            .role(Role::listItem, i == offer->marked)
            .onTap([offer = offer, i] {
                if (offer->choose) offer->choose(i);
            });
    }
    std::shared_ptr<SuggestingField::Offer> offer;
    int width;
};

} // namespace

SuggestingField::SuggestingField(Field field, Find find, Marked atFirst)
    : field(std::move(field))
    , find(std::move(find))
    , atFirst(atFirst)
    , offered(std::make_shared<Offer>()) {
    offered->choose = [this](int i) { choose(i); };
    QObject::connect(qApp, &QApplication::focusChanged, &focusWatch, [this] {
        if (list && !typedText().hasFocus()) close();
        // Some fields have something to offer before anything is typed.
        if (!list && typedText().hasFocus() && typedText().isBlank())
            QTimer::singleShot(0, &focusWatch, [this] { offer(typedText().text()); });
    });
}

SuggestingField::~SuggestingField() {
    offered->choose = nullptr;
    close();
}

Element SuggestingField::build() {
    // Works on a copy of the spec, so that the caller's own handlers stay as they were and aren't
    // wrapped again at each build. Both are still called: changed before the new search, submit
    // when no line is marked in an open list.
    const auto own = std::make_shared<FieldSpec>(static_cast<const FieldSpec&>(*field.get()));
    own->changed = [this, told = own->changed](const QString& typed) {
        if (told) told(typed);
        offer(typed);
    };
    own->submit = [this, submit = own->submit] {
        if (list && offered->marked >= 0)
            choose(offered->marked);
        else if (submit)
            submit();
    };
    // The keys are taken only while the list is open; otherwise they keep their usual meaning in
    // the field.
    const auto isOpen = [this] { return list.has_value(); };
    return withKeys({{Qt::Key_Down, [this] { step(1); }, isOpen},
                     {Qt::Key_Up, [this] { step(-1); }, isOpen},
                     {Qt::Key_Escape, [this] { close(); }, isOpen}},
                    Element(own));
}

void SuggestingField::offer(const QString& typed) {
    offered->all = find(typed);
    // Nothing typed: Return chooses nothing yet.
    offered->marked = atFirst == Marked::first && !typed.trimmed().isEmpty() ? 0 : -1;
    offered->scroller.to(0);
    if (offered->all.empty()) return close();
    // An open list stays and rebuilds from the Offer; opening another would lose hold of the
    // first.
    list ? offered->changed.notify() : open();
}

void SuggestingField::open() {
    QWidget* edit = QApplication::focusWidget();
    QWidget* frame = edit ? edit->parentWidget() : nullptr;
    // Focus may have moved on since the offer was asked for, and the focused editor's parent is
    // what the list hangs on.
    if (!frame || !typedText().hasFocus()) return;
    const int width = std::clamp(frame->width(), 240, 420);
    list = openLayer([&](Leave) { return view<SuggestionList>(offered, width); },
                     {.kind = LayerKind::list, .anchor = frame});
}

void SuggestingField::close() {
    // The member is emptied before the layer is told to leave, so a close that comes back in the
    // meantime finds nothing to do.
    if (list) (*std::exchange(list, std::nullopt))();
}

void SuggestingField::step(int by) {
    const int count = int(offered->all.size());
    // With nothing marked, Down must reach the first line and Up the last. Of 5 lines, Down gives
    // (-1 + 1 + 5) % 5 = 0; Up counts from 0 and gives (0 - 1 + 5) % 5 = 4. The count is above 0
    // here, because an empty result closes the list.
    const int from = offered->marked < 0 && by < 0 ? 0 : offered->marked;
    offered->marked = (from + by + count) % count;
    offered->changed.notify();
    offered->scroller.reveal(QString("suggestion-%1").arg(offered->marked));
}

void SuggestingField::choose(int which) {
    if (which >= int(offered->all.size())) return;
    // A copy, since the action may change the field's text and so replace the suggestions it came
    // from.
    const Action act = offered->all[size_t(which)].choose;
    close();
    act();
}
