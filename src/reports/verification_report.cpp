/*
 * Lays out the check of a device as an A4 PDF: the phone with its verdict and a battery ring, a
 * row of key figures, the readings by section, and a note on where the values come from. Each part
 * is a function that turns report data into blocks; buildVerificationReport joins them in page
 * order and hands them to PdfKit. Row states and battery health get their colours from colorOf,
 * while the verdict and the counters choose theirs by problems() and attention().
 */
#include "reports/verification_report.h"

#include "models/format.h"
#include "reports/document_blocks.h"
#include "reports/pdf_kit.h"

using namespace paper;

namespace {

// The switch has no default, so that a compiler can warn when a new RowStatus isn't handled. info
// leaves the switch and gets the plain text colour.
Color colorOf(RowStatus status) {
    switch (status) {
    case RowStatus::normal: return green;
    case RowStatus::attention: return orange;
    case RowStatus::fail: return red;
    case RowStatus::unknown: return muted;
    case RowStatus::info: break;
    }
    return ink;
}

// An unknown health gives a dash, while a known 0 still prints as 0%.
QString percent(std::optional<int> health) { return health ? QString("%1%").arg(*health) : "-"; }

BlockPtr verdict(const DeviceReport& report) {
    // Problems outrank attention: 1 problem and 3 points of attention give red. Green needs both
    // counts to be zero.
    const Color color = report.problems() ? red : report.attention() ? orange : green;
    return box(text(report.verdict(), {.color = color, .bold = true}),
               {.padding = Sides::even(8, 4), .radius = 10, .border = color, .borderWidth = 1});
}

BlockPtr batteryBadge(std::optional<int> health) {
    const TextStyle caption{.color = muted, .size = 6, .spacing = 1};
    const BlockPtr figure =
        text(percent(health), {.color = colorOf(batteryHealthStatus(health)), .size = 16, .bold = true});
    return ring(column({figure, text(tr("Battery").toUpper(), caption)}, Align::center),
                colorOf(batteryHealthStatus(health)), 74, 5);
}

BlockPtr phone(const DeviceReport& report) {
    // The serial goes in with its label only if there is one, since the label alone would tell
    // nothing.
    QStringList about{report.osVersion, report.storage,
                      report.serial.isEmpty() ? QString() : tr("S/N {serial}", {{"serial", report.serial}})};
    about.removeAll("");
    return row({flexible(column({text(report.model, {.size = 18, .bold = true}), space(2),
                                 text(about.join("  ·  "), {.color = muted}), space(6), verdict(report)},
                                Align::left)),
                gap(12), batteryBadge(report.batteryHealth)},
               Stand::center);
}

BlockPtr figure(const QString& value, const QString& caption, Color color) {
    return box(column({text(value, {.color = color, .size = 14, .bold = true}, {.fits = true}),
                       text(caption, {.color = muted, .size = 7})}),
               {.padding = Sides::even(10, 6), .fill = panel, .radius = 6});
}

BlockPtr figures(const DeviceReport& report) {
    // Zero is green for either counter; any other number takes the colour passed in.
    const auto count = [](int number, Color some) { return number ? some : green; };
    Cells cells;
    // A dash marks a figure that is missing, such as cycles without a value. A phone that reports
    // 0 cycles shows 0.
    for (const BlockPtr& tile :
         {figure(percent(report.batteryHealth), tr("Battery health"),
                 colorOf(batteryHealthStatus(report.batteryHealth))),
          figure(report.cycles ? QString::number(*report.cycles) : "-", tr("Charge cycles"), ink),
          figure(report.storage.isEmpty() ? "-" : report.storage, tr("Storage"), ink),
          figure(QString::number(report.problems()), tr("Problems"), count(report.problems(), red)),
          figure(QString::number(report.attention()), tr("Attention"), count(report.attention(), orange))}) {
        // The gap goes before every tile but the first, so the row neither starts nor ends with
        // one.
        if (!cells.empty()) cells.push_back(gap(6));
        cells.push_back(flexible(tile));
    }
    return row(std::move(cells), Stand::equal);
}

// Phones that tell a lot still fit on one page, whose picture goes to the customer.
double rowPadding(const DeviceReport& report) { return report.rows().size() > 27 ? 1.3 : 2; }

Blocks sectionOf(const ReportSection& section, double padding) {
    const auto cell = [=](const QString& content, const TextStyle& style, Align align = Align::left) {
        return box(text(content, style, {.align = align}), {.padding = Sides::even(4, padding)});
    };
    const TextStyle title{.color = accent, .size = 7.5, .bold = true, .spacing = 1.1};
    // The heading is kept with what follows, so that it doesn't end a page alone. The same goes
    // for the rule above each row. A section without rows still gets its heading.
    Blocks blocks{keptWithNext({space(10), text(trLabel(section.title).toUpper(), title), space(4)})};
    for (const ReportRow& row : section.rows) {
        const TextStyle status{.color = colorOf(row.status), .size = 8.5, .bold = true};
        // Each row is a table of its own. The columns line up down the page because all rows use
        // the same shares: 3, 6 and 2 parts out of 11.
        add(blocks, {keptWithNext({line(rule)}),
                     table({.shares = {3, 6, 2}}, {{cell(trLabel(row.label), {.color = muted, .size = 8.5}),
                                                    cell(trLabel(row.value), cellText),
                                                    cell(labelOf(row.status), status, Align::right)}})});
    }
    return blocks;
}

BlockPtr footnote(const DeviceReport& report, const QString& readBy) {
    const Params params{{"date", fmtDateTime(report.at)}, {"name", readBy}};
    // Two whole sentences rather than one with an optional end, so that a translation can put the
    // name wherever its grammar wants it.
    const QString reading = readBy.isEmpty() ? tr("Read over USB on {date}.", params)
                                             : tr("Read over USB on {date} by {name}.", params);
    return text(
        reading + ' ' +
            tr("Values come from the device itself. Parts marked \"Not checked\" were not confirmed; Apple "
               "and Android devices list replaced parts in their own settings. This report describes the "
               "device at the time of testing."),
        {.color = muted, .size = 7});
}

} // namespace

QString fileNameOf(const DeviceReport& report) { return "Verification_" + report.fileStem() + ".pdf"; }

QByteArray buildVerificationReport(const DeviceReport& report, const QString& readBy, const Issuer& issuer) {
    Blocks body{phone(report), space(10), figures(report)};
    // rowPadding counts the rows of the whole report, so all sections are equally dense: 27 rows
    // in total give 2, 28 give 1.3.
    for (const ReportSection& section : report.sections) add(body, sectionOf(section, rowPadding(report)));
    add(body, {space(14), footnote(report, readBy)});
    // The time of the reading goes where slipDocument passes the number of a slip.
    return PdfKit(issuer).a4Document(tr("Verification report {device}", {{"device", report.model}}),
                                     fmtDateTime(report.at), tr("Verification report"), std::move(body),
                                     Sides::even(30, 26));
}
