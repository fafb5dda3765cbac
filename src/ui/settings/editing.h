#pragma once

#include "data/edit.h"
#include "ui/kit/labels.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/panel.h"
#include "ui/kit/view.h"
#include "ui/shared/form.h"
#include "ui/shop/allowed.h"

// What the panels of the settings page are made of.

template <class Change> void changeSettings(Change change, EditOptions options = {}) {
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

private:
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

inline Element settingsPanel(const QString& title, Elements rows, Element trailing = {}) {
    return panel(column({sectionTitle(title, std::move(trailing)), column(std::move(rows)).gap(16)}));
}
inline Text note(const QString& words) { return text(words).font(12).color(theme::secondary); }
