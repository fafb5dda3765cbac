#pragma once

#include "util/background.h"
#include "util/notifier.h"

#include <QString>

// Choices that belong to this computer rather than to the shop.
class UiPrefs {
public:
    bool sidebarHidden() const { return values.sidebarHidden; }
    bool detailsHidden() const { return values.detailsHidden; }
    QString backupCopyDir() const { return values.backupCopyDir; } // empty: no second copies

    void load(const QString& folder); // never fails: what can't be read counts as not chosen
    void setSidebarHidden(bool hidden);
    void setDetailsHidden(bool hidden);
    void setBackupCopyDir(const QString& folder);
    [[nodiscard]] Notifier::Subscription listen(std::function<void()> action) {
        return changed.listen(std::move(action));
    }

    struct Values {
        bool sidebarHidden = false, detailsHidden = false;
        QString backupCopyDir;
        template <class V> void fields(V& v);
    };

private:
    void save();
    Values values;
    QString file;
    Notifier changed;
    Background writing{1}; // one after another, in the order of the changes
};

UiPrefs& uiPrefs();
