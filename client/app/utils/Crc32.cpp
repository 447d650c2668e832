#include "client/app/utils/Crc32.h"

#include <zlib.h>

#include <boost/crc.hpp>
#include <boost/endian/conversion.hpp>

namespace zarn {

std::array<std::uint8_t, 4> Crc32::HashFinal() const {
    std::array<std::uint8_t, 4> bytes;
    boost::endian::store_big_u32(bytes.data(), ~m_hash);
    return bytes;
}

std::uint32_t Crc32::Compute(std::uint32_t polynomial, std::uint32_t seed, Bytes buffer) {
    if (buffer.empty()) return ~seed;
    if (polynomial == DEFAULT_POLYNOMIAL) return crc32_z(~seed, buffer.data(), buffer.size());
    boost::crc_basic<32> crc(__builtin_bitreverse32(polynomial), __builtin_bitreverse32(seed), ~0u, true,
                             true);
    crc.process_bytes(buffer.data(), buffer.size());
    return crc.checksum();
}

}  // namespace zarn
