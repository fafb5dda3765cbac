#pragma once

#include "ui/kit/element.h"

struct Job;

// What the customer has paid too much, with the button that gives it back. Only where there is something.
Element overpaid(const Job& job);
