#pragma once

#include "ui/kit/element.h"
#include "ui/kit/flow.h"
#include "util/notifier.h"

#include <functional>
#include <memory>

class ViewNode;

// A piece of a screen that has a state of its own. build() says what should stand there for the present
// state; refresh() asks for that again, once per turn of the event loop however often it is called.
class View {
public:
    View() = default;
    virtual ~View();
    View(const View&) = delete;

    virtual Element build() = 0;
    void refresh();

    // The width of the window that it stands in, and the one threshold between the wide and the narrow
    // layout.
    int windowWidth() const;
    int windowHeight() const;
    bool isWide() const { return windowWidth() >= 900; }
    bool isSeen() const;                                   // not while another page covers it
    int pagePadding() const { return isWide() ? 28 : 16; } // around a page's content

protected:
    // Refreshes whenever the notifier, or whatever else can be listened to, tells of a change, for as long as
    // the view stands.
    template <class Source> void follow(Source& source) {
        follow(source, [this] { refresh(); });
    }
    template <class Source> void follow(Source& source, std::function<void()> action) {
        followed.push_back(source.listen(std::move(action)));
    }

    // Runs a flow that waits. It ends with the view; any other error is shown as a short message.
    void start(Task<> flow);
    template <class F>
    requires std::is_invocable_r_v<Task<>, F>
    void start(F flow) { start(kept(std::move(flow))); }

    // co_await shown(...): goes on only while this view still stands.
    template <class T> Task<T> shown(Task<T> wait) { return guarded<T>(std::move(wait), standing); }
    template <class T> Task<T> shown(Answer<T> answer) {
        return guarded<T>(typename Answer<T>::Wait(answer), standing);
    }

private:
    friend class ViewNode;
    friend class Refresher;
    static void tellProblem(); // within a catch
    template <class T, class Wait> static Task<T> guarded(Wait wait, std::weak_ptr<bool> standing) {
        try {
            if constexpr (std::is_void_v<T>) {
                co_await wait;
                if (!standing.expired()) co_return;
            } else {
                T result = co_await wait;
                if (!standing.expired()) co_return result;
            }
        } catch (...) {
            if (!standing.expired()) throw;
            tellProblem(); // now: the flow may catch it, and use the view for that
        }
        throw Gone();
    }

    std::shared_ptr<bool> standing = std::make_shared<bool>(true);
    ViewNode* node = nullptr;
    std::vector<Notifier::Subscription> followed;
};

struct ViewSpec : Spec {
    std::function<std::unique_ptr<View>()> make;
    std::function<void(View&)> renew;
    const void* type = nullptr;
    std::unique_ptr<Node> create() const override;
};

// Places a view in a tree: view<JobPage>(id). It is made once and kept by type and key. When its parent is
// built again, it is handed the new values if it has an `update` that takes them.
class Placed : public Made<Placed, ViewSpec> {
public:
    template <class V, class... Args> static Placed of(Args... args) {
        static const char type = 0;
        Placed placed;
        placed.data().type = &type;
        placed.data().make = [args...]() -> std::unique_ptr<View> { return std::make_unique<V>(args...); };
        if constexpr (requires(V & v) { v.update(args...); })
            placed.data().renew = [args...](View& v) { static_cast<V&>(v).update(args...); };
        return placed;
    }
};
template <class V, class... Args> Placed view(Args... args) { return Placed::of<V>(std::move(args)...); }
