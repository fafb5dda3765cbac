#pragma once

#include "ui/kit/element.h"

#include <QString>

// From the quote to the hand-over: what a repair costs, what was paid, and its papers.
Element moneyTab(const QString& jobId);
