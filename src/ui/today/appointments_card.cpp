#include "data/store.h"
#include "ui/kit/labels.h"
#include "ui/shop/appointment_tile.h"
#include "ui/shop/card.h"
#include "ui/today/cards.h"

using namespace std::chrono_literals;

static Element withLines(Elements rows) {
    Elements all;
    for (Element& row : rows) {
        if (!all.empty()) all.push_back(hairline());
        all.push_back(std::move(row));
    }
    return column(std::move(all));
}

Element appointmentsCard(Time now) {
    Elements today, later;
    for (const Ref<Appointment>& one : store->upcomingAppointments(now)) {
        if (one->at >= now + 7 * 24h) break; // the earliest come first
        const bool isToday = one->at.sameDay(now);
        (isToday ? today : later).push_back(appointmentTile(*one, {.date = !isToday}));
    }
    if (today.empty() && later.empty()) return {};
    const int count = int(today.size());
    Elements all{count ? withLines(std::move(today))
                       : padded({0, 8, 0, 8}, quietLine(tr("No appointments today.")))};
    if (!later.empty())
        all.push_back(
            column({space(10), heading(tr("Coming days")).font(13, theme::semibold).color(theme::secondary),
                    withLines(std::move(later))}));
    return listCard(tr("Appointments"), pill(QString::number(count), theme::lavender),
                    {column(std::move(all))});
}
