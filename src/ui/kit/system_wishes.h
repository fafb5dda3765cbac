#pragma once

#include <functional>

// What the person has set for all programs of their computer.
struct SystemWishes {
    double textScale = 1;
    bool lessMotion = false;
};

// Tells of them when they are known, and again when they change. Tells nothing where the system has no such
// settings.
void followSystemWishes(std::function<void(const SystemWishes&)> tell);
