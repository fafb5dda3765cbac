#pragma once

#include "models/regions.h"
#include "ui/kit/box.h"
#include "util/task.h"

// Asks for a country; none when cancelled.
Task<const CountryPreset*> pickCountry(QString current = {});

// The two letters of a country on a small tile.
Element countryBadge(const QString& code);

// The field that shows the country and opens the question, with a line of help or an error below.
struct CountryBox {
    QString code, country;
    QString placeholder; // while there is none
    QString help, error;
    Focus focus;
};
Element countryBox(const CountryBox& shown, Action choose);
