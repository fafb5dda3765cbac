/*
 * Builds the customer step of the check-in and moves it between its three states: a chosen
 * customer, a new one being entered, and the search. The state isn't stored by itself but follows
 * from the customer id and the newCustomer flag in the form, so each switch is a change to the
 * form. While a new customer is entered, name, phone and email are compared with the store and
 * similar customers are offered instead.
 */
#include "l10n/l10n.h"
#include "ui/checkin/check_in_page.h"
#include "ui/kit/choices.h"
#include "ui/kit/controls.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/panel.h"
#include "ui/kit/suggesting.h"
#include "ui/shared/looks.h"
#include "ui/shop/match_customers.h"

Element CheckInPage::customerSection() {
    // The id is looked up at each build. A customer the store no longer has gives null, and the
    // step falls back to entering or searching.
    const Ref<Customer> customer = store->customer(form->customerId);
    const Element body = customer            ? chosenCustomer(*customer)
                         : form->newCustomer ? newCustomer()
                                             : customerSearch();
    return panel(stepSection(1, tr("Customer"), body)).padding(22, 20);
}

static RowParts rowOf(const Customer& customer) {
    return {.leading = icon(customerIcon(customer.kind), 20, theme::secondary),
            .title = customer.name,
            .subtitle = contactLine(customer)};
}

Element CheckInPage::chosenCustomer(const Customer& customer) {
    const RowParts parts = rowOf(customer);
    Elements words{text(parts.title).weight(theme::semibold).cut()};
    if (!parts.subtitle.isEmpty()) words.push_back(caption(parts.subtitle).cut());
    // Changing the customer also lets go of the chosen device, by way of searchAgain().
    return row({parts.leading, column(std::move(words)).grow(),
                flush(textButton(tr("Change"), [this] { searchAgain(); }))});
}

// --- Searching ---

Element CheckInPage::customerSearch() {
    // The search text isn't part of the form, so its edits have to be passed on by hand; the label
    // of the button below depends on the redraw.
    const auto typed = [this](const QString&) {
        error.clear();
        edited();
    };
    const auto find = [this](const QString& text) {
        std::vector<Suggestion> found;
        for (const Ref<Customer>& one : matchCustomers(text))
            found.push_back({customerIcon(one->kind), one->name, contactLine(*one),
                             [this, id = one->id] { pickCustomer(id); }});
        if (!found.empty()) // which lie over the button that says the same
            found.push_back({"person_add", tr("New customer: {name}", {{"name", text.trimmed()}}), QString(),
                             [this] { startNewCustomer(); }});
        return found;
    };
    // Enter acts only when the result is clear: one match is picked, none starts a new customer
    // with the typed text, and with two or more nothing happens.
    const auto enter = [this] { // no line is marked
        const Records<Customer> found = matchCustomers(search.text());
        if (found.size() == 1) return pickCustomer(found[0]->id);
        if (found.empty() && !search.isBlank()) startNewCustomer();
    };
    const auto input = field(tr("Name, phone or email"), search)
                           .icon("search")
                           .name("checkin-customer")
                           .onChange(typed)
                           .onSubmit(enter);
    const QString name = search.trimmed();
    const QString label = name.isEmpty() ? tr("New customer") : tr("New customer: {name}", {{"name", name}});
    const auto add = outlinedButton(
        label, [this] { startNewCustomer(); }, "person_add");
    return column({suggestingField(input, find, SuggestingField::Marked::none), wrap({add})}).gap(12);
}

void CheckInPage::pickCustomer(const QString& id) {
    if (!store->customer(id)) return; // another computer removed it meanwhile
    error.clear();
    form.change([&](CheckInDraft& now) { now.pickCustomer(id); });
    // Read after the change, which has just set newDevice: somebody without devices goes on to the
    // model, others to the devices they own.
    form->newDevice ? form.focus(&CheckInDraft::model) : firstDevice.take();
}

// Both parts are needed: dropCustomer() leaves newCustomer as it is, and with the flag still set
// the step would show the entry fields instead of the search.
void CheckInPage::searchAgain() {
    form.change([](CheckInDraft& now) {
        now.dropCustomer();
        now.newCustomer = false;
    });
    search.clear();
    search.focus();
}

// --- A new customer ---

Element CheckInPage::newCustomer() {
    const Choices<CustomerKind> kinds{{CustomerKind::private_, tr("Private"), "person_outline"},
                                      {CustomerKind::business, tr("Business"), "business"}};
    const auto typed = [this](const QString&) { findDuplicates(); };
    const bool business = form->kind == CustomerKind::business;
    // Enter leads from name to phone to email and on to the model in the device section.
    const auto name = needed(business ? tr("Company name") : tr("Full name"), &CheckInDraft::name)
                          .capitals()
                          .name("checkin-name")
                          .onChange(typed)
                          .onSubmit([this] { form.focus(&CheckInDraft::phone); });
    const auto phone = form.input(tr("Phone"), &CheckInDraft::phone).onChange(typed).onSubmit([this] {
        form.focus(&CheckInDraft::email);
    });
    const auto email = form.input(tr("Email"), &CheckInDraft::email).onChange(typed).onSubmit([this] {
        form.focus(&CheckInDraft::model);
    });
    // Unlike searchAgain(), keeps the search text, so the search goes on where it was left.
    // Starting a new customer from there replaces name, phone and email.
    const auto back = [this] {
        form.set(&CheckInDraft::newCustomer, false);
        search.focus();
    };
    return column({segments(kinds, form->kind, form.setter(&CheckInDraft::kind), SegmentStyle::texts), name,
                   pairOf(phone, email, narrowPair), possibleDuplicates(),
                   wrap({caption(tr("Address and more can be added later on the customer.")),
                         flush(textButton(tr("Find existing instead"), back))})
                       .along(Along::between)})
        .gap(14);
}

Element CheckInPage::possibleDuplicates() {
    if (duplicates.isEmpty()) return {};
    Elements rows{text(tr("These customers have the same name, phone number or email:"))};
    // Only ids are remembered, so a customer removed since the last comparison is simply left out.
    for (const QString& id : duplicates)
        if (const Ref<Customer> customer = store->customer(id)) {
            RowParts parts = rowOf(*customer);
            parts.trailing = textButton(tr("Use this"), [this, id] { pickCustomer(id); });
            Elements words{text(parts.title).weight(theme::semibold).cut()};
            if (!parts.subtitle.isEmpty()) words.push_back(caption(parts.subtitle).cut());
            rows.push_back(row({parts.leading, column(std::move(words)).grow(), parts.trailing}).key(id));
        }
    return box(column(std::move(rows)).gap(4))
        .look(
            {.fill = theme::at(0.1, theme::warning), .border = theme::at(0.3, theme::warning), .radius = 14})
        .padding(14, 10);
}

void CheckInPage::findDuplicates() {
    // Cleared before the check, so that old hints don't outlast the entry of a new customer.
    duplicates.clear();
    if (!form->newCustomer) return;
    // A customer that is never stored; it only carries the three values to compare.
    Customer probe;
    probe.name = form->name;
    probe.email = form->email;
    probe.phone = form->phone;
    // Shows the first three at most, in the order the store gives them.
    for (const Ref<Customer>& customer : store->similarCustomers(probe))
        if (duplicates.size() < 3) duplicates << customer->id;
}

void CheckInPage::startNewCustomer() {
    error.clear();
    form.change([this](CheckInDraft& now) { now.startNewCustomer(search.text()); });
    // Has to follow the change, because it reads name, phone and email from the form.
    findDuplicates();
    // The search text has filled one of the three fields, and the cursor goes to the next useful
    // one: after "anna" the name is "Anna" and the phone is next, after a number or an email the
    // name is still empty.
    form.focus(form->name.isEmpty() ? &CheckInDraft::name : &CheckInDraft::phone);
}
