#pragma once

// What nearly every test needs and never changes, compiled once for each test program.
#include "precompiled.h"

#include <QTest>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
