#pragma once

#include <QString>

// A shop in the country of this language, with something for every screen and paper to show.
void fillShop(const QString& language);
