#include "game/app/Heap.h"

#include <malloc.h>
#include <sys/mman.h>

#include <cstdint>
#include <cstdlib>

void WarmHeap() {
    constexpr size_t size = 64 << 20;
    constexpr size_t page = 4096;
    mallopt(M_TOP_PAD, size);
    mallopt(M_TRIM_THRESHOLD, 2 * size);
    mallopt(M_MMAP_THRESHOLD, 16 << 20);
    mallopt(M_ARENA_MAX, 1);   // else each thread that decodes a picture would keep a heap of that size
    const auto first = reinterpret_cast<uintptr_t>(std::malloc(100000));   // makes the heap grow by all of it
    const uintptr_t begin = (first + page - 1) / page * page;
    madvise(reinterpret_cast<void*>(begin), size / 2, MADV_HUGEPAGE);
    madvise(reinterpret_cast<void*>(begin), size / 2, MADV_POPULATE_WRITE);
    std::free(reinterpret_cast<void*>(first));
}
