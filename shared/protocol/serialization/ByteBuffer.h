#pragma once
#include <cstdint>
#include <span>
#include <utility>
#include <vector>

namespace zarn {

/// Bytes with a current position, at which everything is written and read. Writing beyond the end grows it.
class HolmvikByteBuffer {
 public:
    HolmvikByteBuffer() = default;
    explicit HolmvikByteBuffer(std::vector<std::uint8_t> bytes)
        : m_bytes(std::move(bytes)), m_size(static_cast<int>(m_bytes.size())) {}

    int size() const { return m_size; }
    std::span<const std::uint8_t> Bytes() const { return {m_bytes.data(), static_cast<std::size_t>(m_size)}; }
    void clear() { m_size = m_position = 0; }

    int Position() const { return m_position; }
    /// Throws outside 0 .. size.
    void SetPosition(int position);
    int Remaining() const { return m_size - m_position; }

    /// The next `count` bytes, which are then behind the position. Throws when there are fewer.
    const std::uint8_t* Read(int count) {
        if (count > Remaining()) ThrowAtEnd(count);
        return m_bytes.data() + std::exchange(m_position, m_position + count);
    }
    /// Room for `count` bytes at the position, which is then behind them.
    std::uint8_t* Write(int count) {
        if (count > m_size - m_position) Grow(count);
        return m_bytes.data() + std::exchange(m_position, m_position + count);
    }

 private:
    void Grow(int count);
    [[noreturn]] void ThrowAtEnd(int count) const;

    std::vector<std::uint8_t> m_bytes;  // longer than m_size, to grow in large steps
    int m_size = 0;
    int m_position = 0;
};

}  // namespace zarn
