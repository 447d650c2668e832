#include "server/Secrets.h"

#include <openssl/rand.h>

#include "core/text/ConvertUtils.h"
#include "platform/values/Digest.h"

namespace zarn::server {

std::vector<std::uint8_t> RandomBytes(int count) {
    std::vector<std::uint8_t> bytes(count);
    if (RAND_bytes(bytes.data(), count) != 1) throw InvalidOperationException("There are no random numbers");
    return bytes;
}

std::string RandomName() { return ConvertUtils::ToHexString(RandomBytes(16)); }

std::string DigestOf(std::string_view token) { return ConvertUtils::ToHexString(Sha256(token)); }

}  // namespace zarn::server
