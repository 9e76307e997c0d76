#include "engine/base/Memory.h"

#include <sys/mman.h>
#include <unistd.h>

#include <cstdint>
#include <cstdlib>

namespace engine {

// malloc_trim doesn't shrink the heap of a background thread. So this allocates the free end of that heap as one block
// and tells the system that its pages are not needed.
void GiveBackScratch() {
#ifndef __SANITIZE_ADDRESS__  // The sanitizer's heap is another, and marking so much of it takes long.
    constexpr size_t most = 16 << 20;
    void* scratch = std::malloc(most);
    if (!scratch) return;
    const auto page = uintptr_t(sysconf(_SC_PAGESIZE)), start = uintptr_t(scratch);
    const uintptr_t from = (start + page - 1) / page * page, to = (start + most) / page * page;
    madvise(reinterpret_cast<void*>(from), to - from, MADV_DONTNEED);
    std::free(scratch);
#endif
}

}  // namespace engine
