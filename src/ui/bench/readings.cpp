/*
 * Shows the readings of a job in a card, and adds, marks and removes them. readingsCard builds the
 * rows and lets judge compare each with working boards; its buttons lead to addReading and
 * showMore. Changes go through edit, and each looks the job up again by id inside it, since
 * dialogs, menus and the undo offer can outlast the job they were made for.
 */
#include "ui/bench/readings.h"
#include "data/edit.h"
#include "data/known_good.h"
#include "models/fields.h"
#include "models/reading_value.h"
#include "ui/kit/choices.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/labels.h"
#include "ui/kit/layer.h"
#include "ui/kit/menu.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/panel.h"
#include "ui/kit/view.h"
#include "ui/shared/form.h"
#include "ui/shared/looks.h"

namespace {

// --- A new one ---

class ReadingDialog : public View {
public:
    // place gives the values the dialog starts with. The form is handed refresh, so that the
    // chosen chip and the units can follow a change.
    ReadingDialog(LeaveWith<BoardReading> leave, const BoardReading& place)
        : leave(std::move(leave))
        , form(place, [this] { refresh(); }) {
        // Submitting the form and pressing Save run the same save, with the same check.
        form.submit = [this] { save(); };
    }

private:
    Element build() override {
        Choices<ReadingKind> kinds;
        for (const ReadingKind one : allOf<ReadingKind>()) kinds.push_back({one, labelOf(one)});
        Elements chips;
        for (const auto& one : kinds)
            chips.push_back(chip(one.label, one.value == form->kind, [this, kind = one.value] {
                                form.set(&BoardReading::kind, kind);
                            }).role(Role::radio, one.value == form->kind));
        // Value and expected value share the unit of the kind chosen above.
        const QString unit = " (" + unitOf(form->kind) + ")";
        const auto body =
            column({wrap(std::move(chips)),
                    pairOf(form.needed(tr("Value") + unit, &BoardReading::value).autofocus(),
                           form.input(tr("Expected") + unit, &BoardReading::expected), {.from = 360}),
                    form.input(tr("Net\4on a circuit board"), &BoardReading::net),
                    pairOf(form.input(tr("Part\4on a circuit board"), &BoardReading::part),
                           form.input(tr("Pin"), &BoardReading::pin), {.from = 360}),
                    form.input(tr("Note"), &BoardReading::note),
                    form.tick(tr("Measured on a working board"), &BoardReading::goodBoard)})
                .gap(14);
        return dialogPanel({.title = tr("Add a reading"),
                            .body = body,
                            .actions = {textButton(tr("Cancel"), [this] { leave(); }),
                                        filledButton(tr("Save"), [this] { save(); })},
                            .width = 480});
    }
    void save() {
        // leave isn't called when the check fails, so the dialog stays open with what was typed.
        if (!form.check()) return;
        BoardReading reading = *form;
        form.saveTo(reading);
        leave(reading);
    }
    const LeaveWith<BoardReading> leave;
    Form<BoardReading> form;
};

Task<> addReading(QString jobId, BoardReading place) {
    // Id and time are set before the dialog opens, so the reading bears the moment it was begun,
    // not the one when it was saved.
    place.id = newId();
    place.at = Time::now();
    const auto made = co_await ask<BoardReading>(
        [place](const LeaveWith<BoardReading>& leave) { return view<ReadingDialog>(leave, place); });
    if (!made) co_return;
    edit([&](AppStore& shop) {
        // If the job was deleted while the dialog was open, the reading is dropped.
        if (const Ref<Job> job = shop.job(jobId)) shop.addReading(job, *made);
    });
}

// --- One of the list ---

void removeReading(const QString& jobId, const BoardReading& reading) {
    // Stays -1 when the job or the reading is gone, and then no undo is offered.
    qsizetype place = -1;
    edit([&](AppStore& shop) {
        const Ref<Job> job = shop.job(jobId);
        if (!job) return;
        // The place has to be found before the removal, or undo could not put the reading back
        // where it was.
        for (qsizetype i = 0; i < job->readings.size(); ++i)
            if (sameRecord(job->readings[i], reading)) place = i;
        shop.removeReading(job, reading);
    });
    if (place < 0) return;
    offer(tr("Removed {line}", {{"line", reading.where() + " " + reading.display()}}), tr("Undo"), [=] {
        edit([&](AppStore& shop) {
            const Ref<Job> job = shop.job(jobId);
            if (!job) return;
            // The list can have changed since the removal. A reading whose id is there already
            // isn't put in twice, and the place is cut to the list's length: place 5 in a list
            // that now holds 3 becomes 3, its end.
            QList<BoardReading>& readings = shop.change(job).readings;
            if (std::ranges::find(readings, reading.id, &BoardReading::id) == readings.end())
                readings.insert(std::min(place, readings.size()), reading);
        });
    });
}

void showMore(const QString& jobId, const BoardReading& reading) {
    // Sets the opposite of what the reading said when the menu was opened.
    const auto mark = [=] {
        edit([&](AppStore& shop) {
            if (const Ref<Job> job = shop.job(jobId)) shop.markGood(job, reading, !reading.goodBoard);
        });
    };
    showMenu({MenuItem(tr("Measured on a working board"), mark, "verified").chosen(reading.goodBoard),
              MenuItem(
                  tr("Remove"), [=] { removeReading(jobId, reading); }, "delete_outline")
                  .danger()});
}

// How it stands beside working boards: nothing where none was measured.
struct Judged {
    QString known;
    ReadingMatch match = ReadingMatch::unknown;
};
// Gives the usual value as text and, apart from it, a verdict. Without a working board for this
// net and kind both stay blank.
Judged judge(const BoardReading& reading, const QList<BoardReading>& goodOnes) {
    const auto good = knownGood(goodOnes, reading.net, reading.kind);
    if (!good) return {};
    const QString usual = plainNumber(good->median) + " " + unitOf(reading.kind);
    const auto value = readingNumber(reading.value, reading.kind);
    // A reading from a working board is a yardstick itself and isn't compared, nor is a value that
    // can't be read as a number. Both still get the text with the usual value.
    return {
        trn(good->count, "{value} on a working board", "{value} on {n} working boards", {{"value", usual}}),
        value && !reading.goodBoard ? compareReading(reading.kind, *value, good->median)
                                    : ReadingMatch::unknown};
}

Element readingRow(const Job& job, const BoardReading& reading, const QList<BoardReading>& goodOnes) {
    const Judged judged = judge(reading, goodOnes);
    QStringList about{labelOf(reading.kind)};
    if (!reading.expected.isEmpty())
        about << tr("expected {value}", {{"value", reading.expected + " " + unitOf(reading.kind)}});
    about << judged.known << reading.note;
    // Empty texts go out before the join, or the caption would show separators with nothing
    // between them.
    about.removeAll({});
    // A working board is named as such before any match is looked at. An unknown match gets no
    // pill, so the row claims nothing about it.
    const auto verdict = [&]() -> Element {
        if (reading.goodBoard) return pill(tr("Working board"), theme::lavender);
        if (judged.match == ReadingMatch::ok) return pill(tr("As it should be"), theme::mint);
        if (judged.match == ReadingMatch::off)
            return pill(tr("Off\4a value that is wrong"), checkColor(CheckStatus::fail));
        return {};
    };
    const QString where = reading.where();
    // The menu button keeps copies of the id and the reading, as the job passed in may have
    // changed or gone by the time it is pressed.
    return row({column({text(where.isEmpty() ? QStringLiteral("–") : where).weight(theme::medium).lines(2),
                        caption(about.join(" · ")).lines(3)})
                    .grow(),
                verdict(), text(reading.display()).font(15, theme::semibold),
                iconButton(
                    "more_horiz", tr("More"), [id = job.id, reading] { showMore(id, reading); },
                    theme::secondary)
                    .of(where)})
        .padding({0, 6, -10, 6})
        .minHeight(54)
        .key(reading.id);
}

} // namespace

// The net in place narrows the list, and the whole of place fills in a new reading. With an empty
// net the card lists every reading of the job, even when a part is named.
Element readingsCard(const QString& jobId, const BoardReading& place) {
    const Ref<Job> job = store->job(jobId);
    if (!job) return {};
    const Ref<Device> device = store->device(job->deviceId);
    QList<BoardReading> good;
    // The search for readings of working boards is spared when there is nothing to compare.
    if (device && !job->readings.isEmpty()) good = goodReadings(*store, *device);
    Elements rows;
    // Runs from the end, so the last reading in the job's list stands on top.
    for (auto reading = job->readings.rbegin(); reading != job->readings.rend(); ++reading)
        if (place.net.isEmpty() || reading->net == place.net)
            rows.push_back(readingRow(*job, *reading, good));
    if (rows.empty())
        rows.push_back(
            caption(tr("Nothing measured yet. Mark readings of working boards: later ones of the same "
                       "model are compared with them.")));
    return panel(column({wrap({title(tr("Readings")),
                               chip(
                                   tr("Add reading"), [=] { return addReading(jobId, place); }, "add")})
                             .along(Along::between),
                         column(std::move(rows))})
                     .gap(12))
        .padding(22, 18);
}
