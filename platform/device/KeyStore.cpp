#include "platform/device/KeyStore.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <boost/algorithm/hex.hpp>
#include <memory>

#include "platform/device/Application.h"
#include "platform/device/Files.h"

namespace zarn {
namespace {

// Behind the mark stand the nonce, the tag and the encrypted bytes of AES-256-GCM, in hexadecimal digits.
constexpr std::string_view kMark = "protected:";
constexpr int kKeySize = 32, kNonceSize = 12, kTagSize = 16;

unsigned char* BytesOf(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

std::string RandomBytes(int count) {
    std::string bytes(count, '\0');
    if (RAND_bytes(BytesOf(bytes), count) != 1) throw InvalidOperationException("There is no randomness");
    return bytes;
}

std::filesystem::path KeyFile() { return Application::Current().DataFolder / "key"; }

bool IsKey(const std::optional<std::string>& bytes) { return bytes && bytes->size() == kKeySize; }

std::string KeptOrNewKey() {
    if (const std::optional<std::string> kept = ReadFileIfThere(KeyFile()); IsKey(kept)) return *kept;
    const std::string key = RandomBytes(kKeySize);
    WriteFile(KeyFile(), key, Readers::Owner);
    return key;
}

/// Changes `data` in place. Encrypting writes the tag; decrypting fails unless the tag fits.
bool Crypt(bool encrypt, std::string key, std::string nonce, std::string& tag, std::string& data) {
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> owner(EVP_CIPHER_CTX_new(),
                                                                                &EVP_CIPHER_CTX_free);
    EVP_CIPHER_CTX* cipher = owner.get();
    int length = 0;
    return cipher &&
           EVP_CipherInit_ex(cipher, EVP_aes_256_gcm(), nullptr, BytesOf(key), BytesOf(nonce), encrypt) ==
               1 &&
           EVP_CipherUpdate(cipher, BytesOf(data), &length, BytesOf(data), static_cast<int>(data.size())) ==
               1 &&
           (encrypt || EVP_CIPHER_CTX_ctrl(cipher, EVP_CTRL_GCM_SET_TAG, kTagSize, tag.data()) == 1) &&
           EVP_CipherFinal_ex(cipher, BytesOf(data) + length, &length) == 1 &&
           (!encrypt || EVP_CIPHER_CTX_ctrl(cipher, EVP_CTRL_GCM_GET_TAG, kTagSize, tag.data()) == 1);
}

}  // namespace

std::string KeyStore::Protect(std::string_view secret) {
    const std::string nonce = RandomBytes(kNonceSize);
    std::string tag(kTagSize, '\0'), data(secret);
    if (!Crypt(true, KeptOrNewKey(), nonce, tag, data)) throw InvalidOperationException("Encrypting failed");
    return std::string(kMark) + boost::algorithm::hex(nonce + tag + data);
}

bool KeyStore::IsProtected(std::string_view text) { return text.starts_with(kMark); }

std::optional<std::string> KeyStore::Unprotect(std::string_view text) {
    const std::optional<std::string> key = ReadFileIfThere(KeyFile());
    if (!IsKey(key) || !IsProtected(text)) return std::nullopt;
    std::string bytes;
    try {
        bytes = boost::algorithm::unhex(std::string(text.substr(kMark.size())));
    } catch (const boost::algorithm::hex_decode_error&) {
        return std::nullopt;
    }
    if (bytes.size() < kNonceSize + kTagSize) return std::nullopt;
    std::string tag = bytes.substr(kNonceSize, kTagSize), data = bytes.substr(kNonceSize + kTagSize);
    return Crypt(false, *key, bytes.substr(0, kNonceSize), tag, data) ? std::optional(data) : std::nullopt;
}

}  // namespace zarn
