#pragma once

#include "ui/kit/field.h"
#include "ui/kit/focus.h"
#include "ui/kit/view.h"

#include <QStringList>
#include <optional>

// Lies over the whole window until somebody has signed in with their PIN, or has turned the lock off with the
// shop's recovery code.
class LockScreen : public View {
public:
    LockScreen();

private:
    Element build() override;
    Element people();
    Element pinPad();
    Element key(const QString& label, const QString& icon, std::function<void()> act);
    Element recovery();

    void choose(const QString& name);
    void addDigit(const QString& typed);
    void removeDigit();
    void forgot();
    void leaveRecovery();
    Task<> signIn();
    Task<> recover();

    std::optional<QString> person; // whose PIN is being typed
    QString pin, error;
    bool busy = false;
    bool recovering = false; // asks for the recovery code instead
    FieldText code;
    QString notice; // below "Forgot your PIN?"
    Focus keyboard;
    bool ringed = false; // its focus needs to be seen
};
