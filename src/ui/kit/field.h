#pragma once

#include "ui/kit/box.h"

class FieldNode;

// What stands in a text field, held by the screen. Typing changes it and nothing but set() overwrites it, so
// no refresh ever touches what somebody is typing.
class FieldText {
public:
    FieldText(const QString& text = {});
    const QString& text() const;
    QString trimmed() const { return text().trimmed(); }
    bool isBlank() const { return trimmed().isEmpty(); }
    void set(const QString& text);
    void clear() { set({}); }
    void focus(bool selectAll = false) const;
    bool hasFocus() const;
    bool isShown() const { return state->node; } // in a field

    // What it is shared by: the field that stands on the screen, and whoever holds the text.
    struct State {
        QString text;
        FieldNode* node = nullptr;
        bool focusWanted = false, selectWanted = false;
    };

private:
    friend class FieldNode;
    std::shared_ptr<State> state;
};

struct FieldSpec : Spec {
    FieldText text;
    QString label, hint, icon, help, error, spoken;
    Element trailing;
    int lines = 1, maxLines = 1, digits = 0;
    bool secret = false, enabled = true, autofocus = false, capitals = false, large = false;
    Qt::Alignment align = Qt::AlignLeft;
    std::function<void(const QString&)> changed;
    Action submit;
    int kind() const override { return maxLines > 1; }
    std::unique_ptr<Node> create() const override;
};

class Field : public Made<Field, FieldSpec> {
public:
    Field(const QString& label, const FieldText& text) { data().label = label, data().text = text; }
    Field& hint(const QString& v) {
        return set([&] { data().hint = v; });
    }
    Field& icon(const QString& v) {
        return set([&] { data().icon = v; });
    }
    // Its name for screen readers, where a label would say again what stands beside it.
    Field& spoken(const QString& v) {
        return set([&] { data().spoken = v; });
    }
    // Stands below the field; an error takes its place.
    Field& help(const QString& v) {
        return set([&] { data().help = v; });
    }
    Field& error(const QString& v) {
        return set([&] { data().error = v; });
    }
    Field& trailing(Element v) {
        return set([&] { data().trailing = std::move(v); });
    }
    // So many lines high, growing with the text up to the second number.
    Field& lines(int few, int most = 0) {
        return set([&] { data().lines = few, data().maxLines = std::max(few, most); });
    }
    Field& secret(bool v = true) {
        return set([&] { data().secret = v; });
    }
    // Takes digits alone, at most so many.
    Field& digits(int atMost) {
        return set([&] { data().digits = atMost; });
    }
    // Each word that is typed begins with a capital; what is corrected afterwards stays.
    Field& capitals() {
        return set([&] { data().capitals = true; });
    }
    // For the one figure that a dialog is about.
    Field& large() {
        return set([&] { data().large = true; });
    }
    Field& enabled(bool v) {
        return set([&] { data().enabled = v; });
    }
    Field& autofocus(bool v = true) {
        return set([&] { data().autofocus = v; });
    }
    Field& align(Qt::Alignment v) {
        return set([&] { data().align = v; });
    }
    // Each one that is given is told, in this order.
    Field& onChange(std::function<void(const QString&)> v) {
        return set([&] {
            if (!data().changed) return void(data().changed = std::move(v));
            data().changed = [first = std::move(data().changed), v = std::move(v)](const QString& typed) {
                first(typed), v(typed);
            };
        });
    }
    template <class F> Field& onSubmit(F f) {
        return set([&] { data().submit = action(std::move(f)); });
    }
};
inline Field field(const QString& label, const FieldText& text) { return {label, text}; }
