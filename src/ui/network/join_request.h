#pragma once

#include "ui/kit/element.h"

// Stands in the frame unseen, and asks the owner as soon as a computer wants to join, whatever page is open.
Element joinRequests();
