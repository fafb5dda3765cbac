#pragma once

#include "ui/kit/box.h"

// Things that are on or off. The whole row can be pressed.

// The box alone, for rows that can be pressed as a whole.
Element checkMark(bool on);

// Both may have a second line that explains them.
Press checkBoxLook(const QString& label, const QString& explanation, bool on);
template <class F> Press checkBox(const QString& label, bool on, F change) {
    return checkBoxLook(label, {}, on).onTap([change, on] { return change(!on); });
}
template <class F> Press checkBox(const QString& label, const QString& explanation, bool on, F change) {
    return checkBoxLook(label, explanation, on).onTap([change, on] { return change(!on); });
}

// A switch at the end of its text.
Press switchLook(const QString& label, const QString& explanation, bool on);
template <class F> Press switchRow(const QString& label, bool on, F change) {
    return switchLook(label, {}, on).onTap([change, on] { return change(!on); });
}
template <class F> Press switchRow(const QString& label, const QString& explanation, bool on, F change) {
    return switchLook(label, explanation, on).onTap([change, on] { return change(!on); });
}
