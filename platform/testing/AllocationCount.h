#pragma once
#include <atomic>
#include <cstdlib>
#include <new>

// For benchmarks: counts what the program allocates. One source file of a program may include it, for all.

namespace zarn {

inline std::atomic<long> g_allocationCount = 0;

}  // namespace zarn

void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
    ++zarn::g_allocationCount;
    return std::malloc(size);
}
void* operator new(std::size_t size) {
    if (void* const memory = operator new(size, std::nothrow)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
