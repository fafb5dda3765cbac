#include "ui/purchases/purchase_dialog.h"
#include "data/assistant/receipts.h"
#include "data/edit.h"
#include "models/format.h"
#include "models/regions.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/keys.h"
#include "ui/kit/labels.h"
#include "ui/kit/menu.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/pick_time.h"
#include "ui/kit/suggesting.h"
#include "ui/purchases/edited_lines.h"
#include "ui/purchases/line_dialog.h"
#include "ui/purchases/receipt_file.h"
#include "ui/shared/choice_chips.h"
#include "ui/shop/allowed.h"
#include "ui/shop/open.h"
#include "ui/shop/record_dialog.h"
#include "util/money.h"

#include <QTimer>
#include <cmath>

namespace {

// With as many decimals as it has: small currencies are worth 0.00053.
QString shownRate(double rate) {
    if (rate == 1 || rate <= 0) return {};
    int decimals = 4;
    while (decimals < 10 && std::abs(parseNum(fmtNumber(rate, decimals)) - rate) > rate * 1e-9) ++decimals;
    return fmtNumber(rate, decimals);
}

class PurchaseDialog : public RecordDialog<Purchase> {
public:
    PurchaseDialog(LeaveWith<QString> leave, const Purchase& opened, bool readFirst)
        : RecordDialog(std::move(leave), opened)
        , lines(opened.lines)
        , storedRate(opened.rate)
        , rate(shownRate(opened.rate))
        , receipt(opened.photo)
        , suppliers(store->supplierNames().mid(0, 30)) {
        if (readFirst) QTimer::singleShot(0, &soon, [this] { start(attach(true)); });
    }

private:
    using Lines = EditedLines<LineItem>;

    Element build() override {
        if (const auto now = stored()) followStored(*now);
        const Purchase purchase = asTyped();
        const Elements answers =
            cancelAndSave([this] { this->leave(); }, [this] { start(save()); }, !reading && !saving);
        return dialogPanel(
            {.title = stored() ? tr("Purchase") : tr("New purchase"),
             .body = column({receiptRow(), when(!notice.isEmpty(), [this] { return warning(notice); }),
                             whoAndWhat(), moneyKind(), bought(purchase), sums(purchase), paidWith(),
                             form.input(tr("Notes"), &Purchase::notes).lines(2), duplicateOf(purchase),
                             when(!error.isEmpty(), [this] { return problem(error); })})
                         .gap(14),
             .actions = stored() ? withRemoval(
                                       tr("Delete"), [this] { start(remove()); }, answers)
                                 : answers,
             .width = 600});
    }
    // What the form doesn't hold; others may have changed it meanwhile.
    void followStored(const Purchase& now) {
        lines.follow(now.lines);
        if (isRateEdited() || now.rate == storedRate) return;
        storedRate = now.rate;
        rate.set(shownRate(storedRate));
    }
    static Element pair(Element first, Element second) {
        return pairOf(std::move(first), std::move(second), {.from = 500, .below = 14});
    }
    static Element warning(const QString& words, const QString& sign = "warning_amber") {
        return row({icon(sign, 18, theme::warning), problem(words).color(theme::warning).grow()}).gap(8);
    }

    // --- The receipt ---

    Element receiptRow() {
        Elements buttons{chip(
                             receipt.isThere() ? tr("Replace file") : tr("Attach receipt"),
                             [this] { start(attach(false)); }, "attach_file")
                             .enabled(!reading)};
        if (receipt.isThere() && aiEnabled(store->settings))
            buttons.push_back(
                chip(
                    reading ? tr("Reading…") : tr("Read with AI"), [this] { start(read()); }, "auto_awesome")
                    .enabled(!reading));
        if (receipt.name() && !receipt.isNew())
            buttons.push_back(chip(tr("Open"), [this] { return openReceipt(*receipt.name()); }));
        if (receipt.isThere())
            buttons.push_back(chip(tr("Remove"), [this] {
                                  receipt.remove();
                                  refresh();
                              }).enabled(!reading));
        return row({receipt.preview(), column({wrap(std::move(buttons))}).grow()}).gap(16);
    }

    Task<> attach(bool thenRead) {
        try {
            if (!co_await shown(receipt.choose())) co_return;
        } catch (const std::exception&) {
            co_return snack(tr("Could not add the receipt: {error}",
                               {{"error", friendlyError(std::current_exception())}}));
        }
        refresh();
        const bool nothingYet = lines.isEmpty() && amount.isBlank();
        if (thenRead || nothingYet) co_await read();
    }

    // What was typed stays when nothing could be read.
    Task<> read() {
        if (reading || !receipt.isThere() || !aiEnabled(store->settings)) co_return;
        if (receipt.kind() == "heic") {
            notice = tr("HEIC photos cannot be read. Choose a JPEG or PDF, or enter it by hand.");
            co_return refresh();
        }
        reading = true;
        notice.clear();
        refresh();
        try {
            take(co_await shown(readReceipt(store->settings, co_await shown(receipt.toRead()))));
        } catch (const std::exception&) {
            notice = friendlyError(std::current_exception());
        }
        reading = false;
        refresh();
    }

    void take(const ReceiptScan& scan) {
        if (!scan.supplier.isEmpty()) form.set(&Purchase::supplier, scan.supplier);
        if (!scan.reference.isEmpty()) form.set(&Purchase::reference, scan.reference);
        if (scan.date) form.set(&Purchase::date, *scan.date);
        if (!scan.currency.isEmpty())
            form.set(&Purchase::currency,
                     scan.currency == store->settings.currency ? QString() : scan.currency);
        if (const auto percent = scan.effectiveTaxRate()) form.set(&Purchase::taxRate, *percent);
        if (scan.amountsIncludeTax) form.set(&Purchase::amountsIncludeTax, *scan.amountsIncludeTax);
        if (scan.category) form.set(&Purchase::category, *scan.category);
        takeLines(scan);
        if (isForeign() && rate.isBlank()) notice = rateWanted();
    }
    void takeLines(const ReceiptScan& scan) {
        const auto total = scan.totalInPlaceOfLines(form->amountsIncludeTax, form->taxRate);
        if (scan.lines.isEmpty() && !total) return;
        lines.clear();
        if (total) {
            form.set(&Purchase::amountsIncludeTax, true);
            return amount.set(fmtNumber(*total));
        }
        for (LineItem line : scan.lines) {
            const Ref<PriceItem> part = partNamed(line.description, store->items);
            line.itemId = part ? std::optional(part->id) : std::nullopt;
            lines.add(line);
        }
    }

    // --- From whom, when, in which money ---

    Element whoAndWhat() {
        Choices<ExpenseCategory> categories;
        for (const auto one : allOf<ExpenseCategory>()) categories.push_back({one, labelOf(one)});
        const auto day = valueFrame(tr("Date"), fmtDate(form->date), "calendar_today").onTap([this] {
            return changeDate();
        });
        return column({pair(supplier(), form.input(tr("Receipt or invoice no."), &Purchase::reference)),
                       pair(day, form.picker(tr("Category"), &Purchase::category, categories))})
            .gap(14);
    }
    Element supplier() {
        auto input = form.input(tr("Supplier"), &Purchase::supplier).autofocus(!stored());
        if (suppliers.isEmpty()) return input;
        const auto choose = [this](const QString& name) { form.set(&Purchase::supplier, name); };
        const auto showAll = [this, choose] { showMenu(menuOf(suppliers, choose)); };
        // Reached by Down: Tab leads on to the receipt's number, where what is typed next belongs.
        input.trailing(
            iconButton("arrow_drop_down", tr("Earlier suppliers"), showAll).oneStop().focusable(false));
        const FieldText name = static_cast<const FieldSpec&>(*input.get()).text;
        const auto named = [this, choose](const QString& typed) {
            std::vector<Suggestion> known;
            for (const QString& name : suppliers)
                if (!typed.isEmpty() && name != typed && name.startsWith(typed, Qt::CaseInsensitive))
                    known.push_back({"storefront", name, {}, [choose, name] { choose(name); }});
            return known;
        };
        return withKeys({{Qt::Key_Down, showAll, [name] { return name.hasFocus(); }}},
                        suggestingField(input, named, SuggestingField::Marked::none));
    }
    static MenuItems menuOf(const QStringList& names, const std::function<void(const QString&)>& choose) {
        MenuItems all;
        for (const QString& name : names) all.push_back({name, [choose, name] { choose(name); }});
        return all;
    }
    Task<> changeDate() {
        const QDate today = Time::now().date();
        const auto day = co_await shown(pickDate({.title = tr("Date"),
                                                  .start = form->date.date(),
                                                  .first = QDate(2000, 1, 1),
                                                  .last = today.addDays(366)}));
        if (day) form.set(&Purchase::date, Time::local(day->year(), day->month(), day->day()));
    }

    Element moneyKind() {
        const AppSettings& shop = store->settings;
        const Params tax{{"tax", shop.taxLabel()}};
        const auto* own = currencyInfo(shop.currency);
        Choices<QString> all{{QString(), shop.currency + " · " + (own ? tr(own->name) : QString())}};
        for (const CurrencyInfo& one : currencies())
            if (one.code != shop.currency) all.push_back({one.code, one.code + " · " + tr(one.name)});
        if (isForeign() && !currencyInfo(form->currency)) // as a receipt said
            all.push_back({form->currency, form->currency});
        const auto currency = picker(tr("Currency on the receipt"), isForeign() ? form->currency : QString(),
                                     all, form.setter(&Purchase::currency));
        const Element worth = when(isForeign(), [&] {
            return field(
                       tr("1 {currency} = ? {shop}", {{"currency", form->currency}, {"shop", shop.currency}}),
                       rate)
                .help(tr("The rate on your bank or card statement"))
                .error(rateMissing ? rateWanted() : QString())
                .onChange([this](const QString&) {
                    rateMissing = false;
                    refresh();
                })
                .onSubmit(form.submit);
        });
        const auto zeroForNone = [](const QString& typed) { return typed.isEmpty() ? "0" : typed; };
        return column({pair(currency, worth ? worth : space(0)),
                       pair(form.input(tr("{tax} rate %", tax), &Purchase::taxRate, zeroForNone)
                                .help(tr("0 when there is no {tax} on the receipt", tax)),
                            switchRow(tr("Amounts include {tax}", tax), form->amountsIncludeTax,
                                      form.setter(&Purchase::amountsIncludeTax)))})
            .gap(14);
    }
    bool isForeign() const { return form->isForeign(store->settings.currency); }
    QString rateWanted() const {
        return tr("Enter the exchange rate for {currency}.", {{"currency", form->currency}});
    }
    bool isRateEdited() const { return rate.text() != shownRate(storedRate); }
    double typedRate() const { return isRateEdited() ? parseNum(rate.text()) : storedRate; }
    QString money(double sum) const {
        return isForeign() ? fmtNumber(sum) + " " + form->currency : fmtMoney(sum);
    }

    // --- What was bought ---

    static constexpr int besideAmounts = 32; // the crosses of the lines

    Element bought(const Purchase& purchase) {
        Elements ways{chip(
                          tr("From price list"), [this] { start(addFromPriceList()); }, "sell"),
                      chip(
                          tr("Add line"), [this] { start(addLine()); }, "add")};
        Elements all{sectionTitle(tr("What was bought"), row(std::move(ways)).gap(8))};
        if (lines.isEmpty()) all.push_back(totalAmount(purchase));
        for (const auto& line : lines.lines()) all.push_back(lineRow(line));
        return column(std::move(all));
    }
    Element totalAmount(const Purchase& purchase) {
        const Params words{{"tax", store->settings.taxLabel()},
                           {"currency", isForeign() ? form->currency : store->settings.currency}};
        return field(purchase.amountsIncludeTax ? tr("Total amount incl. {tax} ({currency})", words)
                                                : tr("Amount excl. {tax} ({currency})", words),
                     amount)
            .help(tr("Or add the items, so parts go into stock"))
            .error(amountMissing ? tr("Enter the amount, or add the items on the receipt.") : QString())
            .onChange([this](const QString&) {
                amountMissing = false;
                refresh();
            })
            .onSubmit(form.submit);
    }
    Element lineRow(const Lines::Line& own) {
        const LineItem& line = *own;
        QString about = fmtNum(line.qty) + " × " + money(line.unitPrice);
        if (line.itemId) {
            const Ref<PriceItem> item = store->item(line.itemId);
            about += " · " + tr("into stock: {item}", {{"item", item ? item->name : tr("deleted item")}});
        }
        const auto sign =
            line.itemId ? icon("inventory_2", 20, theme::lavender) : icon("notes", 20, theme::secondary);
        const auto open =
            press(row({sign,
                       column({text(line.description).weight(theme::medium).cut(), caption(about).cut()})
                           .grow(),
                       text(money(line.qty * line.unitPrice)).weight(theme::semibold)}))
                .look({.radius = 10})
                .padding(0, 6)
                .reach(8)
                .onTap([this, own] { start(editLine(own)); });
        const auto remove = [this, own] {
            lines.remove(own);
            refresh();
        };
        return row({column({open}).grow(),
                    iconButton("close", tr("Remove"), remove, theme::secondary).size(besideAmounts, 32)})
            .gap(0)
            .key(Lines::keyOf(own));
    }

    Task<> addLine() {
        const auto line = co_await shown(editPurchaseLine({}, form->amountsIncludeTax));
        if (!line) co_return;
        amount.clear();
        addLine(*line);
    }
    Task<> editLine(Lines::Line own) {
        const auto line = co_await shown(editPurchaseLine(*own, form->amountsIncludeTax));
        if (!line) co_return;
        lines.change(own, *line);
        refresh();
    }
    Task<> addFromPriceList() {
        const auto id = co_await shown(pickPriceItem({}));
        const Ref<PriceItem> item = id ? store->item(*id) : nullptr;
        if (!item) co_return;
        const double worth = isForeign() && typedRate() > 0 ? typedRate() : 1;
        const double tax = form->amountsIncludeTax ? 1 + form->taxRate / 100 : 1;
        const bool isPart = item->kind == ItemKind::part;
        addLine({.description = item->name,
                 .qty = 1,
                 .unitPrice = roundToCents(item->cost / worth * tax),
                 .itemId = isPart ? std::optional(item->id) : std::nullopt});
    }
    void addLine(const LineItem& line) {
        lines.add(line);
        amountMissing = false;
        refresh();
    }

    // --- What it comes to, and how it was paid ---

    Element sums(const Purchase& purchase) {
        const Totals totals = purchase.totals();
        const auto line = [](const QString& label, const QString& sum) {
            return row({text(label).color(theme::secondary).grow(), text(sum).color(theme::secondary)});
        };
        const auto large = [](const QString& words) {
            return text(words).font(20, theme::semibold, -0.3).lineHeight(1.3);
        };
        Elements all{line(tr("Net"), money(totals.net)), line(fmtTax(purchase.taxRate), money(totals.tax)),
                     row({large(tr("Total")).grow(), large(money(totals.gross))})};
        if (isForeign())
            all.push_back(line(tr("In {currency}", {{"currency", store->settings.currency}}),
                               fmtMoney(purchase.local().gross)));
        return column(
            {hairline(), space(10), column(std::move(all)).gap(6).padding({0, 0, besideAmounts, 0})});
    }

    Element paidWith() {
        Choices<QString> ways{{QString(), tr("Not recorded")}};
        for (const QString& method : store->settings.paymentMethods)
            ways.push_back({method, store->settings.methodLabel(method)});
        Elements all{caption(tr("Paid with")),
                     wrap(choiceChips(ways, form->method, form.setter(&Purchase::method)))};
        if (!form->method.isEmpty() && store->isCashMethod(form->method))
            all.push_back(
                caption(tr("Paid from the cash drawer: the day count expects that much less cash.")));
        return column(std::move(all)).gap(8).padding({0, 8, 0, 8});
    }

    static Params toTell(const Purchase& purchase) {
        return {{"supplier", purchase.supplier},
                {"date", fmtDate(purchase.date)},
                {"amount", fmtMoney(purchase.local().gross)}};
    }
    static Element duplicateOf(const Purchase& purchase) {
        const Ref<Purchase> other = store->duplicateOf(purchase);
        if (!other) return {};
        return warning(tr("Possible duplicate: {supplier} on {date}, {amount}.", toTell(*other)),
                       "content_copy");
    }

    // --- Saving ---

    std::shared_ptr<const Purchase> stored() const override { return store->find<Purchase>(id); }
    bool hasTyped() const override {
        return form.hasTyped() || lines.isEdited() || receipt.isEdited() || !amount.isBlank() ||
               isRateEdited();
    }

    // The purchase as it would be stored now. What nobody edited is as the shop has it.
    Purchase asTyped() const {
        const auto before = stored();
        Purchase purchase = before ? *before : *form;
        form.saveReadableTo(purchase);
        if (!purchase.isForeign(store->settings.currency)) purchase.currency.clear();
        purchase.rate = purchase.currency.isEmpty() || typedRate() <= 0 ? 1 : typedRate();
        if (receipt.isEdited()) purchase.photo = receipt.name();
        if (!before || lines.isEdited()) purchase.lines = lines.values();
        if (purchase.lines.isEmpty() && parseNum(amount.text()) > 0)
            purchase.lines = {{.description = labelOf(purchase.category),
                               .qty = 1,
                               .unitPrice = parseNum(amount.text()),
                               .isPart = false}};
        return purchase;
    }

    Task<> save() override {
        if (saving || reading || !form.check()) co_return;
        amountMissing = asTyped().lines.isEmpty();
        rateMissing = !amountMissing && isForeign() && (rate.isBlank() || typedRate() <= 0);
        error.clear();
        refresh();
        if (amountMissing) co_return amount.focus();
        if (rateMissing) co_return rate.focus();
        saving = true;
        try {
            if (co_await shown(isWanted())) {
                co_await shown(receipt.save());
                edit([this](AppStore& shop) { shop.savePurchase(asTyped(), shop.find<Purchase>(id)); });
                leave(id);
            }
        } catch (const std::exception&) {
            error = friendlyError(std::current_exception());
        }
        saving = false;
        refresh();
    }
    Task<bool> isWanted() const {
        const Ref<Purchase> other = store->duplicateOf(asTyped());
        if (!other) co_return true;
        co_return co_await confirm(
            {.title = tr("Already entered?"),
             .message =
                 tr("This looks like the receipt from {supplier} on {date} ({amount}). Save it anyway?",
                    toTell(*other)),
             .confirmLabel = tr("Save anyway")});
    }

    Task<> remove() {
        if (!allowed(Permission::remove)) co_return;
        const bool sure =
            co_await shown(confirm({.title = tr("Delete this purchase?"),
                                    .message = tr("Parts it put into stock are taken out again."),
                                    .confirmLabel = tr("Delete"),
                                    .destructive = true}));
        if (!sure) co_return;
        edit([this](AppStore& shop) { shop.deletePurchase(shop.find<Purchase>(id)); },
             {.needs = Permission::remove});
        leave();
    }

    Lines lines;
    double storedRate;
    FieldText rate, amount; // amount: in place of lines
    ReceiptFile receipt;
    const QStringList suppliers; // the latest first
    bool reading = false, saving = false, rateMissing = false, amountMissing = false;
    QString notice, error;
    QObject soon;
};

} // namespace

Task<> showPurchaseDialog(QString purchaseId, bool readFirst) {
    const auto existing = store->find<Purchase>(purchaseId);
    if (!existing && !purchaseId.isEmpty()) co_return snack(tr("This purchase was deleted."));
    const Purchase opened = existing ? *existing : Purchase{.taxRate = store->settings.taxRate};
    co_await ask<QString>([opened, readFirst](const LeaveWith<QString>& leave) {
        return view<PurchaseDialog>(leave, opened, readFirst);
    });
}
