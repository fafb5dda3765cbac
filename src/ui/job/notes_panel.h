#pragma once

#include "ui/kit/element.h"

// What was found, tried and told, and what the program noted itself; stands in a scrolling page.
Element notesPanel(const QString& jobId);
