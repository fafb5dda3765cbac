#pragma once

#include "util/notifier.h"

#include <optional>

// What one screen asks of another, which may not stand yet: whoever it is for takes it, once.
template <class T> class Request {
public:
    void set(T value) {
        wanted = std::move(value);
        changed.notify();
    }
    std::optional<T> take() { return std::exchange(wanted, std::nullopt); }
    [[nodiscard]] Notifier::Subscription listen(std::function<void()> action) {
        return changed.listen(std::move(action));
    }

private:
    std::optional<T> wanted;
    Notifier changed;
};
