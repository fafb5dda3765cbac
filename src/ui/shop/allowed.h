#pragma once

#include "models/staff_profile.h"

// The gates that guarded actions pass before they act, and again after every wait: another person may have
// signed in meanwhile. When they say no, a short message has said why.

bool mayChangeData(); // not while another computer has the data open
bool allowed(Permission permission);
bool mainReachable(); // the shop's main computer, which alone gives document numbers
QString needsMainText();
// For changes of staff and PINs, which are an owner's.
bool allowedAsOwner();
