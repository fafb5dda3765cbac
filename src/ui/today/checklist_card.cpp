#include "data/edit.h"
#include "models/format.h"
#include "ui/kit/messages.h"
#include "ui/kit/progress.h"
#include "ui/shared/initials.h"
#include "ui/shop/card.h"
#include "ui/shop/open.h"
#include "ui/today/add_note.h"
#include "ui/today/cards.h"

namespace {

constexpr QRgb grey = 0xB3FFFFFF;

void toggle(const QString& noteId) {
    edit([&](AppStore& shop) {
        if (const auto note = shop.find<TodayNote>(noteId)) shop.toggleTodayNote(note);
    });
}

Task<> askToRemove(QString noteId) {
    const auto note = store->find<TodayNote>(noteId);
    if (!note) co_return;
    const bool sure = co_await confirm({.title = tr("Remove this note?"),
                                        .message = note->text,
                                        .confirmLabel = tr("Remove"),
                                        .destructive = true});
    if (!sure) co_return;
    edit([&](AppStore& shop) {
        if (const auto now = shop.find<TodayNote>(noteId)) shop.removeTodayNote(now);
    });
}

Element mark(bool done) {
    return icon(done ? "check_circle" : "radio_button_unchecked", 22, done ? theme::mint : grey);
}

// The marks stand below one another, with a note's cross outside them.
constexpr int crossWidth = 24;

Element noteButtons(const TodayNote& note) {
    const auto small = [](Element look, int width) {
        return press(row({std::move(look)}).along(Along::center))
            .look({.radius = 16})
            .size(width, 24)
            .room(6);
    };
    return row({small(mark(note.done), 24)
                    .role(Role::checkBox, note.done)
                    .label(note.text)
                    .tip(note.done ? tr("Not done") : tr("Done\4has been done"))
                    .name("tick-" + note.id)
                    .onTap([id = note.id] { toggle(id); }),
                small(icon("close", 18, grey), crossWidth)
                    .tip(tr("Remove"))
                    .name("remove-" + note.id)
                    .onTap([id = note.id] { return askToRemove(id); })})
        .gap(4);
}

Element itemRow(const CheckItem& item) {
    const auto* note = std::get_if<Ref<TodayNote>>(&item.source);
    const auto* job = std::get_if<Ref<Job>>(&item.source);
    const QString detail = note && !item.subtitle.isEmpty() ? initials(item.subtitle) : item.subtitle;
    const Element words =
        column({text(item.title).font(13.5).lines(3).struck(item.done).color(item.done ? grey : theme::white),
                when(!detail.isEmpty(), text(detail).font(12).lineHeight(1.33).color(grey).cut())});
    const Element atEnd =
        note ? noteButtons(**note) : Element(row({mark(item.done), space(crossWidth)}).gap(5));
    const Element line = row({text(fmtTime(item.at)).font(12.5).lineHeight(1.6).color(grey).minWidth(42),
                              filling(words), atEnd})
                             .gap(6)
                             .across(Across::start);
    if (note) return padded({0, 7, 0, 7}, line).key((*note)->id); // others may add one while this is pressed
    if (!job) return padded({0, 7, 0, 7}, line);
    return rowOf(line, [id = (*job)->id] { openJob(id); }).padding(0, 7);
}

} // namespace

Element checklistCard(const TodayModel& today, Time now) {
    const auto& items = today.checklist;
    const auto add = linkAtEnd(
        tr("Add"), [now] { return addNote(now); }, "add");
    Elements all;
    if (items.isEmpty()) {
        all.push_back(quietLine(tr("Nothing planned for today")));
    } else {
        const auto done = std::ranges::count_if(items, &CheckItem::done);
        all.push_back(
            caption(tr("{done} of {total} done", {{"done", int(done)}, {"total", int(items.size())}})));
        all.push_back(space(8));
        all.push_back(progressBar(double(done) / double(items.size()), theme::mint).height(6));
        all.push_back(space(8));
        for (const CheckItem& item : items) all.push_back(itemRow(item));
    }
    return card(tr("Today"), Press(add).name("today-add-note"), std::move(all));
}
