#pragma once

#include "ui/kit/element.h"

#include <functional>

// What makes the page with this number; none for a page that the program doesn't have.
std::function<Element()> pageView(int index);
