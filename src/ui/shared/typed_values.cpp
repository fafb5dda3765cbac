#include "ui/shared/typed_values.h"
#include "models/format.h"

#include <cmath>

QString shownValue(double value) { return fmtNum(value); }

QString readValue(const QString& typed, double& to) {
    const auto number = readNum(typed);
    if (!number) return tr("Type a number");
    to = *number;
    return {};
}

QString readValue(const QString& typed, int& to) {
    const auto number = readNum(typed);
    if (!number || *number != std::trunc(*number) || std::abs(*number) > 1e9)
        return tr("Type a whole number");
    to = int(*number);
    return {};
}
