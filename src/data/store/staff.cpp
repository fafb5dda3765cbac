#include "data/secrets.h"
#include "data/store.h"

#include <cmath>

using std::chrono::seconds;

namespace {
const QString recoveryKey = QChar(0) + QStringLiteral("recovery"); // no name can be typed like this

seconds waitAfterWrongPin(int wrong) {
    if (wrong < 3) return {};
    return seconds(std::min(1 << std::min(wrong - 2, 9), 300));
}

seconds waitAfterWrongCode(int wrong) { return seconds(wrong < 3 ? 0 : (wrong - 2) * 30); }
} // namespace

bool AppStore::lockEnabled() const {
    return settings.staffLock &&
           std::any_of(settings.staff.begin(), settings.staff.end(), [](const auto& entry) {
               return entry.second.owner && !entry.second.pinHash.isEmpty();
           });
}

const StaffProfile* AppStore::profileOf(const std::optional<QString>& name) const {
    return name ? settings.staff.find(*name) : nullptr;
}

bool AppStore::can(Permission permission) const {
    if (!lockEnabled()) return true;
    const StaffProfile* profile = profileOf(signedIn);
    return profile && (profile->owner || profile->permissions.contains(permission));
}

bool AppStore::isOwner() const {
    if (!lockEnabled()) return true;
    const StaffProfile* profile = profileOf(signedIn);
    return profile && profile->owner;
}

QString AppStore::defaultTechnicianNow() const {
    return signedIn && settings.technicians.contains(*signedIn) ? *signedIn : settings.defaultTechnician;
}

Task<bool> AppStore::signIn(QString name, QString pin) {
    const bool right = co_await checkPin(name, pin);
    if (!right) co_return false;
    signedIn = name;
    log(tr("{name} signed in", {{"name", name}}));
    saveQuietly();
    co_return true;
}

void AppStore::signOut() {
    if (!signedIn) return;
    log(tr("{name} signed out", {{"name", *signedIn}}));
    signedIn.reset();
    saveQuietly();
}

Time::Span AppStore::waitOf(const QString& key) const {
    const auto blockedUntil = tries.value(key).blockedUntil;
    return blockedUntil ? std::max(*blockedUntil - Time::now(), Time::Span::zero()) : Time::Span::zero();
}

// A try counts as wrong until it has proved right: many tries at once are no way around the waits.
void AppStore::countTry(const QString& key, std::chrono::seconds (*waitAfter)(int)) {
    Tries& counted = tries[key];
    const seconds wait = waitAfter(++counted.wrong);
    if (wait.count()) counted.blockedUntil = Time::now() + wait;
}

Time::Span AppStore::pinWait(const QString& name) const { return waitOf(name); }
Time::Span AppStore::recoveryWait() const { return waitOf(recoveryKey); }

Task<bool> AppStore::checkPin(QString name, QString pin) {
    const StaffProfile* profile = profileOf(name);
    if (!profile || profile->pinHash.isEmpty() || pinWait(name).count()) co_return false;
    countTry(name, waitAfterWrongPin);
    struct Check {
        bool right = false;
        QString newHash; // in place of one of the older form
    };
    const QString hash = profile->pinHash;
    const auto check = [hash, salt = profile->salt, pin]() -> Check {
        if (!pinFits(hash, salt, pin)) return {};
        return {true, isOldPinHash(hash) ? hashPin(salt, pin) : QString()};
    };
    const Check checked = co_await background.run(check);
    if (!checked.right) co_return false;
    tries.remove(name);
    // The PIN may have been changed meanwhile.
    if (!checked.newHash.isEmpty() && settings.staff.value(name).pinHash == hash && !readOnly()) {
        const Edit edit(*this);
        settings.staff[name].pinHash = checked.newHash;
    }
    co_return true;
}

Task<> AppStore::setPin(QString name, QString pin) {
    QString salt, hash;
    if (!pin.isEmpty()) {
        salt = newSalt();
        const auto make = [salt, pin] { return hashPin(salt, pin); };
        hash = co_await background.run(make);
    }
    const Edit edit(*this);
    StaffProfile& profile = settings.staff[name];
    profile.salt = salt;
    profile.pinHash = hash;
    log(pin.isEmpty() ? tr("PIN removed for {name}", {{"name", name}})
                      : tr("PIN set for {name}", {{"name", name}}));
}

Task<QString> AppStore::createRecoveryCode() {
    const QString code = randomSymbols(12), salt = newSalt();
    const auto make = [salt, code] { return hashPin(salt, code); };
    const QString hash = co_await background.run(make);
    const Edit edit(*this, {.quietly = true});
    settings.recoverySalt = salt;
    settings.recoveryHash = hash;
    log(tr("Recovery code created"));
    co_return inGroups(code);
}

Task<bool> AppStore::checkRecoveryCode(QString typed) {
    if (settings.recoveryHash.isEmpty() || recoveryWait().count()) co_return false;
    countTry(recoveryKey, waitAfterWrongCode);
    const auto check = [hash = settings.recoveryHash, salt = settings.recoverySalt, code = plainCode(typed)] {
        return pinFits(hash, salt, code);
    };
    const bool right = co_await background.run(check);
    if (right) tries.remove(recoveryKey);
    co_return right;
}
