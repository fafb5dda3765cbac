#pragma once

#include <QString>

// Takes out of a backup what opens, signs in or sends in the shop's name: passwords, keys, unlock codes and
// PINs. All else stays, and so does a backup that another computer made. Throws when it can't be read or
// written; it is then as it was.
void removeSecrets(const QString& backup, const QString& madeBy);
