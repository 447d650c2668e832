#include "platform/values/StackSpace.h"

#include <pthread.h>

#include <cstddef>

namespace zarn {
namespace {

constexpr std::size_t kReserve = 256 * 1024;

/// The lowest address that a recursion may reach.
const std::byte* FindLimit() {
    pthread_attr_t attributes;
    if (pthread_getattr_np(pthread_self(), &attributes) != 0) return nullptr;
    void* lowest = nullptr;
    std::size_t size = 0;
    pthread_attr_getstack(&attributes, &lowest, &size);
    pthread_attr_destroy(&attributes);
    return static_cast<std::byte*>(lowest) + kReserve;
}

}  // namespace

bool IsStackNearlyUsedUp() {
    thread_local const std::byte* const limit = FindLimit();
    return static_cast<const std::byte*>(__builtin_frame_address(0)) < limit;
}

}  // namespace zarn
