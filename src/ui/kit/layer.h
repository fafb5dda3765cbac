#pragma once

#include "ui/kit/element.h"
#include "util/task.h"

#include <QPoint>
#include <QPointer>
#include <QWidget>
#include <functional>
#include <memory>
#include <optional>

class Layer;

// What a page, dialog or menu holds to close itself. It may outlive its layer.
class Leave {
public:
    Leave() = default;
    explicit Leave(std::weak_ptr<Layer*> layer)
        : layer(std::move(layer)) {}
    void operator()() const;

    // Asked before Escape or a click beside the dialog closes it: false stays.
    void ask(std::function<Task<bool>()> mayLeave) const;

private:
    std::weak_ptr<Layer*> layer;
};

// The same, with an answer for who opened it.
template <class T> class LeaveWith {
public:
    LeaveWith(Leave leave, Answer<std::optional<T>> answer)
        : leave(std::move(leave))
        , answer(std::move(answer)) {}
    void operator()(T value) const {
        answer.give(std::move(value));
        leave();
    }
    void operator()() const { leave(); }
    void ask(std::function<Task<bool>()> mayLeave) const { leave.ask(std::move(mayLeave)); }

private:
    Leave leave;
    Answer<std::optional<T>> answer;
};

enum class LayerKind {
    page,   // fills the window, with the background of its own
    dialog, // in the middle, over a veil; Escape and a click beside it leave
    drawer, // at the left edge, as high as the window; Escape and a click beside it leave
    menu,   // beside what it was opened from; any click elsewhere leaves
    note,   // a short message at the bottom; takes no focus and covers nothing
    list,   // below the field that somebody types in, which keeps the focus
    tip,    // beside what it explains, as long as the mouse rests there
    cover,  // above everything until it is taken away; what lies beneath can be neither seen nor reached
};

struct LayerOptions {
    LayerKind kind = LayerKind::dialog;
    QPointer<QWidget> anchor = {}; // a menu hangs from this
    std::optional<QPoint> at = {}; // or opens at this point of the window
    std::function<void()> closed;  // afterwards, however it was left
    bool escapeLeaves = true;
    bool lasting = false;    // a note that lies beneath what opens after it
    bool high = false;       // a dialog that grows while one types stays at the top
    bool inBar = false;      // a menu that makes way for that of a neighbour of its anchor
    bool aboveCover = false; // a question about the whole program, such as quitting
};
Leave openLayer(std::function<Element(Leave)> content, LayerOptions options);

// Opens a page or dialog and waits for its answer; none when it was left without one.
//     co_await shown(ask<Customer>([](auto leave) { return view<CustomerDialog>(leave); }))
template <class T, class Make> Task<std::optional<T>> ask(Make make, LayerOptions options = {}) {
    // Only the layer can answer: when it goes with its window, the flow ends.
    const auto open = [&]() -> typename Answer<std::optional<T>>::Wait {
        const Answer<std::optional<T>> answer;
        options.closed = [answer, closed = std::move(options.closed)] {
            answer.give(std::nullopt);
            if (closed) closed();
        };
        openLayer([&](Leave leave) { return Element(make(LeaveWith<T>(leave, answer))); },
                  std::move(options));
        return answer;
    };
    auto answer = open();
    co_return co_await answer;
}
