#pragma once

#include "ui/kit/box.h"
#include "ui/kit/layout.h"
#include "ui/kit/text.h"

// A filled button for the one thing to do next, outlined ones beside it, plain ones for what leads away, a
// red one for what can't be undone. A soft one is the main thing to do with one row of several; a risky one
// leads to a question with a red one.
enum class ButtonStyle { filled, soft, outlined, plain, danger, risky };

// In place of a button's icon: what it started still goes on.
constexpr char working[] = "working";

Press buttonLook(ButtonStyle style, const QString& label, const QString& icon);

template <class F> Press filledButton(const QString& label, F tap, const QString& icon = {}) {
    return buttonLook(ButtonStyle::filled, label, icon).onTap(std::move(tap));
}
template <class F> Press softButton(const QString& label, F tap, const QString& icon = {}) {
    return buttonLook(ButtonStyle::soft, label, icon).onTap(std::move(tap));
}
template <class F> Press outlinedButton(const QString& label, F tap, const QString& icon = {}) {
    return buttonLook(ButtonStyle::outlined, label, icon).onTap(std::move(tap));
}
template <class F> Press textButton(const QString& label, F tap, const QString& icon = {}) {
    return buttonLook(ButtonStyle::plain, label, icon).onTap(std::move(tap));
}
template <class F> Press dangerButton(const QString& label, F tap, const QString& icon = {}) {
    return buttonLook(ButtonStyle::danger, label, icon).onTap(std::move(tap));
}
template <class F> Press riskyButton(const QString& label, F tap, const QString& icon = {}) {
    return buttonLook(ButtonStyle::risky, label, icon).onTap(std::move(tap));
}

// A plain button at the end of a row: its words end where the row does.
inline Press flush(Press button) { return button.padding(0, 0).minWidth(0).reach(12); }

// A round button with an icon alone; the tip says what it does.
Press iconButtonLook(const QString& icon, const QString& tip, QRgb color);
template <class F>
Press iconButton(const QString& icon, const QString& tip, F tap, QRgb color = theme::white) {
    return iconButtonLook(icon, tip, color).onTap(std::move(tap));
}
