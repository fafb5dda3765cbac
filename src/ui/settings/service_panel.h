#pragma once

#include "ui/kit/controls.h"
#include "ui/kit/messages.h"
#include "ui/settings/editing.h"

// A panel for an account with an outside service, which can be tried out.
class ServicePanel : public SettingsView {
protected:
    template <class F> Element testButton(const QString& label, const QString& icon, bool possible, F test) {
        return outlinedButton(label, test, isTesting ? QString(working) : icon)
            .enabled(possible && !isTesting);
    }
    template <class T> Task<> tryOut(Task<T> attempt, QString success) {
        isTesting = true;
        forget();
        try {
            co_await shown(std::move(attempt));
            result = success, worked = true;
        } catch (const Gone&) {
            throw;
        } catch (...) {
            result = friendlyError(std::current_exception()), worked = false;
        }
        isTesting = false;
        refresh();
    }
    Element outcome() const {
        if (result.isEmpty()) return {};
        return (worked ? text(result).color(theme::good) : problem(result).color(theme::warning)).font(12.5);
    }

    // For a field whose change makes the last result worthless.
    Field tested(Field field) {
        return field.onChange([this](const QString&) { forget(); });
    }
    void forget() {
        result.clear();
        refresh();
    }

private:
    QString result;
    bool worked = false, isTesting = false;
};
