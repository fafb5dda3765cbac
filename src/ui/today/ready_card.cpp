#include "data/store.h"
#include "models/format.h"
#include "ui/kit/drawing.h"
#include "ui/kit/labels.h"
#include "ui/shop/card.h"
#include "ui/shop/open.h"
#include "ui/shop/pickup_time.h"
#include "ui/today/cards.h"
#include "util/money.h"

#include <QLinearGradient>

namespace {

constexpr double corner = 20;
constexpr int gap = 12;

QRgb colorOf(ReadyTone tone) {
    return tone == ReadyTone::long_ ? theme::warning : tone == ReadyTone::due ? theme::indigo : theme::good;
}

// The colour runs out towards the lower right corner.
struct Tint {
    QRgb color;
    bool operator==(const Tint&) const = default;
    void paint(QPainter& painter, const QRectF& in) const {
        QLinearGradient run(in.topLeft(), in.bottomRight());
        run.setColorAt(0, theme::color(theme::at(0.42, color)));
        run.setColorAt(1, theme::color(theme::at(0.12, color)));
        painter.setPen(theme::color(theme::at(0.35, color)));
        painter.setBrush(run);
        painter.drawRoundedRect(in.adjusted(0.5, 0.5, -0.5, -0.5), corner, corner);
    }
};

struct Dashes {
    bool operator==(const Dashes&) const = default;
    void paint(QPainter& painter, const QRectF& in) const {
        constexpr double width = 1.2;
        QPen pen(theme::color(theme::at(0.25, theme::white)), width, Qt::CustomDashLine, Qt::FlatCap);
        pen.setDashPattern({5 / width, 5 / width});
        painter.setPen(pen);
        painter.setBrush(Qt::NoBrush);
        painter.drawRoundedRect(in.adjusted(0.6, 0.6, -0.6, -0.6), corner, corner);
    }
};

Element waitingTime(int days) {
    const QString words = days <= 0 ? tr("Ready today") : trn(days, "1 day", "{n} days");
    return box(text(words).font(12, theme::semibold).cut())
        .look({.fill = theme::at(0.6, theme::page), .radius = 12})
        .padding(10, 3);
}

Element nextStep(const ReadyTile& tile) {
    const QString& id = tile.job->id;
    const auto wide = [&](const QString& label, auto tap) {
        return press(column({fitting(label, 14, theme::semibold, theme::white, Qt::AlignHCenter)})
                         .along(Along::center))
            .looks({.border = 0x33FFFFFF, .radius = 22},
                   {.fill = 0x1AFFFFFF, .border = 0x33FFFFFF, .radius = 22})
            .padding(12, 0)
            .height(44)
            .of(tile.job->number)
            .onTap(std::move(tap));
    };
    if (tile.tone == ReadyTone::long_)
        return wide(tr("Remind"), [id] { return writeMessage(id, MessageKind::collect); });
    return wide(tile.job->byPost ? tr("Send back") : tr("Collect"), [id] { return collectJob(id); });
}

Element readyTile(const ReadyTile& tile) {
    const QString& id = tile.job->id;
    const auto comes = iconButton(tile.job->pickupAt ? "event_available" : "schedule",
                                  tr("Customer comes at…"), [id] { return pickPickupTime(id); });
    const QString due = tile.balance > moneyTolerance ? fmtMoney(tile.balance) : tr("Paid");
    const Element words =
        column({row({waitingTime(tile.days), fill(), comes}).gap(4).padding({0, -8, -10, 0}), space(2),
                nameLine(tile.device), aboutLine(tile.customer).color(theme::at(0.8, theme::white)), space(8),
                text(due).font(16, theme::semibold).cut(), space(10), fill(), nextStep(tile)})
            .padding(14);
    return press(stack({drawing(Tint{colorOf(tile.tone)}), words}))
        .look({.fill = theme::surface, .radius = corner})
        .onTap([id] { openJob(id); })
        .key(id);
}

// Where there are more than have room, what is done makes way for what still comes.
Element comingUp(QList<CheckItem> items) {
    constexpr qsizetype most = 4;
    qsizetype tooMany = items.size() - most;
    items.removeIf([&](const CheckItem& item) { return item.done && tooMany-- > 0; });
    Elements lines{nameLine(tr("Coming up today"))};
    for (const CheckItem& item : items.first(std::min(most, items.size())))
        lines.push_back(text(fmtTime(item.at) + " · " + item.title)
                            .font(12.5)
                            .lineHeight(1.35)
                            .lines(2)
                            .struck(item.done)
                            .color(item.done ? theme::secondary : theme::white));
    return stack({drawing(Dashes()), column(std::move(lines)).gap(7).padding(14)});
}

// What is promised for today, whether it is ready or not.
QList<CheckItem> promisesOf(const TodayModel& today) {
    QList<CheckItem> promises;
    for (const CheckItem& item : today.checklist)
        if (const auto* job = std::get_if<Ref<Job>>(&item.source); job && (*job)->promisedAt == item.at)
            promises << item;
    return promises;
}

Element tilesIn(int columns, Elements tiles) {
    Elements rows;
    for (size_t first = 0; first < tiles.size(); first += size_t(columns)) {
        Elements line;
        for (size_t i = first; i < first + size_t(columns); ++i)
            line.push_back(column({i < tiles.size() ? column({std::move(tiles[i])}) : column({})}).grow());
        rows.push_back(row(std::move(line)).gap(gap).across(Across::stretch));
    }
    return column(std::move(rows)).gap(gap);
}

} // namespace

Element readyCard(const TodayModel& today) {
    const QList<ReadyTile> tiles = today.readyTiles;
    const QList<CheckItem> coming = promisesOf(today);
    return column({byWidth([=](int width) -> Element {
               const int columns = std::clamp((width - 2 * 18 + gap) / 222, 2, 6);
               const qsizetype shown = std::min<qsizetype>(2 * columns - !coming.isEmpty(), tiles.size());
               const int hidden = int(tiles.size() - shown);
               Element atEnd;
               if (hidden > 0)
                   atEnd = linkAtEnd(trn(hidden, "1 more in Jobs", "{n} more in Jobs"),
                                     [] { openJobs(JobFilter::attention); });
               else if (shown > 0)
                   atEnd = pill(QString::number(shown), theme::mint);
               Elements all = each(tiles.first(shown), readyTile);
               if (!coming.isEmpty()) all.push_back(comingUp(coming));
               const Element body = all.empty() ? Element(quietLine(tr("Nothing waiting to be collected.")))
                                                : tilesIn(columns, std::move(all));
               return card(tr("Ready to collect"), atEnd, {body});
           })})
        .name("ready-to-collect");
}
