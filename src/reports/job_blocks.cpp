#include "reports/job_blocks.h"

#include "l10n/l10n.h"
#include "models/format.h"

#include <cairo.h>

namespace paper {
namespace {

// A signature as large as it was written, where there is room, standing on its line.
BlockPtr writtenName(const QString& file) {
    constexpr double widest = 260, highest = 46;
    constexpr double pointsPerPixel =
        0.25; // half a point for each on the screen; the picture has twice as many
    const Picture ink = file.isEmpty() ? Picture() : Picture::ink(file);
    if (!ink) return space(highest);
    const double width = std::min({ink.pixelsWide() * pointsPerPixel, widest, highest * ink.aspect()});
    const double height = width / ink.aspect();
    return column({space(highest - height), row({picture(ink, width, height)})});
}

// Two strokes from corner to corner.
class Cross : public Block {
    double width() const override { return 4; }
    double height(double) const override { return 4; }
    void draw(cairo_t* canvas, const Rect& at) const override {
        const double left = at.x + (at.width - 4) / 2;
        setColor(canvas, ink);
        cairo_set_line_width(canvas, 1);
        for (const int up : {0, 4}) {
            cairo_move_to(canvas, left, at.y + up);
            cairo_line_to(canvas, left + 4, at.y + 4 - up);
        }
        cairo_stroke(canvas);
    }
};

Blocks withRows(BlockPtr title, Blocks rows) {
    Blocks blocks{std::move(title), space(4)};
    blocks.insert(blocks.end(), rows.begin(), rows.end());
    return blocks;
}

BlockPtr sums(const Job& job, const AppSettings& settings) {
    const Totals totals = job.totals(settings);
    const bool included = totals.includesTax;
    Blocks rows{sumRow(included ? tr("Net") : tr("Subtotal"), fmtMoney(totals.net)),
                sumRow(fmtTax(totals.rate), fmtMoney(totals.tax)), line(rule),
                sumRow(tr("Total"), fmtMoney(totals.gross), {.size = 11, .bold = true})};
    if (included)
        rows.push_back(sumRow(tr("Prices include {tax}.", {{"tax", settings.taxLabel()}}), {},
                              {.color = muted, .size = 7}));
    return column(rows);
}

} // namespace

BlockPtr heading(const QString& text) {
    const TextStyle look{.color = accent, .size = 8, .bold = true, .spacing = 1.2};
    return keptWithNext({space(14), paper::text(text.toUpper(), look), space(6)});
}

BlockPtr tableCell(const QString& text, Align align, bool bold) {
    return box(paper::text(text, {.size = 8.5, .bold = bold}, {.align = align}), {.padding = Sides::all(4)});
}

BlockPtr titledBox(const QString& title, Blocks blocks) {
    const BlockPtr caption = text(title.toUpper(), {.color = muted, .size = 7, .bold = true});
    return box(column(withRows(caption, std::move(blocks))),
               {.padding = Sides::all(10), .fill = panel, .radius = 6});
}

BlockPtr labelled(const QString& label, const QString& value) {
    if (value.trimmed().isEmpty()) return nullptr;
    return column({row({fixed(74, column({space(1), text(label, {.color = muted, .size = 8})})),
                        flexible(text(value))}),
                   space(2)});
}

BlockPtr sumRow(const QString& label, const QString& amount, const TextStyle& style) {
    return box(row({flexible(text(label, style)), text(amount, style)}), {.padding = Sides::even(0, 1.5)});
}

BlockPtr tick(const QString& text) {
    const BlockPtr square = box(make<Cross>(), {.border = ink, .borderWidth = 0.7, .width = 8, .height = 8});
    return column(
        {row({column({space(1.8), square}), gap(6), flexible(paper::text(text, {.size = 8.5}))}), space(3)});
}

BlockPtr lineTable(const QList<LineItem>& lines) {
    constexpr Align right = Align::right;
    std::vector<Blocks> rows{{tableCell(tr("Description"), Align::left, true),
                              tableCell(tr("Qty"), right, true), tableCell(tr("Unit price"), right, true),
                              tableCell(tr("Amount"), right, true)}};
    for (const LineItem& line : lines) {
        QString description = line.description;
        if (!line.serial.isEmpty()) description += "\n" + tr("S/N {serial}", {{"serial", line.serial}});
        rows.push_back({tableCell(description), tableCell(fmtNum(line.qty), right),
                        tableCell(fmtMoney(line.unitPrice), right),
                        tableCell(fmtMoney(line.qty * line.unitPrice), right)});
    }
    return table({.shares = {6, 1, 2, 2}, .headerFill = panel}, std::move(rows));
}

BlockPtr linesWithSums(const Job& job, const AppSettings& settings) {
    const BlockPtr right = row({flexible(space(0)), fixed(230, sums(job, settings))});
    return column({lineTable(job.lineItems), space(6), right});
}

BlockPtr customerBox(const std::optional<Customer>& customer, const AppSettings& settings,
                     const QString& title) {
    const QString name = customer ? customer->name : tr("Unknown customer");
    Blocks rows;
    if (customer)
        rows = {labelled(tr("Contact"), customer->contactPerson),
                labelled(settings.registrationTitle(), customer->registrationNo),
                labelled(tr("Address"), customer->address), labelled(tr("Phone"), customer->phone),
                labelled(tr("Email"), customer->email)};
    return titledBox(title, withRows(text(name, {.size = 11, .bold = true}), rows));
}

BlockPtr deviceBox(const std::optional<Device>& device) {
    const QString title = device ? device->title() : tr("Unknown device");
    Blocks rows;
    if (device) {
        rows = {labelled(tr("Type"), labelOf(device->type)), labelled(tr("Serial/IMEI"), device->serial),
                labelled(tr("Asset tag"), device->assetTag), labelled(tr("OS"), device->system())};
    }
    return titledBox(tr("Device"), withRows(text(title, {.size = 11, .bold = true}), rows));
}

BlockPtr signature(const Signature& signature, const Issuer& issuer) {
    const bool isSigned = signature.file && !signature.file->isEmpty();
    const BlockPtr name = writtenName(isSigned ? issuer.mediaFile(*signature.file) : QString());
    const QString when = signature.at ? " · " + fmtDateTime(*signature.at) : QString();
    return column({name, line(rule), space(3), text(signature.caption + when, {.color = muted, .size = 8})});
}

} // namespace paper
