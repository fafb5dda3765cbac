#pragma once

// What the program occupies in the machine's memory; 0 where the system doesn't tell.
double residentBytes();
