#pragma once

#include "data/edit.h"
#include "ui/frame/data_lock.h"
#include "ui/kit/field.h"
#include "ui/kit/labels.h"
#include "ui/kit/page_parts.h"
#include "ui/kit/panel.h"
#include "ui/kit/picker.h"
#include "ui/kit/switches.h"
#include "ui/kit/view.h"

// What the panels of the settings page are made of. Every control writes its setting as soon as it changes;
// there is nothing to save.

template <class Change> void changeSettings(Change change, EditOptions options = {}) {
    edit([&](AppStore& shop) { change(shop.settings); }, options);
}

// A field that hands on its text, without blanks around it, on every change.
template <class Change> Field settingField(const QString& label, const FieldText& text, Change change) {
    return field(label, text).onChange([change](const QString& typed) {
        changeSettings([&](AppSettings& settings) { change(settings, typed.trimmed()); });
    });
}
// One that writes a text of the settings as it is.
inline Field settingField(const QString& label, const FieldText& text, QString AppSettings::*setting) {
    return settingField(label, text, [setting](AppSettings& s, const QString& typed) { s.*setting = typed; });
}

inline Press settingSwitch(const QString& label, const QString& explanation, bool AppSettings::*setting) {
    return switchRow(label, explanation, store->settings.*setting,
                     [setting](bool on) { changeSettings([&](AppSettings& s) { s.*setting = on; }); });
}

template <class V> Press settingPicker(const QString& label, Choices<V> choices, V AppSettings::*setting) {
    return picker(label, store->settings.*setting, std::move(choices), [setting](const V& chosen) {
        if (store->settings.*setting != chosen) changeSettings([&](AppSettings& s) { s.*setting = chosen; });
    });
}

inline Element settingsPanel(const QString& title, Elements rows, Element trailing = {}) {
    return panel(column({sectionTitle(title, std::move(trailing)), column(std::move(rows)).gap(16)}));
}
inline Text note(const QString& words) { return text(words).font(12).color(theme::secondary); }
