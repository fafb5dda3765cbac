#include "ui/hours/time_entry_dialog.h"
#include "data/edit.h"
#include "models/format.h"
#include "ui/kit/choices.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/pick_time.h"
#include "ui/shop/allowed.h"
#include "ui/shop/record_dialog.h"

namespace {

Task<std::optional<Time>> pickMoment(QString title, Time now) {
    const auto day = co_await pickDate(
        {.title = title, .start = now.date(), .first = QDate(2020, 1, 1), .last = QDate(2100, 1, 1)});
    if (!day) co_return std::nullopt;
    const auto time = co_await pickTime({.title = title, .start = QTime(now.hour(), now.minute())});
    if (!time) co_return std::nullopt;
    co_return Time::local(day->year(), day->month(), day->day(), time->hour(), time->minute());
}

class TimeEntryDialog : public RecordDialog<TimeEntry> {
public:
    TimeEntryDialog(LeaveWith<QString> leave, const TimeEntry& opened)
        : RecordDialog(std::move(leave), opened)
        , formerPerson(opened.person) {}

private:
    Element build() override {
        const QString end = form->end ? fmtDateTime(*form->end) : tr("still working");
        Elements body{
            column({caption(tr("Person")), wrap(people())}).gap(8),
            column({moment(tr("Start\4of a shift"), fmtDateTime(form->start), [this] { return pickStart(); }),
                    moment(tr("End\4of a shift"), end, [this] { return pickEnd(); })}),
            form.input(tr("Note (optional)"), &TimeEntry::note)};
        if (!error.isEmpty()) body.push_back(problem(error));
        return dialogPanel({.title = stored() ? tr("Change hours") : tr("Add hours"),
                            .body = column(std::move(body)).gap(12),
                            .actions = stored() ? withRemoval(
                                                      tr("Delete"), [this] { remove(); }, buttons())
                                                : buttons(),
                            .width = 468});
    }

    // Also somebody who has left since.
    Elements people() {
        QStringList names = store->settings.technicians;
        if (!formerPerson.isEmpty() && !names.contains(formerPerson)) names << formerPerson;
        return each(names, [this](const QString& name) {
            const bool chosen = name == form->person;
            return chip(name, chosen, [this, name] { form.set(&TimeEntry::person, name); })
                .role(Role::radio, chosen);
        });
    }

    template <class F> static Element moment(const QString& label, const QString& value, F pick) {
        return press(row({text(label).grow(), text(value).weight(theme::semibold),
                          icon("edit", 18, theme::secondary)}))
            .looks({.radius = 12}, {.fill = 0x0AFFFFFF, .radius = 12})
            .padding(0, 0)
            .height(44)
            .reach(10)
            .onTap(std::move(pick));
    }
    Task<> pickStart() {
        if (const auto at = co_await shown(pickMoment(tr("Start\4of a shift"), form->start)))
            form.set(&TimeEntry::start, *at);
    }
    Task<> pickEnd() {
        if (const auto at =
                co_await shown(pickMoment(tr("End\4of a shift"), form->end.value_or(Time::now()))))
            form.set(&TimeEntry::end, at);
    }

    std::shared_ptr<const TimeEntry> stored() const override { return store->find<TimeEntry>(id); }
    bool hasTyped() const override { return form.isEdited(); }

    Task<> save() override {
        const TimeEntry now = edited();
        error = now.person.isEmpty()               ? tr("Choose a person.")
                : now.end && *now.end <= now.start ? tr("The end must be after the start.")
                                                   : QString();
        refresh();
        if (!error.isEmpty()) co_return;
        const auto keep = [&](AppStore& shop) {
            Ref<TimeEntry> entry = shop.find<TimeEntry>(id);
            if (entry)
                shop.change(entry).person = now.person;
            else
                entry = std::make_shared<TimeEntry>(now);
            shop.saveTimeEntry(entry, now.end, now.note, now.start);
        };
        edit(keep, {.byOwner = true});
        leave(id);
    }

    void remove() {
        if (!allowed(Permission::remove)) return;
        edit([&](AppStore& shop) { shop.deleteTimeEntry(shop.find<TimeEntry>(id)); },
             {.needs = Permission::remove});
        leave();
    }

    const QString formerPerson;
    QString error;
};

TimeEntry newEntry() {
    const Time now = Time::now();
    const QString person = store->actor();
    return {.person = person.isEmpty() ? store->settings.technicians.value(0) : person,
            .start = now - std::chrono::hours(8),
            .end = now};
}

} // namespace

Task<> showTimeEntryDialog(QString entryId) {
    if (!mayChangeData()) co_return;
    const auto known = store->find<TimeEntry>(entryId);
    const TimeEntry opened = known ? *known : newEntry();
    co_await ask<QString>(
        [opened](const LeaveWith<QString>& leave) { return view<TimeEntryDialog>(leave, opened); });
}
