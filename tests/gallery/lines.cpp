/*
 * Shows an invoice whose lines are edited in a dialog, on a copy. Invoice::edit opens LinesDialog
 * with the present lines and waits. Save leaves with the new list and Cancel with nothing, and
 * only a list replaces the lines of the invoice and redraws them.
 */
#include "gallery/sections.h"
#include "models/format.h"
#include "models/line_item.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/labels.h"
#include "ui/kit/layer.h"
#include "ui/kit/panel.h"
#include "ui/shared/form_lines.h"

namespace {

using Done = LeaveWith<QList<LineItem>>;

class LinesDialog : public View {
public:
    // The form gets a way to refresh this view, because the total in the dialog is worked out from
    // its values in build.
    LinesDialog(Done leave, QList<LineItem> stored)
        : leave(std::move(leave))
        , lines(stored, [this] { refresh(); }) {}

private:
    Element build() override {
        const auto add = [this] { lines.add({.qty = 1}).focus(&LineItem::description); };
        // When check() fails, leave is not called, so the dialog stays open with what was typed.
        const auto save = [this] {
            if (lines.check()) leave(lines.values());
        };
        return dialogPanel(
            {.title = "Lines of the invoice",
             .body = column({lines.rows(line),
                             row({textButton("Add a line", add, "add"), fill(),
                                  text(fmtMoney(sumOf(lines.values()))).weight(theme::bold).name("total")})})
                         .gap(14),
             .actions = {textButton("Cancel", [this] { leave(); }), filledButton("Save", save)},
             .width = 640});
    }
    // Handed to lines.rows, which supplies the form of one line and the action that removes it.
    static Element line(Form<LineItem>& line, Action remove) {
        return row({line.needed("Description", &LineItem::description).grow(),
                    line.amount("Quantity", &LineItem::qty).width(90),
                    line.amount("Price", &LineItem::unitPrice).width(120),
                    iconButton("close", "Remove", remove, theme::secondary)})
            .across(Across::start);
    }
    const Done leave;
    FormLines<LineItem> lines;
};

class Invoice : public View {
    Element build() override {
        Elements rows{sectionTitle("Invoice", textButton("Edit", [this] { return edit(); }))};
        // With the lines set below the amounts are 1299, 2 × 349.5 = 699 and 0.75 × 800 = 600,
        // which add up to 2598.
        for (const LineItem& line : lines)
            rows.push_back(row({text(fmtNum(line.qty) + " × " + line.description).cut().grow(),
                                text(fmtMoney(line.qty * line.unitPrice))}));
        rows.push_back(hairline());
        rows.push_back(row({text("Total").grow(), text(fmtMoney(sumOf(lines))).weight(theme::bold)}));
        return panel(column(std::move(rows)).gap(10));
    }
    Task<> edit() {
        // stored is a copy, so the dialog does not depend on the member that edit overwrites
        // afterwards.
        const auto dialog = [stored = lines](Done leave) { return view<LinesDialog>(leave, stored); };
        const auto edited = co_await shown(ask<QList<LineItem>>(dialog));
        if (!edited) co_return;
        lines = *edited;
        refresh();
    }
    QList<LineItem> lines{{.description = "Screen for iPhone 13", .qty = 1, .unitPrice = 1299},
                          {.description = "Battery", .qty = 2, .unitPrice = 349.5},
                          {.description = "Work", .qty = 0.75, .unitPrice = 800}};
};

} // namespace

Element linesSection() { return view<Invoice>(); }
