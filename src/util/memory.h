#pragma once

#include <cstddef>

// For fresh memory of some megabytes that is about to be filled. Linux takes ten times as long to provide
// 100 MB in small pages as to read a file into them.
void useLargePages(void* begin, size_t size);
