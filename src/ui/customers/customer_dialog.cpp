#include "ui/customers/customer_dialog.h"
#include "data/edit.h"
#include "l10n/l10n.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/picker.h"
#include "ui/shared/looks.h"
#include "ui/shop/languages.h"
#include "ui/shop/record_dialog.h"

namespace {

// Chosen: the id of the customer to use instead, empty to create the new one anyway.
Element duplicatesDialog(const Records<Customer>& similar, const LeaveWith<QString>& leave) {
    Elements rows{
        text(tr("These customers have the same name, phone number or email:")).color(theme::secondary),
        space(8)};
    for (const Ref<Customer>& one : similar) {
        if (rows.size() == 2 + 5) break;
        Elements words{text(one->name).weight(theme::semibold).cut()};
        if (const QString contact = contactLine(*one); !contact.isEmpty())
            words.push_back(caption(contact).cut());
        rows.push_back(
            row({icon(customerIcon(one->kind), 20, theme::secondary), column(std::move(words)).grow(),
                 textButton(tr("Use this"), [leave, id = one->id] { leave(id); })})
                .padding(0, 6));
    }
    return dialogPanel({.title = tr("Already a customer?"),
                        .body = column(std::move(rows)),
                        .actions = {textButton(tr("Back"), [leave] { leave(); }),
                                    filledButton(tr("Create new anyway"), [leave] { leave(QString()); })},
                        .width = 480});
}

class CustomerDialog : public RecordDialog<Customer> {
public:
    CustomerDialog(LeaveWith<QString> leave, const Customer& opened)
        : RecordDialog(std::move(leave), opened) {}

private:
    Element build() override {
        const bool isNew = !stored(), business = form->kind == CustomerKind::business;
        const Choices<CustomerKind> kinds{{CustomerKind::private_, tr("Private"), "person_outline"},
                                          {CustomerKind::business, tr("Business"), "business"}};
        Elements fields{segments(kinds, form->kind, form.setter(&Customer::kind), SegmentStyle::texts),
                        form.needed(business ? tr("Company name") : tr("Full name"), &Customer::name)
                            .capitals()
                            .autofocus(isNew)};
        if (business) {
            fields.push_back(pairOf(
                form.input(tr("Contact person"), &Customer::contactPerson).capitals(),
                form.input(tr(store->settings.registrationLabel), &Customer::registrationNo), besides));
            fields.push_back(
                form.input(tr("EAN number (optional)"), &Customer::ean, withoutBlanks)
                    .help(tr("13 digits. Public bodies need it for electronic invoices (OIOUBL).")));
        }
        fields.push_back(pairOf(form.input(tr("Phone"), &Customer::phone),
                                form.input(tr("Email"), &Customer::email), besides));
        fields.push_back(form.input(tr("Address"), &Customer::address));
        fields.push_back(languagePicker());
        fields.push_back(form.input(tr("Notes"), &Customer::notes).lines(3));
        return dialogPanel({.title = isNew ? tr("New customer") : tr("Edit customer"),
                            .body = column(std::move(fields)).gap(14),
                            .actions = buttons(),
                            .width = 520});
    }

    Element languagePicker() {
        const QString usual = QString::fromUtf8(languageOf(store->settings.documentLanguageFor()).name);
        return form.picker(tr("Language"), &Customer::language,
                           languagesAfter(tr("Shop default ({language})", {{"language", usual}})));
    }

    std::shared_ptr<const Customer> stored() const override { return store->customer(id); }

    Task<> save() override {
        if (!form.check()) co_return;
        if (!stored())
            if (const Records<Customer> similar = store->similarCustomers(*form); !similar.empty()) {
                const auto chosen = co_await shown(ask<QString>([similar](const LeaveWith<QString>& answer) {
                    return duplicatesDialog(similar, answer);
                }));
                if (!chosen) co_return;
                if (!chosen->isEmpty()) co_return leave(*chosen);
            }
        Customer customer = edited();
        if (customer.kind != CustomerKind::business)
            for (QString* text : {&customer.contactPerson, &customer.registrationNo, &customer.ean})
                text->clear();
        edit([&](AppStore& shop) { shop.upsertCustomer(customer); });
        leave(id);
    }

    static QString withoutBlanks(QString typed) { return typed.simplified().remove(' '); }
    static constexpr PairShape besides{.from = 520};
};

} // namespace

Task<std::optional<QString>> showCustomerDialog(QString customerId) {
    const auto existing = store->customer(customerId);
    if (!existing && !customerId.isEmpty()) co_return snack(tr("This customer was deleted.")), std::nullopt;
    const Customer opened = existing ? *existing : Customer();
    const auto saved = co_await ask<QString>(
        [opened](const LeaveWith<QString>& leave) { return view<CustomerDialog>(leave, opened); });
    co_return saved;
}
