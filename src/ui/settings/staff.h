#pragma once

#include "ui/kit/element.h"

#include <QStringList>

// Owners who can sign in, in the order in which they were added. One at least is needed for the PIN lock.
QStringList ownersWithPin();
bool isLastOwner(const QString& name);

// A person's PIN, and what they may do.
void editStaff(const QString& name);
