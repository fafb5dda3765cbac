#include "ui/customers/customer_dialog.h"
#include "data/edit.h"
#include "l10n/l10n.h"
#include "ui/customers/edited.h"
#include "ui/frame/data_lock.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/picker.h"
#include "ui/settings/languages.h"
#include "ui/shared/looks.h"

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

class CustomerDialog : public RecordDialog {
public:
    CustomerDialog(LeaveWith<QString> leave, const Ref<Customer>& existing)
        : RecordDialog(std::move(leave))
        , isNew(!existing)
        , opened(existing ? *existing : Customer()) {}

private:
    Element build() override {
        const bool business = kind.now == CustomerKind::business;
        const Choices<CustomerKind> kinds{{CustomerKind::private_, tr("Private"), "person_outline"},
                                          {CustomerKind::business, tr("Business"), "business"}};
        Elements fields{segments(
                            kinds, kind.now,
                            [this](CustomerKind chosen) {
                                kind.now = chosen;
                                refresh();
                            },
                            SegmentStyle::texts),
                        input(business ? tr("Company name") : tr("Full name"), name)
                            .capitals()
                            .autofocus(isNew)
                            .error(nameMissing ? tr("Required") : QString())};
        if (business) {
            fields.push_back(pairOf(input(tr("Contact person"), contactPerson).capitals(),
                                    input(tr(store->settings.registrationLabel), registrationNo), besides));
            fields.push_back(
                input(tr("EAN number (optional)"), ean)
                    .help(tr("13 digits. Public bodies need it for electronic invoices (OIOUBL).")));
        }
        fields.push_back(pairOf(input(tr("Phone"), phone), input(tr("Email"), email), besides));
        fields.push_back(input(tr("Address"), address));
        fields.push_back(languagePicker());
        fields.push_back(input(tr("Notes"), notes).lines(3));
        return dialogPanel({.title = isNew ? tr("New customer") : tr("Edit customer"),
                            .body = column(std::move(fields)).gap(14),
                            .actions = buttons(),
                            .width = 520});
    }

    Element languagePicker() {
        const QString usual = QString::fromUtf8(languageOf(store->settings.documentLanguageFor()).name);
        return picker(tr("Language"), language.now,
                      languagesAfter(tr("Shop default ({language})", {{"language", usual}})),
                      [this](const QString& code) {
                          language.now = code;
                          refresh();
                      });
    }

    Task<> save() override {
        nameMissing = name.now.isBlank();
        refresh();
        if (nameMissing) co_return name.now.focus();
        if (isNew)
            if (const Records<Customer> similar = findSimilar(); !similar.empty()) {
                const auto chosen = co_await shown(ask<QString>([similar](const LeaveWith<QString>& answer) {
                    return duplicatesDialog(similar, answer);
                }));
                if (!chosen) co_return;
                if (!chosen->isEmpty()) co_return leave(*chosen);
            }
        edit([this](AppStore& shop) { saveRecord(shop); });
        leave(opened.id);
    }

    Records<Customer> findSimilar() const {
        Customer probe;
        probe.name = name.now.text().trimmed();
        probe.email = email.now.text().trimmed();
        probe.phone = phone.now.text().trimmed();
        return store->similarCustomers(probe);
    }

    void saveRecord(AppStore& shop) const {
        const Ref<Customer> stored = shop.customer(opened.id);
        Customer customer = stored ? *stored : opened;
        kind.saveTo(customer.kind);
        language.saveTo(customer.language);
        name.saveTo(customer.name);
        contactPerson.saveTo(customer.contactPerson);
        registrationNo.saveTo(customer.registrationNo);
        if (ean.isEdited()) customer.ean = ean.now.text().simplified().remove(' ');
        email.saveTo(customer.email);
        phone.saveTo(customer.phone);
        address.saveTo(customer.address);
        notes.saveTo(customer.notes);
        if (customer.kind != CustomerKind::business)
            for (QString* text : {&customer.contactPerson, &customer.registrationNo, &customer.ean})
                text->clear();
        shop.upsertCustomer(customer);
    }

    static constexpr PairShape besides{.from = 520};
    const bool isNew;
    const Customer opened; // as it was then
    Edited<CustomerKind> kind{opened.kind};
    Edited<QString> language{opened.language};
    const EditedText name{opened.name}, contactPerson{opened.contactPerson},
        registrationNo{opened.registrationNo}, ean{opened.ean}, email{opened.email}, phone{opened.phone},
        address{opened.address}, notes{opened.notes};
    bool nameMissing = false;
};

} // namespace

Task<std::optional<QString>> showCustomerDialog(QString customerId) {
    const Ref<Customer> existing = store->customer(customerId);
    const auto saved = co_await ask<QString>(
        [existing](const LeaveWith<QString>& leave) { return view<CustomerDialog>(leave, existing); });
    co_return saved;
}
