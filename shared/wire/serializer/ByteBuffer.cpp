/*
 * Keeps the storage and the position of a byte buffer within bounds. The inline Write asks for
 * room at the position and comes to Grow when the capacity falls short; Read comes to ThrowAtEnd
 * when too few bytes are left. One position serves both, so what was written is read only after
 * going back with SetPosition.
 */
#include "shared/wire/serializer/ByteBuffer.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>
#include <new>

#include "shared/wire/records/HolmvikException.h"

namespace zarn {
namespace {

constexpr int kMostBytes = std::numeric_limits<int>::max();
/// A buffer doubles up to here, and grows by an eighth from here on.
constexpr int kLarge = 256 * 1024;

}  // namespace

HolmvikByteBuffer::HolmvikByteBuffer(std::span<const std::uint8_t> bytes) {
    std::ranges::copy(bytes, Write(static_cast<int>(bytes.size())));
    m_position = 0;
}

HolmvikByteBuffer& HolmvikByteBuffer::operator=(HolmvikByteBuffer&& other) noexcept {
    m_bytes = std::move(other.m_bytes);
    m_capacity = std::exchange(other.m_capacity, 0);
    m_size = std::exchange(other.m_size, 0);
    m_position = std::exchange(other.m_position, 0);
    return *this;
}

void HolmvikByteBuffer::SetPosition(int position) {
    if (position < 0 || position > m_size) {
        throw HolmvikRunTimeException(
            fmt::format("The position {} is outside a buffer of {} bytes", position, m_size));
    }
    m_position = position;
}

// Makes the capacity at least position plus count. A buffer of 100 bytes that needs 110 grows to
// 200, one of 262144 that needs a byte more to 294912.
void HolmvikByteBuffer::Grow(int count) {
    const std::int64_t size = static_cast<std::int64_t>(m_position) + count;
    if (size > kMostBytes) throw HolmvikRunTimeException("A buffer takes at most 2 GB");
    const std::int64_t step = m_capacity < kLarge ? m_capacity : m_capacity / 8;
    const std::int64_t capacity = std::min<std::int64_t>(std::max(size, m_capacity + step), kMostBytes);
    void* const bytes = std::realloc(m_bytes.get(), capacity);
    // The old piece is let go only after this: when realloc fails, it is still valid and m_bytes
    // goes on owning it.
    if (!bytes) throw std::bad_alloc();
    static_cast<void>(m_bytes.release());  // realloc has freed it
    m_bytes.reset(static_cast<std::uint8_t*>(bytes));
    m_capacity = static_cast<int>(capacity);
}

void HolmvikByteBuffer::ThrowAtEnd(int count) const {
    throw HolmvikRunTimeException(fmt::format("{} bytes are wanted where {} are left", count, Remaining()));
}

}  // namespace zarn
