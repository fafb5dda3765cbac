#pragma once

#include "ui/kit/element.h"

#include <QString>

// What a job's repair costs: its parts and labour, what they come to, and the tax and warranty that hold.
Element linesCard(const QString& jobId);
