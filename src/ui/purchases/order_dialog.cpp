#include "ui/purchases/order_dialog.h"
#include "data/edit.h"
#include "data/messages/links.h"
#include "data/purchase_list.h"
#include "models/format.h"
#include "reports/purchase_order_paper.h"
#include "ui/documents/reports.h"
#include "ui/documents/share.h"
#include "ui/documents/shop_papers.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/labels.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/pick_time.h"
#include "ui/kit/scroll.h"
#include "ui/purchases/edited_lines.h"
#include "ui/purchases/orders.h"
#include "ui/purchases/receive_dialog.h"
#include "ui/shop/allowed.h"
#include "ui/shop/open.h"
#include "ui/shop/open_link.h"
#include "ui/shop/record_dialog.h"

namespace {

// Opens the person's e-mail program with a letter to the supplier.
void writeToSupplier(const PurchaseOrder& order) {
    const Params number{{"number", order.number}};
    QStringList lines{tr("Hello,"), {}, tr("Please find our order {number} attached.", number), {}};
    for (const OrderLine& line : order.lines)
        lines << QString::number(line.qty) + " × " + line.description +
                     (line.sku.isEmpty() ? QString() : " (" + line.sku + ")");
    lines << QString() << store->settings.businessName;
    openLink(emailUri(order.supplierEmail, tr("Order {number}", number), lines.join('\n')));
}

class OrderDialog : public RecordDialog<PurchaseOrder> {
public:
    OrderDialog(LeaveWith<QString> leave, const PurchaseOrder& opened)
        : RecordDialog(std::move(leave), opened)
        , lines(opened.lines)
        , wasStored(bool(stored())) {}

private:
    using Lines = EditedLines<OrderLine>;

    Element build() override {
        if (!isDraft()) lines.wereStored(); // sent meanwhile: what was ordered stands
        if (const auto now = stored()) lines.follow(now->lines);
        return dialogPanel({.title = tr("Order {number}", {{"number", form->number}}),
                            .body = column({whoTo(), items(), notes(), expected()}).gap(14),
                            .actions = actions(),
                            .width = 640,
                            .besideTitle = statusPill(status())});
    }
    OrderStatus status() const {
        const auto now = stored();
        return now ? now->status : OrderStatus::draft;
    }
    bool isDraft() const { return status() == OrderStatus::draft; }

    Element whoTo() {
        return pairOf(form.input(tr("Supplier"), &PurchaseOrder::supplier).enabled(isDraft()),
                      form.input(tr("Supplier email (optional)"), &PurchaseOrder::supplierEmail),
                      {.from = 520, .below = 14});
    }

    // --- What is ordered ---

    Element items() {
        Elements all{sectionTitle(tr("Items"), when(isDraft(), [this] {
                                      return textButton(
                                          tr("Add from price list"), [this] { start(addItem()); }, "add");
                                  }))};
        if (lines.isEmpty()) all.push_back(text(tr("No items yet.")).color(theme::secondary));
        const auto item = [this](int i) { return itemRow(lines.lines()[i]); };
        if (!lines.isEmpty()) all.push_back(list(int(lines.lines().size()), item).gap(0).usualHeight(52));
        if (const double total = asTyped().total(); total > 0)
            all.push_back(row({fill(), text(tr("Expected total {amount}", {{"amount", fmtMoney(total)}}))
                                           .font(16, theme::semibold)})
                              .padding({0, 10, 0, 0}));
        return column(std::move(all));
    }
    Element itemRow(const Lines::Line& own) {
        const OrderLine& line = *own;
        QStringList about{line.sku};
        if (line.unitCost > 0) about << tr("{price} each", {{"price", fmtMoney(line.unitCost)}});
        about.removeAll({});
        Elements words{text(line.description).weight(theme::medium).cut()};
        if (!about.isEmpty()) words.push_back(caption(about.join(" · ")).cut());
        const Element count = isDraft() ? stepper(own)
                                        : text(tr("{received} of {total} received",
                                                  {{"received", line.received}, {"total", line.qty}}))
                                              .weight(theme::semibold);
        return row({column(std::move(words)).grow(), count}).minHeight(52).key(Lines::keyOf(own));
    }
    Element stepper(const Lines::Line& own) {
        const auto step = [this, own](int by) {
            OrderLine line = *own;
            line.qty += by;
            lines.change(own, line);
            if (line.qty < 1) lines.remove(own);
            refresh();
        };
        return row({iconButton("remove_circle_outline", tr("Fewer"), [step] { step(-1); }),
                    text(QString::number(own->qty)).weight(theme::bold).align(Qt::AlignHCenter).minWidth(34),
                    iconButton("add_circle_outline", tr("More\4one more"), [step] { step(1); })})
            .gap(0);
    }
    Task<> addItem() {
        const auto id = co_await shown(pickPriceItem({}));
        const Ref<PriceItem> item = id ? store->item(*id) : nullptr;
        if (!item) co_return;
        const auto same = std::ranges::find_if(
            lines.lines(), [&](const Lines::Line& line) { return line->itemId == item->id; });
        OrderLine line{
            .itemId = item->id, .description = item->name, .sku = item->sku, .unitCost = item->cost};
        if (same == lines.lines().end()) {
            lines.add(line);
        } else {
            line = **same;
            ++line.qty;
            lines.change(*same, line);
        }
        if (form->supplier.isEmpty() && !item->supplier.isEmpty())
            form.set(&PurchaseOrder::supplier, item->supplier);
        refresh();
    }

    // --- When it comes ---

    Element notes() {
        return form.input(tr("Notes for the supplier"), &PurchaseOrder::notes)
            .lines(1, 3)
            .enabled(isOpen(status()));
    }
    Element expected() {
        if (!isOpen(status())) return {};
        const auto day = expectedAt();
        const QString words = day ? tr("Expected delivery: {date}", {{"date", fmtDate(*day)}})
                                  : tr("Expected delivery: not set");
        return row({icon("local_shipping", 20, theme::secondary), text(words).grow(),
                    textButton(tr("Set date"), [this] { start(pickExpected()); }), when(day, [this] {
                        return iconButton(
                            "close", tr("Clear"), [this] { expect(std::nullopt); }, theme::secondary);
                    })});
    }
    std::optional<Time> expectedAt() const {
        const auto now = stored();
        return now ? now->expectedAt : form->expectedAt;
    }
    Task<> pickExpected() {
        const int year = Time::now().date().year();
        const auto day = expectedAt();
        const auto chosen = co_await shown(pickDate({.title = tr("Expected delivery"),
                                                     .start = day ? day->date() : QDate(),
                                                     .first = QDate(year - 1, 1, 1),
                                                     .last = QDate(year + 2, 1, 1)}));
        if (chosen) expect(Time::local(chosen->year(), chosen->month(), chosen->day(), 10));
    }
    // Known at once to everybody who waits for it; a new order keeps it until it is saved.
    void expect(std::optional<Time> at) {
        if (!stored()) return form.set(&PurchaseOrder::expectedAt, at);
        edit([&](AppStore& shop) { shop.setExpected(shop.find<PurchaseOrder>(id), at); });
    }

    // --- What to do with it ---

    Elements actions() {
        const OrderStatus now = status();
        const bool filled = !lines.isEmpty(),
                   onItsWay = now == OrderStatus::sent || now == OrderStatus::partly;
        Elements all{textButton(tr("Print"), [this] { start(print()); }).enabled(filled),
                     textButton(tr("Close"), [this] { close(); })};
        if (now == OrderStatus::draft)
            all.push_back(filledButton(tr("Send to supplier"), [this] { start(send()); }).enabled(filled));
        if (onItsWay) {
            all.push_back(filledButton(tr("Goods arrived"), [this] { start(receive()); }));
            all.insert(all.begin(),
                       {flush(textButton(tr("Cancel order"), [this] { start(cancel()); })), fill()});
        }
        if (now == OrderStatus::draft || now == OrderStatus::cancelled)
            return withRemoval(
                tr("Delete"), [this] { start(remove()); }, std::move(all));
        return all;
    }

    std::shared_ptr<const PurchaseOrder> stored() const override { return store->find<PurchaseOrder>(id); }
    bool hasTyped() const override { return form.isEdited() || lines.isEdited(); }

    PurchaseOrder asTyped() const {
        PurchaseOrder order = edited();
        if (lines.isEdited() && isDraft()) order.lines = lines.values();
        return order;
    }
    void keep() {
        if (isGone()) throw ShownError(tr("This order was deleted."));
        edit([this](AppStore& shop) { shop.saveOrder(asTyped()); });
        wasStored = true;
        lines.wereStored();
    }
    bool isGone() const { return wasStored && !stored(); } // deleted on another computer
    Task<> save() override {                               // with Return
        close();
        co_return;
    }
    void close() {
        if (isGone())
            snack(tr("This order was deleted."));
        else if (wasStored || !lines.isEmpty())
            keep();
        leave(id);
    }

    FinishedDocument paper() const {
        return {.fileName = form->number + ".pdf",
                .format = paper::a4({}),
                .title = tr("Order {number}", {{"number", form->number}})};
    }
    ReportService::Make make() const {
        return [order = asTyped()](const Issuer& issuer) { return buildPurchaseOrder(order, issuer); };
    }
    Task<> print() { co_await previewPaper(paper(), make()); }

    Task<> send() {
        keep();
        bool sent = false;
        try {
            FinishedDocument document = paper();
            document.pdf = co_await shown(reports().buildForScreen(make()));
            sent = co_await shown(wasShared(document));
        } catch (const std::exception&) {
            co_return tellDocumentFailed(std::current_exception());
        }
        if (!sent) co_return snack(tr("Not sent. The order stays a draft."));
        const PurchaseOrder order = asTyped();
        if (!order.supplierEmail.isEmpty()) writeToSupplier(order);
        const bool yes = co_await shown(
            confirm({.title = tr("Did you send the order?"),
                     .message = tr("Order {number} is marked as sent when you say so. Until then it stays a "
                                   "draft.",
                                   {{"number", order.number}}),
                     .confirmLabel = tr("Yes, it is sent"),
                     .cancelLabel = tr("Not yet")}));
        if (yes) edit([this](AppStore& shop) { shop.markOrderSent(shop.find<PurchaseOrder>(id)); });
    }

    Task<> receive() {
        keep();
        if (co_await shown(receiveGoods(id))) snack(tr("Booked as a purchase; the parts are in stock."));
    }

    Task<> cancel() {
        const bool yes = co_await shown(
            confirm({.title = tr("Cancel this order?"),
                     .message = tr("A cancelled order cannot be opened again. Parts that already "
                                   "arrived stay in stock."),
                     .confirmLabel = tr("Cancel order"),
                     .cancelLabel = tr("Keep the order"),
                     .destructive = true}));
        if (yes) edit([this](AppStore& shop) { shop.cancelOrder(shop.find<PurchaseOrder>(id)); });
    }

    Task<> remove() {
        if (!allowed(Permission::remove)) co_return;
        const bool sure =
            lines.isEmpty() ||
            co_await shown(
                confirm({.title = tr("Delete this order?"),
                         .message = tr("It is removed from the list. Stock and purchases do not change."),
                         .confirmLabel = tr("Delete"),
                         .destructive = true}));
        if (!sure) co_return;
        edit([this](AppStore& shop) { shop.deleteOrder(shop.find<PurchaseOrder>(id)); },
             {.needs = Permission::remove});
        leave();
    }

    Lines lines; // those of a stored order stay until it is saved
    bool wasStored;
};

} // namespace

Task<> showOrderDialog(QString orderId) {
    const auto existing = store->find<PurchaseOrder>(orderId);
    if (!existing && !orderId.isEmpty()) co_return snack(tr("This order was deleted."));
    const PurchaseOrder opened = existing ? *existing : edit([](AppStore& shop) { return shop.newOrder(); });
    co_await ask<QString>(
        [opened](const LeaveWith<QString>& leave) { return view<OrderDialog>(leave, opened); });
}
