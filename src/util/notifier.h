#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

// Tells its listeners that something changed. A listener stops by letting go of its subscription, which may
// outlive the notifier; listeners may come and go while they are being told.
class Notifier {
public:
    class [[nodiscard]] Subscription {
    public:
        Subscription() = default;
        Subscription(Subscription&& other) noexcept { swap(other); }
        Subscription& operator=(Subscription&& other) noexcept {
            Subscription(std::move(other)).swap(*this);
            return *this;
        }
        ~Subscription() {
            if (listener) *listener = nullptr;
        }

    private:
        friend class Notifier;
        void swap(Subscription& other) { listener.swap(other.listener); }
        std::shared_ptr<std::function<void()>> listener;
    };

    Notifier() = default;
    Notifier(const Notifier&) = delete;

    Subscription listen(std::function<void()> action) {
        Subscription s;
        s.listener = std::make_shared<std::function<void()>>(std::move(action));
        listeners.push_back(s.listener);
        return s;
    }

    void notify() {
        std::erase_if(listeners, [](const auto& l) { return !*l; });
        for (const auto& listener : std::vector(listeners)) {
            // A copy, for a listener that unsubscribes itself while it runs.
            if (const auto action = *listener) action();
        }
    }

private:
    std::vector<std::shared_ptr<std::function<void()>>> listeners;
};
