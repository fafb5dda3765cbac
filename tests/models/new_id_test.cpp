#include "models/new_id.h"
#include "util/time.h"

#include <QSet>
#include <gtest/gtest.h>

TEST(NewId, ManyAtOnceAreAllDifferent) {
    const ClockOverride clock([] { return Time::local(2026, 3, 5, 10); });
    constexpr int many = 300'000;
    QSet<QString> ids;
    for (int i = 0; i < many; ++i) ids << newId();
    EXPECT_EQ(ids.size(), many);
}
