#pragma once

#include "data/edit.h"
#include "models/format.h"
#include "ui/kit/labels.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/panel.h"
#include "ui/kit/view.h"
#include "ui/shared/form.h"
#include "ui/shop/allowed.h"

#include <cmath>
#include <map>

// What the panels of the settings page are made of.

template <class Change> void changeSettings(Change change, EditOptions options = {}) {
    // From other computers the main one takes settings only when an owner changed them.
    if (store->memberClient && !store->isOwner())
        throw ShopError(tr("This is done on the shop's main computer."));
    edit([&](AppStore& shop) { change(shop.settings); }, options);
}

// A panel whose controls write their setting as soon as it changes; there is nothing to save.
class SettingsView : public View {
protected:
    SettingsView() {
        follow(*store, [this] {
            form.follow(store->settings);
            refresh();
        });
    }
    Form<AppSettings> form{store->settings, [this] { save(); }};

    // A text that counts as typed, with the blanks around it; or that is written in one way and kept in
    // another.
    using Writing = std::function<QString(const QString&)>;
    static QString asTyped(const QString& text) { return text; }
    Field exactInput(const QString& label, QString AppSettings::*at, Writing shown = asTyped,
                     Writing kept = asTyped) {
        FieldText& text = exactTexts[&(store->settings.*at)];
        if (!text.hasFocus()) text.set(shown(store->settings.*at));
        return field(label, text).onChange([=](const QString& typed) mutable {
            try {
                changeSettings([&](AppSettings& settings) { settings.*at = kept(typed); });
            } catch (...) {
                text.set(shown(store->settings.*at));
                throw;
            }
        });
    }

    // Two series with one prefix would give documents the same numbers: the one from before stays then.
    Field prefixInput(const QString& label, QString AppSettings::*at) {
        const QString& now = store->settings.*at;
        const FieldText& text = exactTexts[&now];
        if (!text.hasFocus()) prefixes[&now] = now;
        const auto kept = [at, before = prefixes[&now]](const QString& typed) {
            return store->settings.isPrefixTaken(at, typed) ? before : typed.trimmed();
        };
        const bool isTaken = store->settings.isPrefixTaken(at, text.hasFocus() ? text.text() : now);
        return exactInput(label, at, asTyped, kept)
            .onChange([this](auto&) { refresh(); })
            .error(isTaken ? tr("Another number series has this prefix") : QString());
    }

private:
    std::map<const QString*, FieldText> exactTexts;
    std::map<const QString*, QString> prefixes; // before somebody typed
    void save() {
        refresh();
        if (!form.isEdited()) return;
        try {
            changeSettings([this](AppSettings& settings) { form.saveReadableTo(settings); });
        } catch (...) {
            form.undo(); // it isn't stored, so it doesn't stand there
            throw;
        }
    }
};

// Days are whole, and an empty field means none.
inline QString wholeDays(const QString& typed) {
    const auto days = typed.isEmpty() ? 0 : readNum(typed);
    return days ? QString::number(std::round(*days), 'f', 0) : typed;
}

inline Element settingsPanel(const QString& title, Elements rows, Element trailing = {}) {
    return panel(column({sectionTitle(title, std::move(trailing)), column(std::move(rows)).gap(16)}));
}
inline Text note(const QString& words) { return text(words).font(12).color(theme::secondary); }
// For pairs whose labels need more room.
constexpr PairShape longLabels{.from = 640};
// A control that is as wide as one of a pair.
inline Element halfWidth(Element control) { return pairOf(std::move(control), {}, {.below = 0}); }
