#pragma once

#include "models/choices.h"
#include "util/background.h"
#include "util/time.h"

#include <QRegularExpression>
#include <QTimer>
#include <functional>

class AppStore;

enum class AutoBackupResult { notDue, done, doneWithoutCopy, failed };

// Writes a backup a day or a week by itself, keeps the newest seven, and puts a second copy where the user
// wants one.
class AutoBackupRunner {
public:
    struct Places {
        std::function<QString()> backups; // made when it is missing
        std::function<QString()> copies;  // of this computer; empty: no second copies
    };
    AutoBackupRunner(AppStore& store, Places places);

    void start();
    void stop();
    Task<AutoBackupResult> runIfDue();
    bool isDue(Time now) const;
    bool wantsCopies() const { return !copiesFolder().isEmpty(); }

    QString label() const;
    static QString deviceLabel(const QString& deviceId);
    static QString fileNameFor(Time day);
    static QString copyFileNameFor(Time day, const QString& label);

private:
    Task<bool> writeBackup(Time now); // whether the second copy is there, if one is wanted
    QString copiesFolder() const;     // empty: no second copies
    AppStore& store;
    Places places;
    QTimer first, hourly;
    bool running = false;
    Background background; // last: ends before the rest goes
};
