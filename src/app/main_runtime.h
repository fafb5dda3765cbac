#pragma once

#include <QMenu>
#include <QObject>
#include <QSystemTrayIcon>
#include <QTimer>
#include <functional>
#include <memory>
#include <optional>

// Keeps the shop's main computer there for the others: with its window closed, and after the computer was
// started again. A sign among the desktop's own shows that it runs, and brings the window back.
class MainRuntime : public QObject {
public:
    struct Doors {
        std::function<void()> open, quit;
        std::function<void()> failed; // told once: this desktop has no place for the sign
    };
    explicit MainRuntime(Doors doors);

    struct Wanted {
        bool main = false; // this is the shop's main computer
        size_t devices = 0;
        bool startWithComputer = true;
    };
    void follow(const Wanted& now);

    bool isMain() const { return wanted.main; }
    bool outlivesWindow() const;

private:
    void apply();
    bool showSign();
    void setLoginItem(bool on);

    const Doors doors;
    Wanted wanted;
    struct Sign {
        QMenu menu;
        QSystemTrayIcon icon;
    };
    std::unique_ptr<Sign> sign;
    std::optional<bool> loginItem; // as it was last set
    bool wasMain = false, failureTold = false;
    QTimer retry;
};
