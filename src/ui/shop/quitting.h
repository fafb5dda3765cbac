#pragma once

#include "util/notifier.h"

// Told before the shop's data is saved for the last time: what stands on a screen alone is stored now.
inline Notifier& aboutToQuit() {
    static Notifier told;
    return told;
}
