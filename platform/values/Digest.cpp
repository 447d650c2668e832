/*
 * Computes digests with OpenSSL: SHA-256 comes back as hexadecimal text, MD5 as raw bytes.
 */
#include "platform/values/Digest.h"

#include <fmt/format.h>
#include <openssl/evp.h>
#include <openssl/sha.h>

#include <array>

namespace zarn {

std::string Sha256(std::string_view bytes) {
    std::array<unsigned char, SHA256_DIGEST_LENGTH> digest;
    SHA256(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), digest.data());
    return fmt::format("{:02x}", fmt::join(digest, ""));
}

std::string Md5(std::string_view bytes) {
    std::array<unsigned char, EVP_MAX_MD_SIZE> digest;
    unsigned size = 0;
    EVP_Digest(bytes.data(), bytes.size(), digest.data(), &size, EVP_md5(), nullptr);
    // The buffer fits OpenSSL's largest digest, so only the `size` bytes that were written go into
    // the string.
    return {digest.begin(), digest.begin() + size};
}

}  // namespace zarn
