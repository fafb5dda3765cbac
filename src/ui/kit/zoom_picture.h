#pragma once

#include "ui/kit/element.h"

// A picture seen whole, which the wheel or a tap on + brings up to six times nearer and a drag moves.
Element zoomPicture(const QString& file);
