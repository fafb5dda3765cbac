#pragma once

#include "ui/kit/element.h"

#include <QString>

QString initials(const QString& name);
// The person's disc in the toolbar, with its menu.
Element personMenu();
