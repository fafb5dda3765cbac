#include "ui/counter/choose_customer.h"
#include "l10n/l10n.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/field.h"
#include "ui/kit/layer.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/scroll.h"
#include "ui/kit/view.h"
#include "ui/shared/looks.h"
#include "ui/shop/match_customers.h"
#include "ui/shop/open.h"

namespace {

constexpr size_t rowsShown = 60;

class CustomerPicker : public View {
public:
    explicit CustomerPicker(LeaveWith<QString> leave)
        : leave(std::move(leave)) {
        follow(*store);
    }

private:
    Element build() override {
        const Records<Customer> found = matching();
        const auto one = [this](const Ref<Customer>& customer) {
            return listRow({.leading = icon(customerIcon(customer->kind), 20, theme::secondary),
                            .title = customer->name,
                            .subtitle = contactLine(*customer)})
                .padding(0, 8)
                .reach(10)
                .oneStop()
                .key(customer->id)
                .onTap([leave = leave, id = customer->id] { leave(id); });
        };
        const Element rows = found.empty() ? Element(caption(tr("No matches."))) : column(each(found, one));
        const auto search = field("", typed)
                                .icon("search")
                                .hint(tr("Name, phone or email"))
                                .autofocus()
                                .onChange([this](const QString&) { refresh(); })
                                .onSubmit([this] {
                                    if (const auto found = matching(); found.size() == 1) leave(found[0]->id);
                                });
        return dialogPanel({.title = tr("Customer"),
                            .body = column({search, filling(scroll(rows).lined())}).gap(12),
                            .actions = {textButton(
                                            tr("New customer"), [this] { start(addNew()); }, "person_add"),
                                        textButton(tr("Cancel"), [this] { leave(); })},
                            .width = 440,
                            .listHeight = 434});
    }

    Records<Customer> matching() const {
        if (!typed.isBlank()) return matchCustomers(typed.text(), rowsShown);
        Records<Customer> all = store->customersSorted();
        if (all.size() > rowsShown) all.resize(rowsShown);
        return all;
    }

    Task<> addNew() {
        if (const auto id = co_await shown(editCustomer({}))) leave(*id);
    }

    const LeaveWith<QString> leave;
    FieldText typed;
};

} // namespace

Task<std::optional<QString>> chooseCustomer() {
    const auto chosen =
        co_await ask<QString>([](const LeaveWith<QString>& leave) { return view<CustomerPicker>(leave); });
    co_return chosen;
}
