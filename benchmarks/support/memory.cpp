/*
 * Multiplies the resident pages in /proc/self/statm by the page size.
 */
#include "support/memory.h"

#include <fstream>
#include <unistd.h>

double residentBytes() {
    double pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return resident * double(sysconf(_SC_PAGESIZE));
}
