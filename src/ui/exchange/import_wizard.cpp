#include "ui/exchange/import_wizard.h"
#include "data/edit.h"
#include "data/exchange/read_table.h"
#include "models/format.h"
#include "ui/exchange/import_preview.h"
#include "ui/kit/controls.h"
#include "ui/kit/dialog.h"
#include "ui/kit/field.h"
#include "ui/kit/labels.h"
#include "ui/kit/messages.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/picker.h"
#include "ui/kit/progress.h"
#include "ui/kit/switches.h"
#include "ui/shared/picking.h"
#include "ui/shop/allowed.h"

#include <QFile>
#include <QFileInfo>

namespace {

Background& importing() {
    static Background background(1);
    return background;
}

Table readFrom(const QString& path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) throw FileError(file.errorString());
    return readTable(QFileInfo(path).fileName(), file.read(largestTableFile + 1));
}

class ImportWizard : public View {
public:
    ImportWizard(LeaveWith<ImportOutcome> leave, std::optional<ImportTarget> target)
        : leave(std::move(leave))
        , target(target) {
        this->leave.ask([this] { return mayLeave(); });
    }

private:
    Element build() override {
        return dialogPanel({.title = title(),
                            .body = !target  ? targetStep()
                                    : loaded ? mappingStep()
                                             : sourceStep(),
                            .actions = buttons(),
                            .width = 600});
    }

    QString title() const {
        if (!target) return tr("Import");
        return isStock() ? tr("Import stock") : tr("Import customers");
    }
    bool isStock() const { return target == ImportTarget::stock; }

    Elements buttons() {
        const auto cancel = textButton(tr("Cancel"), [this] { start(cancelled()); });
        if (!loaded) return {cancel};
        return {flush(textButton(tr("Back"), [this] { back(); })), fill(), cancel,
                filledButton(tr("Import"), [this] {
                    start(import());
                }).enabled(outcome && outcome->count() > 0 && !busy)};
    }

    // --- What is it? ---

    Element targetStep() {
        const auto kind = [](const char* icon, const QString& title, const QString& subtitle) {
            return listRow(
                       {.leading = iconBadge(icon, theme::lavender), .title = title, .subtitle = subtitle})
                .padding(0, 8)
                .reach(10);
        };
        return column(
            {text(tr("What do you want to bring in?")).color(theme::secondary), space(8),
             kind("people_outline", tr("Customers"), tr("Names, phone numbers, emails and addresses"))
                 .onTap([this] { choose(ImportTarget::customers); }),
             kind("inventory_2", tr("Stock and prices"),
                  tr("Parts with SKU, price, cost and number in stock"))
                 .onTap([this] {
                     if (allowed(Permission::prices)) choose(ImportTarget::stock);
                 })});
    }
    void choose(ImportTarget chosen) {
        target = chosen;
        refresh();
    }

    // --- Where is it? ---

    Element sourceStep() {
        const QString introduction =
            isStock()
                ? tr("Save your stock or price list from Excel, Numbers, Google Sheets or your old system "
                     "as CSV or XLSX, or copy the cells and paste them below. Items already in the price "
                     "list are skipped, never overwritten.")
                : tr("Save your customer list from Excel, Numbers, Google Sheets or your old system as CSV "
                     "or XLSX, or copy the cells and paste them below. Customers already in the app are "
                     "skipped.");
        const QString example = isStock()
                                    ? tr("Name;SKU;Price;In stock\nUSB-C charging port;P-1001;249;4")
                                    : tr("Name;Email;Phone\nAnna Example;anna@example.com;+45 12 34 56 78");
        return column({text(introduction).color(theme::secondary),
                       row({outlinedButton(
                                tr("Choose CSV or Excel file…"), [this] { return chooseFile(); }, "file_open")
                                .enabled(!busy)}),
                       field(tr("Or paste cells here"), pasted).hint(example).lines(4, 8),
                       row({when(busy, [] { return Element(progressBar().grow()); }),
                            when(!busy, [this] { return Element(problem(error).grow()); }),
                            outlinedButton(tr("Use pasted text"), [this] { return usePasted(); })
                                .enabled(!busy)})})
            .gap(16);
    }

    Task<> chooseFile() {
        const QStringList paths = co_await shown(askForFiles({.types = spreadsheetFiles()}));
        if (paths.isEmpty()) co_return;
        co_await load([path = paths[0]] { return readFrom(path); }, QFileInfo(paths[0]).fileName());
    }
    Task<> usePasted() {
        return load([text = pasted.text()] { return parseCsv(text); }, {});
    }

    Task<> load(std::function<Table()> read, QString name) {
        busy = true;
        error.clear();
        refresh();
        try {
            table = co_await shown(inBackground(std::move(read)));
            fileName = name;
            if (table.rows.isEmpty())
                error = name.isEmpty() ? tr("No rows found in the pasted text.")
                                       : tr("No rows found in {file}.", {{"file", name}});
            else {
                hasHeader = isStock() ? looksLikeStockHeader(table.rows) : looksLikeHeader(table.rows);
                guess();
                outcome = co_await shown(build(table));
                loaded = true;
            }
        } catch (const ShopFormatError& refusal) {
            error = refusal.message;
        } catch (const std::exception&) {
            error =
                tr("Could not read the file: {error}", {{"error", friendlyError(std::current_exception())}});
        }
        busy = false;
        refresh();
    }

    // --- What do its columns mean? ---

    Element mappingStep() {
        const int count = int(table.rows.size()) - hasHeader;
        const QString from =
            fileName.isEmpty()
                ? trn(count, "1 row from the pasted text", "{n} rows from the pasted text")
                : trn(count, "1 row from {file}", "{n} rows from {file}", {{"file", fileName}});
        Elements all{
            text(from).font(12.5).color(theme::secondary),
            switchRow(tr("First row is column names"), hasHeader, [this](bool on) { setHeader(on); }),
            sectionTitle(isStock() ? tr("Match each column to a price list field")
                                   : tr("Match each column to a customer field"))};
        for (const qsizetype column : columns)
            all.push_back(isStock() ? columnRow(column, stockMapping) : columnRow(column, customerMapping));
        all.push_back(divider(20));
        all.push_back(importPreview(*outcome, warning()));
        return column(std::move(all));
    }

    template <class Field> Element columnRow(qsizetype index, QList<Field>& mapping) {
        Choices<Field> fields;
        for (const Field field : allOf<Field>()) fields.push_back({field, labelOf(field)});
        const auto choose = [this, index, &mapping](Field field) {
            mapping[index] = field;
            start(count());
        };
        const bool ignored = mapping[index] == Field::ignore;
        return row({column({text(columnName(index))
                                .weight(theme::semibold)
                                .color(ignored ? theme::secondary : theme::white)
                                .cut(),
                            text(sampleOf(index)).font(12).color(theme::secondary).cut()})
                        .grow(),
                    picker(tr("Field"), mapping[index], fields, choose)
                        .width(windowWidth() >= 600 ? 190 : 150)
                        .name(QString("column-%1").arg(index + 1))})
            .padding({0, 4, 0, 8})
            .key(QString::number(index));
    }
    QString columnName(qsizetype column) const {
        const QString name = hasHeader ? table.rows[0].value(column) : QString();
        return name.isEmpty() ? tr("Column {number}", {{"number", QString::number(column + 1)}}) : name;
    }
    QString sampleOf(qsizetype column) const {
        for (qsizetype row = hasHeader; row < std::min<qsizetype>(table.rows.size(), hasHeader + 3); ++row)
            if (const QString cell = table.rows[row].value(column); !cell.isEmpty()) return cell.simplified();
        return {};
    }
    QString warning() const {
        if (isStock())
            return stockMapping.contains(StockField::name) ? QString()
                                                           : tr("Choose which column holds the name.");
        const bool named =
            customerMapping.contains(CustomerField::name) || customerMapping.contains(CustomerField::company);
        return named ? QString() : tr("Choose which column holds the name or company.");
    }

    void setHeader(bool on) {
        hasHeader = on;
        guess();
        start(count());
    }
    void guess() {
        if (isStock())
            stockMapping = initialStockMapping(table.rows, hasHeader);
        else
            customerMapping = initialMapping(table.rows, hasHeader);
        columns.clear();
        for (qsizetype column = 0; column < std::max(stockMapping.size(), customerMapping.size()); ++column)
            if (std::ranges::any_of(table.rows,
                                    [&](const auto& row) { return !row.value(column).isEmpty(); }))
                columns << column;
    }
    void back() {
        loaded = false;
        error.clear();
        refresh();
    }

    // --- What comes of it? ---

    // Once for each choice; those made while it counts are counted together.
    Task<> count() {
        refresh();
        countAgain = true;
        if (std::exchange(counting, true)) co_return;
        while (std::exchange(countAgain, false)) outcome = co_await shown(build(table));
        counting = false;
        refresh();
    }

    Task<ImportOutcome> build(Table from) const {
        const auto make = [from = std::move(from), target = *target, header = hasHeader,
                           columns = customerMapping, stockColumns = stockMapping,
                           customers = store->customers, items = store->items, settings = store->settings] {
            ImportOutcome made{target};
            Fmt::with(settings, [&] {
                if (made.isStock())
                    made.stock = stockFromRows(from, stockColumns, items, header);
                else
                    made.customers = buildCustomers(from, columns, customers, header);
            });
            return made;
        };
        return inBackground(make);
    }
    template <class Work> static Task<std::invoke_result_t<Work&>> inBackground(Work work) {
        co_return co_await importing().run(std::move(work));
    }

    // Counted anew: other computers may have added some of it meanwhile.
    Task<> import() {
        busy = true;
        refresh();
        outcome = co_await shown(build(table));
        if (outcome->count() > 0) co_return leave(*outcome);
        busy = false;
        refresh();
    }

    Task<bool> mayLeave() {
        if (!loaded && pasted.isBlank()) co_return true;
        co_return co_await confirm({.title = tr("Discard what you typed?"),
                                    .message = tr("Nothing has been imported yet."),
                                    .confirmLabel = tr("Discard"),
                                    .destructive = true});
    }
    Task<> cancelled() {
        if (co_await shown(mayLeave())) leave();
    }

    const LeaveWith<ImportOutcome> leave;
    std::optional<ImportTarget> target;
    FieldText pasted;
    QString fileName, error;
    Table table;
    bool hasHeader = true;
    bool loaded = false, busy = false, counting = false, countAgain = false;
    QList<qsizetype> columns; // that hold something
    QList<CustomerField> customerMapping;
    QList<StockField> stockMapping;
    std::optional<ImportOutcome> outcome;
};

void addCustomers(const ImportResult& result) {
    edit([&](AppStore& shop) { shop.addCustomers(result.customers); });
    const double count = double(result.customers.size());
    const Params skipped{{"skipped", result.duplicates}};
    snack(result.duplicates ? trn(count, "Imported 1 customer, skipped {skipped} already in the app.",
                                  "Imported {n} customers, skipped {skipped} already in the app.", skipped)
                            : trn(count, "Imported 1 customer.", "Imported {n} customers."));
}

void addStock(const StockImport& result) {
    edit([&](AppStore& shop) { shop.addPriceItems(result.items); }, {.needs = Permission::prices});
    const double count = double(result.items.size());
    const int left = result.duplicates + result.skipped;
    snack(left ? trn(count, "Imported 1 item, skipped {skipped}.", "Imported {n} items, skipped {skipped}.",
                     {{"skipped", left}})
               : trn(count, "Imported 1 item.", "Imported {n} items."));
}

} // namespace

Task<> showImportWizard(std::optional<ImportTarget> target) {
    if (!mayChangeData()) co_return;
    if (target == ImportTarget::stock && !allowed(Permission::prices)) co_return;
    const auto outcome = co_await ask<ImportOutcome>(
        [target](const auto& leave) { return view<ImportWizard>(leave, target); });
    if (!outcome) co_return;
    outcome->isStock() ? addStock(outcome->stock) : addCustomers(outcome->customers);
}
