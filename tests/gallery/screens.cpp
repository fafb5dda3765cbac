#include "gallery/sections.h"
#include "ui/kit/controls.h"
#include "ui/kit/field.h"
#include "ui/kit/messages.h"
#include "ui/kit/panel.h"
#include "ui/kit/scroll.h"
#include "ui/kit/switches.h"
#include "ui/shared/looks.h"

struct Sample {
    DeviceType type;
    JobStatus status;
    const char *title, *about, *when;
    std::optional<int> score;
};
static const Sample samples[]{
    {DeviceType::phone, JobStatus::repairing, "J-2026-0148  ·  iPhone 13",
     "Mette Holm · Cracked screen, battery", "4 min ago", 86},
    {DeviceType::laptop, JobStatus::awaitingApproval, "J-2026-0147  ·  MacBook Air M1",
     "Jonas Berg · Liquid under the keyboard", "26 min ago", 48},
    {DeviceType::console,
     JobStatus::diagnosing,
     "J-2026-0146  ·  PlayStation 5",
     "Café Solsikken · Does not turn on",
     "1 h ago",
     {}},
    {DeviceType::phone, JobStatus::ready, "J-2026-0144  ·  Galaxy S22",
     "Ida Krogh · 649,00 kr. due · Does not charge", "2 h ago", 92},
};

static Element tile(const Sample& s, bool selected) {
    return panel(row({iconBadge(deviceIcon(s.type), stageColor(s.status)),
                      column({text(s.title).weight(theme::semibold).cut(), caption(s.about).cut()}).grow(),
                      text(s.when).font(12).color(theme::secondary), stagePill(s.status),
                      scoreRing(s.score, 34)})
                     .gap(14))
        .padding(18, 14)
        .selected(selected)
        .onTap([] {});
}

Element jobsSection() {
    Elements tiles;
    for (const Sample& s : samples) tiles.push_back(tile(s, &s == samples));
    return column(std::move(tiles)).gap(10);
}

Element listSection() {
    return list(2000, [](int i) { return tile(samples[i % 4], false); }).gap(10);
}

Element checkInSection() { return text("…"); }
