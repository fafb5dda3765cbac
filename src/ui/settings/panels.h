#pragma once

#include "ui/kit/element.h"

// The panels of the settings page.

Element businessPanel();
Element languagePanel();
Element displayPanel();
Element regionPanel();
Element techniciansPanel();
Element staffPanel();
Element automaticBackupPanel();
Element dataPanel();
Element aboutPanel();
