#pragma once

#include "ui/frame/pages.h"
#include "ui/kit/view.h"

// Finds jobs and customers of every status while one types, and opens them.
Task<> showGlobalSearch();
