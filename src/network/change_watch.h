#pragma once

#include "network/linked_shop.h"

#include <QTimer>

// Says that the shop changed, once for all changes of a moment.
class ChangeWatch {
public:
    ChangeWatch(LinkedShop& shop, std::function<void()> changed)
        : listening(shop.listen([this] {
            if (!moment.isActive()) moment.start(std::chrono::milliseconds(10));
        })) {
        moment.setSingleShot(true);
        moment.callOnTimeout(std::move(changed));
    }

private:
    QTimer moment;
    Notifier::Subscription listening;
};
