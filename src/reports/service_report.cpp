/*
 * Makes the service report of a job as an A4 document, from the customer and device down to the
 * signatures. Each function turns one part of the job into blocks, and several return an empty
 * list when there is nothing to tell, so their heading disappears too. `buildServiceReport` adds
 * them in reading order and hands them to `PdfKit`. The checks are used twice: `HealthScore` rates
 * them for the summary, and a table lists them by category.
 */
#include "reports/service_report.h"

#include "l10n/l10n.h"
#include "models/format.h"
#include "models/health_score.h"
#include "reports/money_blocks.h"
#include "reports/pdf_kit.h"

#include <algorithm>

using namespace paper;

namespace {

// The limits belong to the better colour: 85 is green, 84 and 70 are accent, 69 and 50 orange, 49
// red. Without a score the colour is muted, so that it doesn't look like a bad result.
Color colorOf(std::optional<int> score) {
    if (!score) return muted;
    return *score >= 85 ? green : *score >= 70 ? accent : *score >= 50 ? orange : red;
}

Color colorOf(CheckStatus status) {
    // There is no default on purpose of the reader: a new status can then be reported by the
    // compiler, and until it is handled it comes out muted.
    switch (status) {
    case CheckStatus::pass: return green;
    case CheckStatus::warn: return orange;
    case CheckStatus::fail: return red;
    case CheckStatus::notTested:
    case CheckStatus::info: break;
    }
    return muted;
}

QString gradeOf(const HealthReport& health) {
    QString grade = trLabel(health.grade());
    if (health.score) grade += QStringLiteral(" (%1/100)").arg(*health.score);
    // Warnings count as tested. With 8 passed, 1 warned, 1 failed and 2 untested, a provisional
    // report adds "10 of 12 checks tested".
    const int tested = health.passed + health.warned + health.failed;
    if (health.provisional())
        grade += " · " + tr("{tested} of {total} checks tested",
                            {{"tested", tested}, {"total", tested + health.untested}});
    return grade;
}

QString countsOf(const HealthReport& health) {
    QStringList counts{tr("{count} passed", {{"count", health.passed}}),
                       tr("{count} need attention", {{"count", health.warned}}),
                       tr("{count} failed", {{"count", health.failed}})};
    // The first three counts are shown even when they are 0; this one appears only if something
    // was left out.
    if (health.untested > 0) counts << tr("{count} not tested", {{"count", health.untested}});
    return counts.join("  ·  ");
}

BlockPtr healthOf(const Job& job) {
    // The score is worked out anew from the checks at each call, and one colour serves ring,
    // figure and grade, so they can't disagree.
    const HealthReport health = HealthScore::evaluate(job.checks);
    const Color color = colorOf(health.score);
    const QString score = health.score ? QString::number(*health.score) : "-";
    // The springs above and below share the free height and so keep the figure in the middle of
    // the ring.
    const BlockPtr figure =
        column({spring(), text(score, {.color = color, .size = 20, .bold = true}, {.align = Align::center}),
                spring()});

    Blocks lines{text(gradeOf(health), {.color = color, .size = 13, .bold = true}), space(3),
                 text(countsOf(health))};
    // The 40 is only text here. Nothing in this function limits the score, so the number has to
    // agree with the cap that `HealthScore` applies.
    if (health.criticalFail)
        lines.push_back(text(tr("A critical check failed, so the score is capped at {cap}.", {{"cap", 40}}),
                             {.color = red, .size = 8}));
    if (job.scannedAt)
        lines.push_back(
            text(tr("Includes automated scan from {date}.", {{"date", fmtDateTime(*job.scannedAt)}}),
                 {.color = muted, .size = 8}));
    return box(row({ring(figure, color, 64, 4), gap(14), flexible(column(lines))}, Stand::center),
               {.padding = Sides::all(12), .radius = 6, .border = rule, .borderWidth = 0.8});
}

// Sorts a copy, so the job keeps its own order. `checksPerformed` relies on this: it looks for
// runs of equal categories, and unsorted checks would give the same category several times. The
// sort goes by the stored texts rather than the translated ones, so the order is the same in every
// language.
QList<CheckResult> byCategory(QList<CheckResult> checks) {
    std::ranges::stable_sort(checks, {},
                             [](const auto& check) { return std::pair(check.category, check.label); });
    return checks;
}

// A category stays together, and each page begins with the table's head.
Blocks checksPerformed(const Job& job) {
    if (job.checks.isEmpty()) return {};
    // The head and each category are separate tables. They must share these columns, or their
    // cells wouldn't line up.
    const TableStyle columns{.shares = {1.8, 3.7, 1.5, 4.1}};
    const auto cell = [](const QString& label, Color color = ink, bool bold = false) {
        return tableCell(trLabel(label), {.color = color, .size = 8.5, .bold = bold});
    };

    const QList<CheckResult> checks = byCategory(job.checks);
    Blocks categories;
    // Each round takes one run of equal categories. For A, A, B the first round ends with `first`
    // at B, the second at the end, which stops the loop. The inner loop does the moving, so this
    // one has no step of its own.
    for (auto first = checks.begin(); first != checks.end();) {
        const auto next = std::find_if(first, checks.end(),
                                       [&](const auto& check) { return check.category != first->category; });
        std::vector<Blocks> rows;
        // The result is bold unless the check wasn't tested, so that real results stand out.
        for (; first != next; ++first)
            rows.push_back({cell(first->category, muted), cell(first->label),
                            cell(englishLabel(first->status), colorOf(first->status),
                                 first->status != CheckStatus::notTested),
                            cell(first->detail)});
        // The line separates categories, so the last one has none below it.
        const BlockPtr below = next == checks.end() ? nullptr : line(rule);
        categories.push_back(unbroken(column({table(columns, std::move(rows)), below})));
    }

    const BlockPtr head = table(
        columns, {{tableCell(tr("Category"), cellTitle), tableCell(tr("Check\4what was checked"), cellTitle),
                   tableCell(tr("Result"), cellTitle), tableCell(tr("Details"), cellTitle)}});
    // The head is passed apart from the categories, as it has to be repeated when they run over
    // several pages.
    return {heading(tr("Checks performed")), underHead(box(head, {.fill = panel}), column(categories))};
}

Blocks notesOnTheBoard(const Job& job) {
    const QStringList notes = boardNoteTexts(job);
    // The texts come from `boardNoteTexts`, so notes without text don't bring up the heading
    // either.
    if (notes.isEmpty()) return {};
    Blocks blocks{heading(tr("Notes on the board"))};
    for (const QString& note : notes) add(blocks, {text("- " + note), space(2)});
    return blocks;
}

Blocks repair(const Job& job) {
    const bool named = !job.repairTitle.trimmed().isEmpty();
    // A title or a single step is enough for this section.
    if (!named && job.steps.isEmpty()) return {};
    Blocks blocks{heading(tr("Repair"))};
    // The title is kept with the first step, so that it doesn't end a page alone.
    if (named) blocks.push_back(keptWithNext({text(job.repairTitle, {.size = 10, .bold = true}), space(4)}));
    for (const RepairStep& step : job.steps) {
        // Open steps are listed as well, in a muted colour, so the customer sees what wasn't done.
        const TextStyle mark{.color = step.done ? green : muted, .size = 7.5, .bold = true};
        add(blocks,
            {row({fixed(44, text(step.done ? tr("DONE") : tr("OPEN"), mark)), flexible(text(step.label))},
                 Stand::baseline),
             space(2)});
    }
    return blocks;
}

Blocks partsAndLabour(const Job& job, const AppSettings& settings) {
    if (job.lineItems.isEmpty()) return {};
    // The sums become the foot of the table of lines, rather than a block of their own after it.
    const BlockPtr foot = sums(job.totals(settings), job.lineItems, settings, 220);
    return {heading(tr("Parts and labour")), lineTable(job.lineItems, {space(6), foot}, LineDetail::type)};
}

Blocks notesForTheCustomer(const Job& job) {
    Blocks blocks;
    for (const NoteEntry& note : job.notes) {
        // Internal and system notes must not reach the customer. This is the place in the report
        // that keeps them out.
        if (note.internal || note.system) continue;
        // The heading waits for the first note that passes. A job with only internal notes
        // therefore gets no empty section.
        if (blocks.empty()) blocks.push_back(heading(tr("Notes")));
        add(blocks, {row({text(fmtDate(note.at)), gap(10), flexible(text(note.text))}), space(4)});
    }
    return blocks;
}

// Nobody signs a page without the terms.
Blocks termsAndSignatures(const Job& job, const Issuer& issuer) {
    // The heading and the terms are there even without a warranty; only the sentence about its
    // length depends on the days.
    Blocks terms{heading(tr("Warranty and terms"))};
    if (job.warrantyDays > 0)
        add(terms, {text(trn(job.warrantyDays, "Warranty: {n} day from collection.",
                             "Warranty: {n} days from collection."),
                         {.bold = true}),
                    space(2)});
    terms.push_back(text(issuer.settings.reportTermsText(), {.color = muted, .size = 8}));
    const QString technician = job.technician.trimmed().isEmpty()
                                   ? tr("Technician")
                                   : tr("Technician: {name}", {{"name", job.technician}});
    // Keeping the terms with the next block ties them to the row of signatures, so both have to
    // stay in this order and side by side in the list.
    return {keptWithNext(terms), row({flexible(signature({tr("Customer signature")}, issuer)), gap(30),
                                      flexible(signature({technician}, issuer))})};
}

} // namespace

// Gives the trimmed texts in the order of the board's notes and skips blank ones, so callers can
// take an empty list to mean that there is nothing to show.
QStringList boardNoteTexts(const Job& job) {
    QStringList texts;
    for (const BoardNote& note : job.boardNotes)
        if (const QString text = note.text.trimmed(); !text.isEmpty()) texts << text;
    return texts;
}

QByteArray buildServiceReport(const JobRecords& records, const Issuer& issuer) {
    const Job& job = records.job;
    const AppSettings& settings = issuer.settings;
    // Customer and device share a row of equal height, each with half of the flexible width.
    Blocks body{
        row({flexible(customerBox(records.customer, settings, tr("Customer"), ContactOrder::phoneFirst)),
             gap(10), flexible(deviceBox(records.device))},
            Stand::equal),
        facts({labelled(tr("Received"), fmtDate(job.createdAt)), labelled(tr("Technician"), job.technician),
               labelled(tr("Status"), labelOf(job.status))})};
    add(body, section(tr("Reported problem"), job.problem));
    // The summary of health is added even for a job without checks, unlike the table of checks
    // after it.
    add(body, {heading(tr("Device health")), healthOf(job)});
    add(body, checksPerformed(job));
    add(body, section(tr("Findings"), job.findings));
    add(body, notesOnTheBoard(job));
    add(body, repair(job));
    add(body, partsAndLabour(job, settings));
    add(body, notesForTheCustomer(job));
    add(body, termsAndSignatures(job, issuer));
    // `body` is moved into the document and must not be used afterwards.
    return PdfKit(issuer).a4Document(tr("Service report {number}", {{"number", job.number}}), job.number,
                                     tr("Service report"), std::move(body));
}
