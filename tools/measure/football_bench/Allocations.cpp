#include "tools/measure/football_bench/Allocations.h"

#include <cstdlib>
#include <new>

// A file of its own, so that the compiler does not see both ends of a pair at once.
namespace {

thread_local long allocations = 0;

}   // namespace

long Allocations() {
    return allocations;
}

// With the forms that return none: sorting takes its memory there and gives it back below.
void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
    ++allocations;
    return std::malloc(size ? size : 1);
}
void* operator new(std::size_t size) {
    if (void* memory = operator new(size, std::nothrow)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, std::size_t) noexcept {
    std::free(memory);
}
void operator delete(void* memory, const std::nothrow_t&) noexcept {
    std::free(memory);
}
