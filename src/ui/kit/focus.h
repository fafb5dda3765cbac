#pragma once

#include "ui/kit/element.h"

#include <functional>

class QWidget;

// What a screen holds to move the keyboard to a control or an area, and to know whether it is there.
class Focus {
public:
    Focus();
    void take() const; // also when the control is yet to stand
    bool isHere() const;
    void press() const; // the control, as if it were clicked

    // For the kit: the widget that stands for it now.
    void standsAt(QWidget* widget) const;

private:
    struct State;
    std::shared_ptr<State> state;
};

// The keyboard is on a page as a whole, as when that has just opened, and on none of its controls.
bool keyboardIsOnPage();

struct FocusAreaSpec : Spec {
    Element child;
    Focus focus;
    QString secret;
    std::function<void(bool)> shown;
    std::unique_ptr<Node> create() const override;
};

// An area that holds the keyboard as a whole, such as a list that is walked with the arrows. Its keys are
// those of withKeys(), asked while `focus` is here.
class FocusArea : public Made<FocusArea, FocusAreaSpec> {
public:
    FocusArea(const Focus& focus, Element child) { data().focus = focus, data().child = std::move(child); }
    // What is typed here, such as a "PIN", is for no ears: a screen reader keeps silent.
    FocusArea& secret(const QString& what) {
        return set([&] { data().secret = what; });
    }
    // In place of the ring around the area: told whether the focus is there and needs to be seen.
    FocusArea& onFocus(std::function<void(bool)> v) {
        return set([&] { data().shown = std::move(v); });
    }
};
inline FocusArea focusArea(const Focus& focus, Element child) { return {focus, std::move(child)}; }
