#include "ui/job/lines_card.h"
#include "data/job_money.h"
#include "models/fields.h"
#include "models/format.h"
#include "ui/job/callout_dialog.h"
#include "ui/job/cross.h"
#include "ui/job/job_view.h"
#include "ui/kit/controls.h"
#include "ui/kit/labels.h"
#include "ui/kit/menu.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/panel.h"
#include "ui/kit/scroll.h"
#include "ui/shop/allowed.h"
#include "ui/shop/open.h"

#include <cmath>

namespace {

// What the job's prices and its repair are subject to: its own values, else the shop's.
struct Terms {
    double taxRate = 0;
    bool pricesIncludeTax = true;
    int warrantyDays = 0;

    static Terms of(const Job& job) {
        const Totals now = job.totals(store->settings);
        return {now.rate, now.includesTax, job.warrantyDays};
    }
    void saveTo(Job& job) const {
        const Terms before = of(job);
        job.warrantyDays = warrantyDays;
        if (job.linesFrozen()) return;
        if (taxRate != before.taxRate) job.taxRate = taxRate;
        if (pricesIncludeTax == before.pricesIncludeTax) return;
        job.pricesIncludeTax = pricesIncludeTax;
        job.taxRate = taxRate; // from now on it no longer follows the settings
    }
};

class LinesCard : public View {
public:
    explicit LinesCard(QString id)
        : id(std::move(id)) {
        follow(*store, [this] {
            if (const Ref<Job> now = job()) terms.follow(Terms::of(*now));
            refresh();
        });
    }

private:
    Ref<Job> job() const { return store->job(id); }

    Element build() override {
        const Ref<Job> job = this->job();
        if (!job) return {};
        return panel(column({heading(*job), notice(*job), lines(*job), declinedLines(*job), hairline(),
                             totals(*job), margin(*job), hairline(), settings(*job)})
                         .gap(12))
            .padding(22, 18)
            .name("lines-card");
    }

    Element heading(const Job& job) {
        const auto add = chip(
            tr("Add"), [this] { chooseWhatToAdd(); }, "add");
        const Element end = job.linesFrozen() ? Element(icon("lock", 18, theme::secondary))
                                              : Element(Press(add).tip(tr("Add a line")));
        return row({title(tr("Parts and labour")).grow(), end}).height(34);
    }

    static Element notice(const Job& job) {
        const auto note = [](const QString& words) { return caption(words); };
        if (job.invoiceNumber)
            return note(
                tr("Invoice {number} is issued. Lines and tax are locked; a credit note changes them.",
                   {{"number", *job.invoiceNumber}}));
        if (job.linesFrozen())
            return note(tr("The job is cancelled and its parts are back in stock. Reopen it to change parts "
                           "and labour."));
        if (job.creditedInvoices.isEmpty()) return {};
        const CreditedInvoice& last = job.creditedInvoices.last();
        const auto by = std::ranges::find(job.creditNotes, last.creditNoteId, &CreditNote::id);
        return note(tr("Invoice {n} credited by {cn}. Fix the job and invoice it again.",
                       {{"n", last.number}, {"cn", by == job.creditNotes.end() ? QString() : by->number}}))
            .color(theme::warning);
    }

    // --- Lines ---

    Element lines(const Job& job) {
        if (job.lineItems.isEmpty()) return caption(tr("No parts or labour yet."));
        return list(int(job.lineItems.size()),
                    [this](int place) {
                        const Ref<Job> job = this->job();
                        return job && place < job->lineItems.size() ? line(*job, place) : Element();
                    })
            .gap(0)
            .usualHeight(54);
    }

    Element line(const Job& job, int place) {
        const LineItem& line = job.lineItems[place];
        const auto words =
            row({icon(line.isPart ? "inventory_2" : "handyman", 20, theme::at(0.6, theme::white)),
                 column({text(line.description).weight(theme::medium).cut(), details(job, line)}).grow(),
                 text(fmtMoney(line.qty * line.unitPrice)).weight(theme::semibold)});
        if (job.linesFrozen()) return padded({0, 7, 0, 7}, words);
        const auto change = [this, line] { return changeLine(line); };
        const auto remove = [this, line, place] { removeLine(line, place); };
        return row({press(words)
                        .looks({.radius = 12}, {.fill = 0x08FFFFFF, .radius = 12})
                        .padding(0, 7)
                        .reach(8)
                        .onTap(change)
                        .grow(),
                    cross(tr("Remove"), remove)});
    }

    static QString amountOf(const LineItem& line) {
        return fmtNum(line.qty) + QStringLiteral(" × ") + fmtMoney(line.unitPrice);
    }
    static Element details(const Job& job, const LineItem& line) {
        QStringList parts{amountOf(line)};
        if (!line.serial.isEmpty()) parts << tr("S/N {serial}", {{"serial", line.serial}});
        if (const Ref<PriceItem> item = store->item(line.itemId); item && item->stocked())
            parts << tr("{count} left in stock", {{"count", item->stock}});
        const auto small = [](const QString& words) { return caption(words).font(12.5); };
        if (!store->can(Permission::reports) || !isBelowCost(job, line, store->settings))
            return small(parts.join(" · "));
        const QString cost = tr("below cost ({cost})", {{"cost", fmtMoney(line.unitCost)}});
        return wrap({small(parts.join(" · ") + " ·"), small(cost).color(theme::rose)}).gap(4, 0);
    }

    static Element declinedLines(const Job& job) {
        if (job.declinedLines.isEmpty()) return {};
        Elements all{::heading(tr("Declined quote")).font(13, theme::semibold).color(theme::secondary)};
        for (const LineItem& line : job.declinedLines) {
            const QRgb faint = theme::hint;
            const auto amount = text(fmtMoney(line.qty * line.unitPrice)).font(13).color(faint);
            const auto stroke = column({box({}).look({.fill = faint}).height(1)}).along(Along::center);
            all.push_back(row({icon("block", 16, faint).width(20),
                               text(line.description).font(13).color(faint).cut().grow(),
                               text(amountOf(line)).font(12.5).color(faint), stack({amount, stroke})})
                              .padding(0, 3));
        }
        return column(std::move(all)).gap(2).padding(besideCrosses(job));
    }

    // --- What they come to ---

    // So that all amounts share a right edge.
    static QMargins besideCrosses(const Job& job) {
        return {0, 0, job.linesFrozen() ? 0 : crossWidth + 12, 0};
    }

    static Element amount(const QString& label, double value, bool bold = false) {
        const auto words = [&](const QString& shown) {
            return text(shown)
                .font(bold ? 16 : 13.5, bold ? theme::bold : theme::regular)
                .color(bold ? theme::white : theme::secondary);
        };
        return row({words(label).grow(), words(fmtMoney(value))}).minHeight(bold ? 28 : 22);
    }
    static Element totals(const Job& job) {
        const Totals now = job.totals(store->settings);
        const Params tax{{"tax", now.includesTax ? fmtTax(now.rate) : store->settings.taxLabel()}};
        Elements all;
        if (now.includesTax)
            all = {amount(tr("Total"), now.gross, true), amount(tr("Includes {tax}", tax), now.tax),
                   amount(tr("Net"), now.net)};
        else
            all = {amount(tr("Subtotal (excl. {tax})", tax), now.net), amount(fmtTax(now.rate), now.tax),
                   amount(tr("Total"), now.gross, true)};
        return column(std::move(all)).padding(besideCrosses(job));
    }

    static Element margin(const Job& job) {
        const auto margin = marginOf(job, store->settings);
        if (!margin || !store->can(Permission::reports)) return {};
        const Params what{
            {"cost", fmtMoney(margin->cost)},
            {"margin", fmtMoney(margin->amount)},
            {"percent", QString::number(std::round(margin->percent.value_or(0)) + 0.0, 'f', 0)}};
        const QRgb color = margin->isLow ? theme::warning : theme::secondary;
        return row({icon("lock", 15, color),
                    caption(margin->percent ? tr("Internal: cost {cost} · margin {margin} ({percent}%)", what)
                                            : tr("Internal: cost {cost} · margin {margin}", what))
                        .color(color)
                        .grow()})
            .gap(8);
    }

    // --- Tax and warranty ---

    Element settings(const Job& job) {
        const Terms now = Terms::of(job);
        const Params tax{{"tax", store->settings.taxLabel()}};
        const QString mode =
            now.pricesIncludeTax ? tr("prices incl. {tax}", tax) : tr("prices excl. {tax}", tax);
        const QString summary =
            tr("{tax} {rate}% · {mode} · warranty {days} days", {{"tax", store->settings.taxLabel()},
                                                                 {"rate", fmtNum(now.taxRate)},
                                                                 {"mode", mode},
                                                                 {"days", now.warrantyDays}});
        return expandable(tr("Job settings"), summary, [this] { return termFields(); });
    }
    Element termFields() {
        const Ref<Job> job = this->job();
        const bool isOpen = job && !job->linesFrozen();
        const QString tax = store->settings.taxLabel();
        const auto days = [](const QString& typed) { return wholeDays(typed, 0, 36500); };
        const auto nothingIsZero = [](const QString& typed) { return typed.isEmpty() ? "0" : typed; };
        return column(
                   {pairOf(
                        terms.input(tax + " %", &Terms::taxRate, nothingIsZero).enabled(isOpen),
                        terms.turn(tr("Prices include {tax}", {{"tax", tax}}), {}, &Terms::pricesIncludeTax)
                            .enabled(isOpen),
                        {.from = 360, .below = 14}),
                    terms.input(tr("Warranty (days)"), &Terms::warrantyDays, days)})
            .gap(14)
            .padding({0, 6, 0, 0});
    }
    void saveTerms() {
        refresh();
        if (!terms.isEdited()) return;
        changeJob(id, [this](Job& own) {
            Terms now = Terms::of(own);
            terms.saveReadableTo(now);
            now.saveTo(own);
        });
    }

    // --- Changing the lines ---

    void chooseWhatToAdd() {
        MenuItems items;
        items.emplace_back(
            tr("From price list"), [this] { start(addFromPriceList()); }, "sell");
        items.emplace_back(
            tr("Custom line"), [this] { start(addOwnLine()); }, "edit");
        items.emplace_back(
            tr("Call-out and travel"), [id = id] { showCalloutDialog(id); }, "directions_car");
        showMenu(std::move(items));
    }

    // Whether the job still takes changes: it may have been invoiced or deleted during a wait.
    bool takesLines() const {
        const Ref<Job> now = job();
        if (now && !now->linesFrozen()) return true;
        snack(tr("The lines of this job can't be changed any more."));
        return false;
    }

    Task<> addFromPriceList() {
        if (!takesLines()) co_return;
        const Ref<Device> device = store->device(job()->deviceId);
        const auto chosen = co_await shown(pickPriceItem(device ? device->type : DeviceType::other));
        if (!chosen || !takesLines()) co_return;
        edit([&](AppStore& shop) {
            if (const Ref<PriceItem> item = shop.item(*chosen)) shop.addItemToJob(shop.job(id), item);
        });
        const Ref<PriceItem> item = store->item(*chosen);
        if (item && item->stocked() && item->stock < 0)
            snack(tr("{item} is now below zero in stock. Check the price list.", {{"item", item->name}}));
    }

    Task<> addOwnLine() {
        if (!takesLines()) co_return;
        const auto line = co_await shown(editLine({.withTax = Terms::of(*job()).pricesIncludeTax}));
        if (line && takesLines()) edit([&](AppStore& shop) { shop.addLine(shop.job(id), *line); });
    }

    Task<> changeLine(LineItem before) {
        if (!takesLines()) co_return;
        auto edited =
            co_await shown(editLine({.line = before, .withTax = Terms::of(*job()).pricesIncludeTax}));
        if (!edited || !takesLines()) co_return;
        const bool isCheaper = edited->unitPrice != before.unitPrice && store->isDiscount(job(), *edited);
        if (isCheaper && !allowed(Permission::discounts)) edited->unitPrice = before.unitPrice;
        const auto isSame = [&](const LineItem& line) { return sameRecord(line, before); };
        if (std::ranges::none_of(job()->lineItems, isSame))
            co_return snack(tr("This line was changed on another computer meanwhile. Open it again."));
        edit([&](AppStore& shop) { shop.changeLine(shop.job(id), before, *edited); });
    }

    void removeLine(const LineItem& line, int place) {
        const bool removed = edit([&](AppStore& shop) {
            const Ref<Job> job = shop.job(id);
            if (!job) return false;
            const qsizetype before = job->lineItems.size();
            shop.removeLine(job, line);
            return shop.job(id)->lineItems.size() < before;
        });
        if (!removed) return; // it went elsewhere: nothing to bring back
        const auto putBack = [id = id, line, place] {
            edit([&](AppStore& shop) {
                if (const Ref<Job> job = shop.job(id)) shop.restoreLine(job, line, place);
            });
        };
        snack(tr("Removed {line}", {{"line", line.description}}), tr("Undo"), putBack);
    }

    const QString id;
    Form<Terms> terms{job() ? Terms::of(*job()) : Terms(), [this] { saveTerms(); }};
};

} // namespace

Element linesCard(const QString& jobId) { return view<LinesCard>(jobId).key(jobId); }
