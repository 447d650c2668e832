#pragma once
#include <array>
#include <cstdint>
#include <span>

namespace zarn {

/// The reflected CRC-32, of bytes that come at once or in pieces.
class Crc32 {
 public:
    using Bytes = std::span<const std::uint8_t>;
    static constexpr std::uint32_t DEFAULT_POLYNOMIAL = 0xEDB88320, DEFAULT_SEED = 0xFFFFFFFF;

    explicit Crc32(std::uint32_t polynomial = DEFAULT_POLYNOMIAL, std::uint32_t seed = DEFAULT_SEED)
        : m_polynomial(polynomial), m_seed(seed) {}

    void Initialize() { m_hash = m_seed; }
    void HashCore(Bytes bytes) { m_hash = ~Compute(m_polynomial, m_hash, bytes); }
    /// The highest byte comes first.
    std::array<std::uint8_t, 4> HashFinal() const;

    static std::uint32_t Compute(Bytes buffer) { return Compute(DEFAULT_SEED, buffer); }
    static std::uint32_t Compute(std::uint32_t seed, Bytes buffer) {
        return Compute(DEFAULT_POLYNOMIAL, seed, buffer);
    }
    static std::uint32_t Compute(std::uint32_t polynomial, std::uint32_t seed, Bytes buffer);

 private:
    std::uint32_t m_polynomial, m_seed, m_hash = m_seed;
};

}  // namespace zarn
