#pragma once

#include <QString>

// The shortest decimal text that reads back as the same double; a whole value keeps its fraction: 12.0.
QString printed(double value);

// The same text into a buffer of at least 32 bytes; returns its length.
int printNumber(double value, char* to);
