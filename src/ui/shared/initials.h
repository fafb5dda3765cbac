#pragma once

#include <QString>

// Two letters for a person's disc: of the first and the last name.
QString initials(const QString& name);
