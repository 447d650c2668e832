#pragma once
#include <cstdint>

namespace zarn {

/// The memory of this process in bytes.
struct ProcessMemory {
    std::int64_t Allocated = 0;  // in use
    std::int64_t Reserved = 0;   // all that it asked the system for
    std::int64_t Heap = 0;       // taken by its objects

    static ProcessMemory Now();
};

}  // namespace zarn
