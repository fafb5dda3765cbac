#pragma once

#include "ui/kit/element.h"

class QWidget;

// What a screen holds to move the keyboard to a control or an area, and to know whether it is there.
class Focus {
public:
    Focus();
    void take() const; // also when the control is yet to stand
    bool isHere() const;

    // For the kit: the widget that stands for it now.
    void standsAt(QWidget* widget) const;

private:
    struct State;
    std::shared_ptr<State> state;
};

struct FocusAreaSpec : Spec {
    Element child;
    Focus focus;
    std::unique_ptr<Node> create() const override;
};

// An area that holds the keyboard as a whole, such as a list that is walked with the arrows. Its keys are
// those of withKeys(), asked while `focus` is here.
class FocusArea : public Made<FocusArea, FocusAreaSpec> {
public:
    FocusArea(const Focus& focus, Element child) { data().focus = focus, data().child = std::move(child); }
};
inline FocusArea focusArea(const Focus& focus, Element child) { return {focus, std::move(child)}; }
