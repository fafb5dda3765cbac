#include "ui/purchases/receive_dialog.h"
#include "data/edit.h"
#include "data/purchase_list.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/field.h"
#include "ui/kit/layer.h"
#include "ui/kit/view.h"

namespace {

class ReceiveDialog : public View {
public:
    ReceiveDialog(LeaveWith<bool> leave, const PurchaseOrder& order)
        : leave(std::move(leave))
        , id(order.id) {
        for (int i = 0; i < order.lines.size(); ++i)
            if (const int left = order.lines[i].outstanding())
                came.push_back({i, left, order.lines[i].description, QString::number(left)});
        if (!came.empty()) came.front().typed.focus(true); // Return books what is there
    }

private:
    struct Came {
        int line, left;
        QString description;
        FieldText typed;
        int count() const { return std::clamp(typed.trimmed().toInt(), 0, left); }
    };

    Element build() override {
        const bool something = std::ranges::any_of(came, [](const Came& one) { return one.count() > 0; });
        Elements lines;
        for (const Came& one : came) lines.push_back(line(one));
        return dialogPanel(
            {.title = tr("What arrived?"),
             .body = column(
                 {caption(tr("Change the numbers if the delivery was short. The rest stays on order.")),
                  space(12), column(std::move(lines)).gap(8), space(22),
                  field(tr("Supplier invoice or delivery note no. (optional)"), reference).onSubmit([this] {
                      book();
                  })}),
             .actions = {textButton(tr("Cancel"), [this] { leave(false); }),
                         filledButton(tr("Book delivery"), [this] { book(); }).enabled(something)},
             .width = 480});
    }
    Element line(const Came& one) {
        return row(
            {text(one.description).weight(theme::medium).lines(2).grow(),
             field("", one.typed)
                 .spoken(one.description)
                 .name(QString("came-%1").arg(one.line))
                 .digits(9)
                 .align(Qt::AlignRight)
                 .trailing(
                     row({text("/" + QString::number(one.left)).color(theme::secondary), space(8)}).gap(0))
                 .onChange([this](const QString&) { refresh(); })
                 .onSubmit([this] { book(); })
                 .width(110)});
    }

    void book() {
        const auto now = store->find<PurchaseOrder>(id);
        if (!now || !isOpen(now->status)) return leave(false); // the order's dialog says what became of it
        QMap<int, int>
            counts; // never more than is still to come, also when another computer booked meanwhile
        for (const Came& one : came)
            if (one.line < now->lines.size())
                counts[one.line] = std::min(one.count(), now->lines[one.line].outstanding());
        const auto booked = edit([&](AppStore& shop) {
            return shop.receiveOrder(shop.find<PurchaseOrder>(id), counts, reference.trimmed());
        });
        leave(bool(booked));
    }

    const LeaveWith<bool> leave;
    const QString id;
    std::vector<Came> came;
    FieldText reference;
};

} // namespace

Task<bool> receiveGoods(QString orderId) {
    const auto order = store->find<PurchaseOrder>(orderId);
    if (!order) co_return false;
    const auto booked = co_await ask<bool>(
        [order](const LeaveWith<bool>& leave) { return view<ReceiveDialog>(leave, *order); });
    co_return booked.value_or(false);
}
