#include "ui/shop/ui_prefs.h"
#include "models/fields.h"
#include "ui/kit/flow.h"
#include "util/files.h"

template <class V> void UiPrefs::Values::fields(V& v) {
    v("sidebarHidden", sidebarHidden);
    v("detailsHidden", detailsHidden);
    v("backupCopyDir", backupCopyDir, writtenWhenSet);
}

UiPrefs& uiPrefs() {
    static UiPrefs prefs;
    return prefs;
}

void UiPrefs::load(const QString& folder) {
    file = folder + "/ui_prefs.json";
    values = {};
    try {
        values = readRecord<Values>(readFile(file).toStdString());
    } catch (const std::exception&) {
    }
    changed.notify();
}

void UiPrefs::setSidebarHidden(bool hidden) {
    values.sidebarHidden = hidden;
    save();
}
void UiPrefs::setDetailsHidden(bool hidden) {
    values.detailsHidden = hidden;
    save();
}
void UiPrefs::setBackupCopyDir(const QString& folder) {
    values.backupCopyDir = folder.trimmed();
    save();
}

static Task<> writeInTurn(Background& writing, QString file, QByteArray text) {
    try {
        co_await writing.run([=] { replaceFile(file, file + ".tmp", text); });
    } catch (const std::exception&) {
        // The next change writes the whole again.
    }
}

void UiPrefs::save() {
    changed.notify();
    if (!file.isEmpty())
        startFlow(writeInTurn(writing, file, QByteArray::fromStdString(writeRecord(values))));
}
