#pragma once

#include "ui/kit/element.h"

#include <functional>

// The panels of the settings page. Those with text fields read the settings when they are made; give them
// another key to have them read again.

Element businessPanel();
Element languagePanel();
Element displayPanel();
Element regionPanel(std::function<void()> reload); // called when a country has changed many settings
Element techniciansPanel();
Element staffPanel();
Element aboutPanel();
