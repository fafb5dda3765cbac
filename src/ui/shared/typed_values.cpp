#include "ui/shared/typed_values.h"
#include "models/format.h"
#include "ui/kit/controls.h"
#include "ui/kit/pick_time.h"
#include "ui/kit/picker.h"

#include <cmath>

QString shownValue(double value) { return fmtNum(value); }

QString readValue(const QString& typed, double& to) {
    const auto number = readNum(typed);
    if (!number) return tr("Type a number");
    to = *number;
    return {};
}

QString readValue(const QString& typed, int& to) {
    const auto number = readNum(typed);
    if (!number || *number != std::trunc(*number) || std::abs(*number) > 1e9)
        return tr("Type a whole number");
    to = int(*number);
    return {};
}

using Choose = std::function<void(std::optional<Time>)>;

static Task<> chooseDay(QString label, std::optional<Time> now, int hourOfNew, Choose choose) {
    const auto day = co_await pickDate({.title = label, .start = now ? now->date() : QDate()});
    if (!day) co_return;
    const int hour = now ? now->hour() : hourOfNew, minute = now ? now->minute() : 0;
    choose(Time::local(day->year(), day->month(), day->day(), hour, minute));
}

Element dayField(const QString& label, std::optional<Time> now, int hourOfNew, bool removable,
                 Choose choose) {
    const auto frame = valueFrame(label, now ? fmtDate(*now) : QString(), "calendar_today").onTap([=] {
        return chooseDay(label, now, hourOfNew, choose);
    });
    if (!removable || !now) return frame;
    const auto cross = iconButton(
        "close", tr("Clear"), [choose] { choose(std::nullopt); }, theme::secondary);
    return row({column({frame}).grow(), cross}).gap(4);
}

static Task<> chooseTime(QString label, Time now, std::function<void(Time)> choose) {
    const auto time = co_await pickTime({.title = label, .start = QTime(now.hour(), now.minute())});
    if (time) choose(Time::local(now.year(), now.month(), now.day(), time->hour(), time->minute()));
}

Element timeField(const QString& label, std::optional<Time> now, std::function<void(Time)> choose) {
    return valueFrame(label, now ? fmtTime(*now) : QString(), "schedule").onTap([=] {
        return chooseTime(label, now.value_or(Time::now()), choose);
    });
}
