#pragma once

#include "util/task.h"

#include <QString>

Task<> sellGiftCard(); // and prints it
// Pays for a job from the balance of a gift card, whose code it asks for.
Task<> payJobWithGiftCard(QString jobId);
