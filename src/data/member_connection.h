#pragma once

#include <QString>

// What the store asks of the connection to the shop's main computer, on every other computer of the shop.
class MemberConnection {
public:
    virtual ~MemberConnection() = default;
    // A document number that stands until the main computer gives the real one: T-1A2B-1.
    virtual QString nextTempNumber() = 0;
    virtual bool mainReachable() const = 0;
};
