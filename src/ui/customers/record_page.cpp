#include "ui/customers/record_page.h"
#include "l10n/l10n.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/scroll.h"
#include "ui/shop/page_keys.h"
#include "ui/shop/tiles.h"

static Element bar(const QString& title, const Action& leave, Elements actions) {
    Elements all{iconButton("arrow_back", tr("Back"), leave).name("page-close"),
                 heading(title).font(17, theme::bold, -0.3).lineHeight(1.25).cut().grow()};
    all.insert(all.end(), actions.begin(), actions.end());
    return box(column(
                   {row(std::move(all)).gap(6).padding({8, 0, 18, 0}).height(theme::scaled(55)), hairline()}))
        .look({.fill = theme::black});
}

static Element columns(RecordPageParts& parts) {
    if (parts.isWide)
        return row({column(std::move(parts.about)).gap(16).grow(4),
                    column(std::move(parts.history)).gap(16).grow(6)})
            .gap(16)
            .across(Across::start);
    Elements all = std::move(parts.about);
    all.insert(all.end(), parts.history.begin(), parts.history.end());
    return column(std::move(all)).gap(16);
}

Element recordPage(RecordPageParts parts) {
    constexpr int underButton = 96; // so that it never covers the last row
    const int side = parts.padding;
    const Element content = scroll(column({columns(parts)}).padding({side, side, side, side + underButton}));
    const auto checkIn = filledButton(tr("Check in a device"), parts.checkIn, "add")
                             .looks({.fill = theme::white, .radius = 28}, {.fill = 0xFFE9EAEC, .radius = 28})
                             .height(56)
                             .padding({20, 0, 24, 0})
                             .shadow();
    const Element floating = column({fill(), row({checkIn, fill()})}).padding({side, 0, side, side});
    return withPageKeys(column(
        {bar(parts.title, parts.leave,
             {iconButton("edit", tr("Edit"), parts.edit), iconButton("delete", tr("Delete"), parts.remove)}),
         stack({content, floating}).grow()}));
}

Element deletedRecord(const QString& message, const Action& leave) {
    return column({bar({}, leave, {}), filling(centered(text(message)))});
}

Element section(const QString& title, Element trailing, Element body) {
    return panel(column({row({::title(title).cut().grow(), std::move(trailing)})
                             .padding({8, 0, 8, 0})
                             .minHeight(51),
                         std::move(body)}),
                 0)
        .padding({14, 0, 14, 14});
}

Element sectionAction(const QString& label, const QString& icon, Action act) {
    return flush(textButton(label, std::move(act), icon));
}

Element greyLine(const QString& words) { return padded({8, 0, 8, 8}, caption(words)); }

Element jobsInSection(const Records<Job>& jobs, const QString& hintWithoutAny) {
    if (jobs.empty()) return emptyState("history", tr("No jobs yet"), hintWithoutAny);
    const auto row = [jobs](int i) {
        const Job& job = *jobs[size_t(i)];
        return inSection(jobTile(job, {.customer = false})).key(job.id);
    };
    return list(int(jobs.size()), row).gap(6).usualHeight(56);
}
