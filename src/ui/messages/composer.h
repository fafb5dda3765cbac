#pragma once

#include "models/choices.h"
#include "util/task.h"

// A message to a job's customer: ready-made, edited here, and sent in one of the ways that reach them.
Task<> showComposer(QString jobId, MessageKind kind);
