#include "data/demo_data.h"
#include "data/exchange/spreadsheets.h"
#include "data/folders.h"
#include "ui/documents/reports.h"
#include "ui/kit/controls.h"
#include "ui/kit/messages.h"
#include "ui/kit/selectable.h"
#include "ui/settings/editing.h"
#include "ui/settings/panels.h"
#include "ui/settings/restore_backup.h"
#include "ui/shop/open.h"
#include "ui/shop/shop_network.h"

#include <QFileInfo>

namespace {

Task<> exportSpreadsheets() {
    static Background writing(1);
    try {
        const auto write = [shop = shopForSpreadsheets(*store)] {
            return writeSpreadsheets(shop, exportsFolder());
        };
        const QStringList paths = co_await writing.run(write);
        snack(trn(double(paths.size()), "Saved 1 spreadsheet file in {path}",
                  "Saved {n} spreadsheet files in {path}", {{"path", QFileInfo(paths[0]).path()}}));
        co_await handOver(paths);
    } catch (const std::exception&) {
        snack(tr("Export failed: {error}", {{"error", friendlyError(std::current_exception())}}));
    }
}

void addSampleData() {
    edit([](AppStore& shop) { loadDemoData(shop); });
    snack(tr("Sample data added"));
}

Task<> removeSampleData() {
    if (!isMainComputer()) co_return;
    const bool sure =
        co_await confirm({.title = tr("Remove the sample data?"),
                          .message = tr("The sample customers, devices, jobs and sales are removed. "
                                        "Everything you entered yourself stays."),
                          .confirmLabel = tr("Remove"),
                          .destructive = true});
    if (!sure) co_return;
    edit([](AppStore& shop) { shop.removeDemoData(); });
    snack(tr("Sample data removed"));
}

class DataPanel : public View {
public:
    DataPanel() { follow(*store); }

private:
    Element build() override {
        const QString about = tr(
            "Everything is stored locally on this device. A backup is one zip file with all data, photos and "
            "signatures, saved in Documents › Quelmo › Backups. Export one regularly and keep a copy "
            "elsewhere. "
            "Spreadsheet export gives your accountant customers, jobs, payments and the price list as CSV "
            "files.");
        return settingsPanel(tr("Data"), {note(about),
                                          selectable(tr("Data file: {path}", {{"path", store->dataPath()}}))
                                              .font(12)
                                              .color(theme::secondary),
                                          wrap(buttons())});
    }

    // Restoring and erasing are an owner's.
    static Elements buttons() {
        const bool owner = store->isOwner();
        return {
            filledButton(
                tr("Export backup"), [] { return backupNow(); }, "save_alt"),
            when(owner,
                 [] {
                     return outlinedButton(tr("Restore backup"), restoreBackup, "settings_backup_restore");
                 }),
            outlinedButton(tr("Export spreadsheets"), exportSpreadsheets, "table_chart"),
            outlinedButton(tr("Import customers"), importCustomers, "group_add"),
            store->hasDemoData()
                ? outlinedButton(tr("Remove sample data"), removeSampleData, "playlist_remove")
                : outlinedButton(tr("Add sample data"), addSampleData, "playlist_add"),
            when(owner, [] { return riskyButton(tr("Erase all data"), eraseAllData, "delete_outline"); })};
    }
};

} // namespace

Element dataPanel() { return view<DataPanel>(); }
