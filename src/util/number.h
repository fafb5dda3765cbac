#pragma once

#include <QString>

// The shortest decimal text that reads back as the same double; a whole value keeps its fraction: 12.0.
QString printed(double value);
