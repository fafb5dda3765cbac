#pragma once

#include "ui/kit/choices.h"

// A labelled frame with the present value, which opens a menu of all. A value that isn't among the choices
// shows an empty frame.
//     picker(tr("Technician"), name, Choices<QString>{{"Anna", "Anna"}, …}, [this](QString v) { … })
Press pickerLook(const QString& label, Options options);
template <class V, class F>
Press picker(const QString& label, const std::type_identity_t<V>& current, Choices<V> choices, F change) {
    return pickerLook(label, optionsOf(std::move(choices), V(current), std::move(change)));
}

// The frame alone, for other things that are chosen elsewhere, such as a date.
Press valueFrame(const QString& label, const QString& value, const QString& icon);
