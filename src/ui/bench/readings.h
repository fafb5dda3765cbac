#pragma once

#include "models/board_reading.h"
#include "ui/kit/element.h"

// The measurements on the board of a job, each beside those of working boards of the same model. With a net,
// its own alone; new ones begin with what is known of their place.
Element readingsCard(const QString& jobId, const BoardReading& place = {});
