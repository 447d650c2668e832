/*
 * Moves the position and grows the storage for the buffer's inline Read and Write, and throws
 * HolmvikRunTimeException where they cannot go on.
 */
#include "shared/protocol/serialization/ByteBuffer.h"

#include <fmt/format.h>

#include <limits>

#include "shared/protocol/serialization/HolmvikException.h"

namespace zarn {

void HolmvikByteBuffer::SetPosition(int position) {
    if (position < 0 || position > m_size) {
        throw HolmvikRunTimeException(
            fmt::format("The position {} is outside a buffer of {} bytes", position, m_size));
    }
    m_position = position;
}

void HolmvikByteBuffer::Grow(int count) {
    // Summed in 64 bits, since position plus count may pass the int limit that is checked next.
    const std::int64_t size = static_cast<std::int64_t>(m_position) + count;
    if (size > std::numeric_limits<int>::max()) throw HolmvikRunTimeException("A buffer takes at most 2 GB");
    m_size = static_cast<int>(size);
    // At least doubles: 100 full bytes and 1 more give a size of 101 and storage for 200.
    if (m_bytes.size() < static_cast<std::size_t>(m_size))
        m_bytes.resize(std::max<std::size_t>(m_size, m_bytes.size() * 2));
}

void HolmvikByteBuffer::ThrowAtEnd(int count) const {
    throw HolmvikRunTimeException(fmt::format("{} bytes are wanted where {} are left", count, Remaining()));
}

}  // namespace zarn
