#pragma once

#include "ui/shop/open.h"

Task<std::optional<LineItem>> showLineDialog(LineQuestion question);
