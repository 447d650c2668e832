#pragma once
#include <cstdint>
#include <cstdlib>
#include <memory>
#include <span>
#include <utility>

namespace zarn {

/// Bytes with a current position, at which everything is written and read. Writing beyond the end grows it.
class HolmvikByteBuffer {
 public:
    HolmvikByteBuffer() = default;
    explicit HolmvikByteBuffer(std::span<const std::uint8_t> bytes);
    HolmvikByteBuffer(HolmvikByteBuffer&& other) noexcept { *this = std::move(other); }
    HolmvikByteBuffer& operator=(HolmvikByteBuffer&& other) noexcept;

    int size() const { return m_size; }
    std::span<const std::uint8_t> Bytes() const { return {m_bytes.get(), static_cast<std::size_t>(m_size)}; }
    void clear() { m_size = m_position = 0; }

    int Position() const { return m_position; }
    /// Throws outside 0 .. size.
    void SetPosition(int position);
    int Remaining() const { return m_size - m_position; }

    /// The next `count` bytes, which are then behind the position. Throws when there are fewer.
    const std::uint8_t* Read(int count) {
        if (count > Remaining()) ThrowAtEnd(count);
        return m_bytes.get() + std::exchange(m_position, m_position + count);
    }
    /// Room for `count` bytes at the position, which is then behind them.
    std::uint8_t* Write(int count) {
        std::uint8_t* const room = Room(count);
        Advance(count);
        return room;
    }
    /// Room for at most `count` bytes at the position. Advance then says how many were written.
    std::uint8_t* Room(int count) {
        if (count > m_capacity - m_position) Grow(count);
        return m_bytes.get() + m_position;
    }
    void Advance(int count) {
        m_position += count;
        if (m_position > m_size) m_size = m_position;
    }

 private:
    void Grow(int count);
    [[noreturn]] void ThrowAtEnd(int count) const;

    struct Free {
        void operator()(std::uint8_t* bytes) const { std::free(bytes); }
    };
    // From malloc, as that can lengthen a large piece without a copy.
    std::unique_ptr<std::uint8_t, Free> m_bytes;
    int m_capacity = 0;
    int m_size = 0;
    int m_position = 0;
};

}  // namespace zarn
