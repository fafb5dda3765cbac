#pragma once

#include "ui/kit/element.h"

#include <QString>
#include <functional>

QString initials(const QString& name);
QString personNow(); // who is signed in, else the usual technician
// The person's disc in the toolbar, with its menu.
Element personMenu(std::function<void(int)> go);
