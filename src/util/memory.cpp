#include "util/memory.h"

#include <cstdint>
#include <sys/mman.h>

void useLargePages([[maybe_unused]] void* begin, [[maybe_unused]] size_t size) {
#ifdef MADV_HUGEPAGE
    constexpr uintptr_t page = 4096, large = 2 * 1024 * 1024;
    const uintptr_t from = (uintptr_t(begin) + page - 1) / page * page,
                    to = (uintptr_t(begin) + size) / page * page;
    if (size > large) madvise(reinterpret_cast<void*>(from), to - from, MADV_HUGEPAGE);
#endif
}
