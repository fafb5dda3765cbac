#pragma once

#include "models/check_result.h"
#include "ui/kit/element.h"
#include "ui/kit/theme.h"

#include <QList>

// The checks of one category. What a scan found there stands by itself.
struct CheckGroup {
    bool automated = false;
    QString category;
    QList<CheckResult> checks;

    bool isSame(const CheckGroup& other) const {
        return automated == other.automated && category == other.category;
    }
    int done() const; // those that were tested
    QRgb color() const;
    QString icon() const;
};

// In the order of their first checks. What a scan merely tells about the device is no check.
QList<CheckGroup> groupsOf(const QList<CheckResult>& checks);

Element groupTiles(const QList<CheckGroup>& groups, const CheckGroup* chosen,
                   std::function<void(const CheckGroup&)> choose);
// Cards with the checks, which can be answered there.
Element groupCards(const QString& jobId, const QList<CheckGroup>& groups, bool inTwoColumns);
