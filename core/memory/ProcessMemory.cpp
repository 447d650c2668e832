/*
 * Takes a snapshot of the memory of this process from /proc/self/statm and the heap.
 */
#include "core/memory/ProcessMemory.h"

#include <unistd.h>

#include <algorithm>
#include <fstream>

#include "platform/memory/Heap.h"

namespace zarn {

ProcessMemory ProcessMemory::Now() {
    std::int64_t size = 0, resident = 0, shared = 0, text = 0, library = 0, data = 0;
    std::ifstream("/proc/self/statm") >> size >> resident >> shared >> text >> library >> data;
    const std::int64_t page = sysconf(_SC_PAGESIZE);
    // The file counts in pages. The maximum keeps Reserved from falling below Allocated.
    return {(resident - shared) * page, std::max(data, resident - shared) * page, Heap::BytesInUse()};
}

}  // namespace zarn
