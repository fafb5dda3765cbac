#pragma once

// The same for screens.
#include "precompiled.h"

#include <QCoroTask>
#include <QPainter>
#include <QWidget>
