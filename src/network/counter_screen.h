#pragma once

#include "models/line_item.h"

#include <QList>
#include <functional>
#include <optional>

// The sale that is rung up at the counter, as the customer sees it on a screen of their own.
struct CounterScreen {
    QList<LineItem> lines;
    double total = 0; // to pay
};
// None while nothing is rung up, or the counter isn't shown. The counter's page answers.
inline std::function<std::optional<CounterScreen>()> counterScreen = [] { return std::nullopt; };
