/*
 * Turns a job, the shop's settings and a device into the numbered rows of a repair information
 * form, and marks the rows whose answer isn't known yet. `repairFormData` settles the dates and
 * has a `Form` make the rows, first those about the repairer, then those about the service. It
 * leaves the job as it is, whereas `prefillRepairForm` first writes days and validity into the job
 * and then goes the same way. Text made of spaces counts as unknown throughout the rows.
 */
#include "reports/repair_form.h"

#include "models/format.h"

#include <algorithm>

namespace {

// The lower limit is applied both when the form is built and when the job is prefilled, so a
// shorter period in a job never reaches the paper.
constexpr int leastValidityDays = 30;

bool isBlank(const QString& text) { return text.trimmed().isEmpty(); }

// Trimmed, without those that say nothing.
QString joined(const QStringList& parts, const QString& between) {
    // Blank parts leave no stray separator: "A", " " and "B " with "; " between them give "A; B".
    // If nothing remains the result is empty, which callers use as the sign that an answer is
    // missing.
    QStringList told;
    for (const QString& part : parts)
        if (!isBlank(part)) told << part.trimmed();
    return told.join(between);
}

// Makes the rows from references and a plain pointer, so it must not outlive what it was given.
// The device may be null; the row about the goods is then marked as missing.
class Form {
public:
    Form(const Job& job, const AppSettings& settings, const Device* device)
        : job(job)
        , settings(settings)
        , device(device) {}

    QList<RepairFormRow> repairer() const {
        const bool registered = !isBlank(settings.registrationNo);
        const QString registration =
            registered ? settings.registrationTitle() + " " + settings.registrationNo.trimmed() : QString();
        // The registration number alone doesn't answer this row: without a business name it is
        // still marked as missing, even though its value isn't empty.
        return {{"a", "1", tr("Name of the repairer"), joined({settings.businessName, registration}, " · "),
                 isBlank(settings.businessName)},
                {"b.address", "2", tr("Geographical address"), settings.location().trimmed(), noAddress()},
                {"b.phone", "3", tr("Telephone number"), settings.phone.trimmed(), isBlank(settings.phone)},
                {"b.email", "4", tr("Email address"), settings.email.trimmed(), isBlank(settings.email)},
                {"b.online", "5", tr("Other means of online communication"), settings.website.trimmed()}};
    }

    // `validityDays` must be the distance between the two dates, since the row about validity
    // prints all three together.
    QList<RepairFormRow> service(Time issued, Time validUntil, int validityDays) const {
        const QString goods = theGoods(), defect = theDefect(), repair = theRepair();
        QList<RepairFormRow> rows{
            {"c", "1", tr("Goods to be repaired"), goods, goods.isEmpty()},
            {"d.defect", "2", tr("Nature of the defect"), defect, defect.isEmpty()},
            {"d.repair", "3", tr("Type of repair suggested"), repair, repair.isEmpty()},
            price(),
            {"f", "5", tr("Time to complete the repair"),
             job.formDays ? trn(*job.formDays, "Within {n} day", "Within {n} days") : QString(),
             !job.formDays},
            {"g", "6", tr("Temporary replacement goods"), job.formReplacement ? tr("Yes") : tr("No")}};
        // The row with number 7 exists only if a replacement is offered. Otherwise the numbers go
        // from 6 straight to 8, because each row keeps its fixed number.
        if (job.formReplacement)
            rows << RepairFormRow{"g.cost", "7", tr("Cost of temporary replacement"),
                                  job.formReplacementCost > 0 ? withTax(job.formReplacementCost)
                                                              : tr("Free of charge")};
        // The dates are turned into text here, as the row's sentence takes them as parameters
        // together with the number of days.
        const Params validity{{"n", validityDays}, {"from", fmtDate(issued)}, {"until", fmtDate(validUntil)}};
        rows << RepairFormRow{"h", "8", tr("Place to hand over the goods"), settings.location().trimmed(),
                              noAddress()}
             << RepairFormRow{"i", "9", tr("Ancillary services and costs"),
                              isBlank(job.formAncillary) ? tr("None\4other costs")
                                                         : job.formAncillary.trimmed()}
             << RepairFormRow{"j", "10", tr("Period of validity"),
                              tr("{n} calendar days from {from}: valid until {until}", validity)}
             << RepairFormRow{"k", "11", tr("Additional information"),
                              joined({warranty(), diagnosisFee(), job.formAdditional}, "\n")};
        // Ancillary services and additional information are never marked as missing: the first
        // says so in words when there are none, the second may stay empty.
        return rows;
    }

private:
    // A street or a city alone is enough to count as an address; only when both are blank is the
    // row marked.
    bool noAddress() const { return isBlank(settings.address) && isBlank(settings.city); }
    // A rate set in the job goes before the shop's, also when it is 0, because only an unset value
    // falls back.
    double rate() const { return job.taxRate.value_or(settings.taxRate); }
    QString withTax(double amount) const {
        return tr("{amount} (incl. {tax})", {{"amount", fmtMoney(amount)}, {"tax", fmtTax(rate())}});
    }

    QString theGoods() const {
        // Without a device the empty text makes the row count as missing.
        if (!device) return {};
        const QString serial =
            isBlank(device->serial) ? QString() : tr("S/N {serial}", {{"serial", device->serial}});
        return joined({device->title(), labelOf(device->type), serial}, " · ");
    }

    QString theDefect() const {
        const QString diagnosis =
            isBlank(job.findings) ? QString() : tr("Diagnosis: {text}", {{"text", job.findings.trimmed()}});
        // Either part is enough: the problem as reported, the diagnosis, or both on lines of their
        // own.
        return joined({job.problem, diagnosis}, "\n");
    }

    // A title or steps describe the repair best. The descriptions of the line items stand in only
    // when both are blank, so a job with the title "New screen" and two line items gives just "New
    // screen".
    QString theRepair() const {
        QStringList steps, lines;
        for (const RepairStep& step : job.steps) steps << step.label;
        for (const LineItem& line : job.lineItems) lines << line.description;
        const QString planned = joined({job.repairTitle, joined(steps, "; ")}, "\n");
        return planned.isEmpty() ? joined(lines, "; ") : planned;
    }

    // Line items give a fixed price, the gross total of the job. Without them the form needs a way
    // of calculating and a maximum, and the row is marked as missing as long as one of the two is.
    // Its value still holds the half that is known.
    RepairFormRow price() const {
        if (!job.lineItems.isEmpty())
            return {"e", "4", tr("Price for repair"), withTax(job.totals(settings).gross)};
        const bool hasMethod = !isBlank(job.formPriceMethod);
        const QString method = hasMethod ? tr("How the price is calculated: {method}",
                                              {{"method", job.formPriceMethod.trimmed()}})
                                         : QString();
        // A maximum of 0 is a stated maximum and is printed; only an unset one is left out.
        const QString most = job.formMaxPrice
                                 ? tr("Maximum price: {amount} (incl. {tax})",
                                      {{"amount", fmtMoney(*job.formMaxPrice)}, {"tax", fmtTax(rate())}})
                                 : QString();
        return {"e", "4", tr("Price for repair: calculation method and maximum price"),
                joined({method, most}, "\n"), !hasMethod || !job.formMaxPrice};
    }

    QString warranty() const {
        // No warranty gives an empty text, which `joined` then drops without leaving an empty
        // line.
        if (job.warrantyDays <= 0) return {};
        return trn(job.warrantyDays, "Warranty on the repair: {n} day.", "Warranty on the repair: {n} days.");
    }

    QString diagnosisFee() const {
        if (!(settings.diagnosisFee > 0)) return {};
        // The fee goes through the totals with the shop's way of stating prices, so the gross
        // amount is right for the text whether or not the setting includes tax.
        const double fee = Totals::of(settings.pricesIncludeTax, settings.diagnosisFee, rate()).gross;
        return tr("Diagnostic service: {amount} (incl. {tax}), charged only if you decline the repair.",
                  {{"amount", fmtMoney(fee)}, {"tax", fmtTax(rate())}});
    }

    // These are references to the caller's objects, not copies.
    const Job& job;
    const AppSettings& settings;
    const Device* device;
};

} // namespace

// Gives the labels in the order of the form, those of the repairer first. They are in the language
// of the rows; code that has to recognise a row should go by its key.
QStringList RepairFormData::missing() const {
    QStringList labels;
    for (const RepairFormRow& row : rows())
        if (row.missing) labels << row.label;
    return labels;
}

RepairFormData repairFormData(const Job& job, const AppSettings& settings, const QString& customerName,
                              const Device* device) {
    // 14 days in the job become 30, while 45 stay 45. The same number goes into the end date and
    // into the printed row, so the two can't differ.
    const int days = std::max(job.formValidityDays, leastValidityDays);
    // Counting starts at the beginning of the day. A job without a date of issue starts today, so
    // its form moves on with each day on which it is built.
    const Time issued = job.formIssuedAt.value_or(Time::now()).startOfDay(), until = issued.plusDays(days);
    const Form form(job, settings, device);
    return {issued, until, customerName, form.repairer(), form.service(issued, until, days)};
}

RepairFormData prefillRepairForm(Job& job, const AppSettings& settings, const QString& customerName,
                                 const Device* device) {
    // Days that are already set are kept. Without a promised date they stay unset, and the row
    // remains marked as missing.
    if (!job.formDays) job.formDays = formDaysFromPromise(job);
    // The date of issue isn't stored here, although the form that is returned has one.
    job.formValidityDays = std::max(job.formValidityDays, leastValidityDays);
    return repairFormData(job, settings, customerName, device);
}

std::optional<int> formDaysFromPromise(const Job& job) {
    if (!job.promisedAt) return {};
    // A promise for today gives 0 and one for yesterday -1, and both become 1; one in four days
    // gives 4. The dates are compared without the time of day.
    return std::max(int(Time::now().date().daysTo(job.promisedAt->date())), 1);
}

QString repairFormNotice(const AppSettings& settings, const RepairFormData& form) {
    const QString name = settings.businessName.trimmed(), until = fmtDate(form.validUntil);
    // Two whole sentences rather than an inserted word, so that each can be translated with its
    // own grammar.
    if (name.isEmpty())
        return tr(
            "This form is provided free of charge. Its conditions stay as written until {until}. If you "
            "accept it by then, the repairer will carry out the repair on these conditions.",
            {{"until", until}});
    return tr("This form is provided free of charge. Its conditions stay as written until {until}. If you "
              "accept it by then, {name} will carry out the repair on these conditions.",
              {{"until", until}, {"name", name}});
}

// The code must match exactly, in capitals; an empty or unlisted one gives false. The set is made
// once, at the first call.
bool usesRepairForm(const AppSettings& settings) {
    static const QSet<QString> countries{"AT", "BE", "BG", "HR", "CY", "CZ", "DK", "EE", "FI", "FR",
                                         "DE", "GR", "HU", "IE", "IT", "LV", "LT", "LU", "MT", "NL",
                                         "PL", "PT", "RO", "SK", "SI", "ES", "SE", "IS", "LI", "NO"};
    return countries.contains(settings.countryCode);
}
