#pragma once

#include "l10n/l10n.h"
#include "ui/kit/choices.h"
#include "ui/kit/field.h"
#include "ui/kit/picker.h"
#include "ui/kit/switches.h"
#include "ui/shared/typed_values.h"
#include "util/errors.h"

#include <memory>

// A record while somebody edits it. Each control names its field once:
//     Form<Customer> form{*store->customer(id), [this] { refresh(); }};
//     form.input(tr("Phone"), &Customer::phone), form.picker(tr("Kind"), &Customer::kind, kinds)
// When the store changes, follow() the record: what nobody edits shows it as it is now. At the end saveTo()
// writes what was edited, and nothing else. For a record of the form's own, a line or a draft, take *form as
// it is.
template <class R> class Form {
public:
    // `changed` is told of every edit.
    explicit Form(const R& stored, std::function<void()> changed = nullptr)
        : changed(std::move(changed))
        , stored(stored)
        , now(stored) {}
    Form(const Form&) = delete;

    // The record as it stands there. Where a text is no number, its field is as stored.
    const R& operator*() const { return now; }
    const R* operator->() const { return &now; }

    // --- Controls ---

    // Texts, without blanks around them, and numbers. `clean` changes what was typed before it counts.
    using Clean = std::function<QString(QString)>;
    template <class T, class In> Field input(const QString& label, T In::*at, Clean clean = nullptr) {
        Bound& one = typed(at, std::move(clean));
        Field made = field(label, one.text);
        if (submit) made.onSubmit(submit);
        if (!one.problem.isEmpty()) made.error(one.problem);
        return made.onChange([this, &one](const QString& text) { take(one, text); });
    }
    // A number that is left empty for 0.
    template <class T, class In> Field numberOrNone(const QString& label, T In::*at) {
        Bound& one = bound(at);
        if (!one.show) {
            typed(at, [](const QString& text) { return text.isEmpty() ? QStringLiteral("0") : text; });
            one.show = [at](const R& from) { return from.*at == T() ? QString() : shownValue(from.*at); };
            one.text.set(one.show(now));
        }
        return input(label, at);
    }
    // One that can't stay empty.
    template <class T, class In> Field needed(const QString& label, T In::*at) {
        Bound& one = typed(at);
        one.needed = true;
        Field made = input(label, at);
        if (checked && one.text.isBlank()) made.error(tr("Required"));
        return made;
    }
    template <class T, class In> Press picker(const QString& label, T In::*at, Choices<T> choices) {
        return ::picker(label, now.*at, std::move(choices), setter(at));
    }
    template <class In> Press turn(const QString& label, const QString& explanation, bool In::*at) {
        return switchRow(label, explanation, now.*at, setter(at));
    }
    template <class In> Press tick(const QString& label, bool In::*at) {
        return checkBox(label, now.*at, setter(at));
    }
    // For every other control: segments(kinds, form->kind, form.setter(&Customer::kind))
    template <class T, class In> auto setter(T In::*at) {
        return [this, at](const T& value) { set(at, value); };
    }
    template <class T, class In> void set(T In::*at, const std::type_identity_t<T>& value) {
        Bound& one = bound(at);
        now.*at = value;
        somethingTyped |= bool(one.show);
        show(one);
        tell();
    }
    template <class T, class In> void focus(T In::*at) { typed(at).text.focus(); }

    // --- The record ---

    void follow(const R& record) {
        R next = record;
        for (const auto& one : all) {
            const bool isEdited = !one->same(now, stored);
            if (isEdited) one->copy(now, next);
            if (isEdited || !one->show || !one->problem.isEmpty()) continue;
            // Nothing is changed under the hands of somebody who types, also where each letter is stored at
            // once.
            if (!one->text.hasFocus()) one->isTyped = false;
            if (!one->isTyped) one->text.set(one->show(record));
        }
        now = std::move(next);
        stored = record;
    }
    // Changes several fields at once. For a record of the form's own: saveTo() writes what has a control.
    template <class Edit> void change(Edit edit) {
        const R before = now;
        edit(now);
        for (const auto& one : all)
            if (!one->same(now, before)) show(*one);
        tell();
    }
    // Everything is as stored again.
    void undo() {
        now = stored;
        for (const auto& one : all) show(*one);
    }

    // Whether it can be saved. Else the first field that can't be read, or is needed and empty, says so.
    bool check() {
        checked = true;
        const auto wrong = std::ranges::find_if(all, [](const auto& one) { return one->isWrong(); });
        if (changed) changed();
        if (wrong != all.end()) (*wrong)->text.focus();
        return wrong == all.end();
    }
    bool isSound() const {
        return std::ranges::none_of(all, [](const auto& one) { return one->isWrong(); });
    }
    // Throws where check() would have said no.
    void saveTo(R& record) const {
        for (const auto& one : all)
            if (one->isWrong())
                throw ShownError(one->problem.isEmpty() ? tr("Fill in the fields marked in red above first.")
                                                        : one->problem);
        saveReadableTo(record);
    }
    // For what is saved while it is typed.
    void saveReadableTo(R& record) const {
        for (const auto& one : all)
            if (!one->same(now, stored)) one->copy(now, record);
    }
    bool isEdited() const {
        return std::ranges::any_of(all, [this](const auto& one) { return !one->same(now, stored); });
    }
    bool hasTyped() const { return somethingTyped; } // also when it is as before again

    std::function<void()> changed;
    Action submit; // of all fields that are made from here on

private:
    struct Bound {
        const void* at;
        std::function<void(const R& from, R& to)> copy;
        std::function<bool(const R&, const R&)> same;
        // Of what is typed
        std::function<QString(const R&)> show = nullptr;
        std::function<QString(const QString&, R&)> read = nullptr; // gives what is wrong with it
        FieldText text = {};
        QString problem = {};
        bool needed = false, isTyped = false;
        bool isWrong() const { return text.isShown() && (!problem.isEmpty() || (needed && text.isBlank())); }
    };

    template <class T, class In> Bound& bound(T In::*at) {
        const void* place = &(now.*at);
        const auto known = std::ranges::find(all, place, [](const auto& one) { return one->at; });
        if (known != all.end()) return **known;
        all.push_back(
            std::make_unique<Bound>(Bound{.at = place,
                                          .copy = [at](const R& from, R& to) { to.*at = from.*at; },
                                          .same = [at](const R& a, const R& b) { return a.*at == b.*at; }}));
        return *all.back();
    }
    template <class T, class In> Bound& typed(T In::*at, Clean clean = nullptr) {
        Bound& one = bound(at);
        if (one.show) return one;
        one.show = [at](const R& from) { return shownValue(from.*at); };
        one.read = [at, clean](const QString& text, R& to) {
            return readValue(clean ? clean(text.trimmed()) : text.trimmed(), to.*at);
        };
        one.text.set(one.show(now));
        return one;
    }
    void take(Bound& one, const QString& text) {
        one.problem.clear();
        one.isTyped = true;
        one.copy(stored, now);
        // A number that is shown rounded stays exact when it is left as shown.
        if (text != one.show(stored)) one.problem = one.read(text, now), somethingTyped = true;
        tell();
    }
    void show(Bound& one) {
        one.problem.clear();
        if (one.show) one.text.set(one.show(now));
    }
    void tell() {
        if (changed) changed();
    }

    R stored, now;
    std::vector<std::unique_ptr<Bound>> all; // in the order in which they were named
    bool checked = false, somethingTyped = false;
};
