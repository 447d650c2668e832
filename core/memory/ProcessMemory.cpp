#include "core/memory/ProcessMemory.h"

#include <malloc.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>

namespace zarn {

ProcessMemory ProcessMemory::Now() {
    std::int64_t size = 0, resident = 0, shared = 0, text = 0, library = 0, data = 0;
    std::ifstream("/proc/self/statm") >> size >> resident >> shared >> text >> library >> data;
    const std::int64_t page = sysconf(_SC_PAGESIZE);
    const struct mallinfo2 heap = mallinfo2();
    return {(resident - shared) * page, std::max(data, resident - shared) * page,
            static_cast<std::int64_t>(heap.uordblks + heap.hblkhd)};
}

}  // namespace zarn
