#include "platform/memory/Heap.h"

#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)

#include <sanitizer/allocator_interface.h>

namespace zarn {

std::int64_t Heap::BytesInUse() {
    return static_cast<std::int64_t>(__sanitizer_get_current_allocated_bytes());
}
void Heap::Trim() {}

}  // namespace zarn

#else

#include <jemalloc/jemalloc.h>

#include <string>

/// The allocator reads this when the process starts. Each arena takes whole huge pages, so there are few.
const char* malloc_conf = "thp:always,narenas:4";

namespace zarn {

std::int64_t Heap::BytesInUse() {
    // What this thread keeps at hand would count too, and the figures are those of the last epoch.
    mallctl("thread.tcache.flush", nullptr, nullptr, nullptr, 0);
    std::uint64_t epoch = 1;
    mallctl("epoch", nullptr, nullptr, &epoch, sizeof(epoch));

    std::size_t bytes = 0, size = sizeof(bytes);
    mallctl("stats.allocated", &bytes, &size, nullptr, 0);
    return static_cast<std::int64_t>(bytes);
}

void Heap::Trim() {
    const std::string purgeAll = "arena." + std::to_string(MALLCTL_ARENAS_ALL) + ".purge";
    mallctl(purgeAll.c_str(), nullptr, nullptr, nullptr, 0);
}

}  // namespace zarn

#endif
