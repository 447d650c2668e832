/*
 * Puts OpenSSL behind the cipher for payloads and the key pair for session keys. The DES provider
 * sets up one context for each direction with the key, and Transform restarts that context for
 * each call, so no payload depends on the one before. The RSA provider makes its pair on
 * construction, copies out the public numbers and uses a new context for each decryption.
 */
#include "shared/wire/frames/Ciphers.h"

#include <openssl/core_names.h>
#include <openssl/evp.h>
#include <openssl/provider.h>
#include <openssl/rsa.h>

namespace zarn::net {
namespace {

constexpr std::size_t kKeyLength = 8;
constexpr int kBlockLength = 8;
constexpr int kRsaBits = 512;

/// DES is one of the ciphers that OpenSSL keeps in a provider of its own.
const EVP_CIPHER* Des() {
    // Runs once, on the first use, and the cipher is kept until the program ends. A failed fetch
    // is remembered as well, so later calls throw too.
    static const EVP_CIPHER* const cipher = [] {
        OSSL_PROVIDER_load(nullptr, "legacy");
        // Once a provider is loaded by name, OpenSSL no longer brings in the default one by
        // itself, and RSA needs it.
        OSSL_PROVIDER_load(nullptr, "default");
        return EVP_CIPHER_fetch(nullptr, "DES-ECB", nullptr);
    }();
    if (!cipher) {
        throw CipherException(
            "OpenSSL's legacy provider is missing on this machine; the servers cannot be spoken to without "
            "it");
    }
    return cipher;
}

void Transform(EVP_CIPHER_CTX& context, std::span<const std::uint8_t> input, Bytes& output) {
    const std::size_t start = output.size();
    // Padding adds 1 to 8 bytes: 9 bytes become 16, and 8 become 16 as well. The input must not
    // lie in the output, whose memory may move here.
    output.resize(start + input.size() + kBlockLength);
    int count = 0, last = 0;
    // Null for cipher and key and -1 for the direction keep what the constructor set and only
    // reset the state, even after a call that failed.
    const bool isDone = EVP_CipherInit_ex2(&context, nullptr, nullptr, nullptr, -1, nullptr) &&
                        EVP_CipherUpdate(&context, output.data() + start, &count, input.data(),
                                         static_cast<int>(input.size())) &&
                        EVP_CipherFinal_ex(&context, output.data() + start + count, &last);
    // Cuts off the room that was not used. After a failure the output has its old length again.
    output.resize(isDone ? start + count + last : start);
    if (!isDone) throw CipherException("The data does not fit the cipher");
}

// The bytes run from the highest to the lowest without leading zeros: 65537 gives 1, 0, 1. A
// number that cannot be had gives no bytes.
Bytes PublicPart(EVP_PKEY& key, const char* name) {
    BIGNUM* number = nullptr;
    EVP_PKEY_get_bn_param(&key, name, &number);
    Bytes bytes(number ? BN_num_bytes(number) : 0);
    if (number) BN_bn2bin(number, bytes.data());
    BN_free(number);
    return bytes;
}

}  // namespace

DESNetworkCryptoProvider::DESNetworkCryptoProvider(std::span<const std::uint8_t> symmetricKey)
    : m_encryptor(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free),
      m_decryptor(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free) {
    // Checked first, because OpenSSL gets only a pointer and would read 8 bytes whatever the
    // length.
    if (symmetricKey.size() != kKeyLength) throw CipherException("The session key is not 8 bytes long");
    EVP_CipherInit_ex2(m_encryptor.get(), Des(), symmetricKey.data(), nullptr, 1, nullptr);
    EVP_CipherInit_ex2(m_decryptor.get(), Des(), symmetricKey.data(), nullptr, 0, nullptr);
}

void DESNetworkCryptoProvider::Encrypt(std::span<const std::uint8_t> input, Bytes& output) {
    Transform(*m_encryptor, input, output);
}
void DESNetworkCryptoProvider::Decrypt(std::span<const std::uint8_t> input, Bytes& output) {
    Transform(*m_decryptor, input, output);
}

RSANetworkCryptoProvider::RSANetworkCryptoProvider()
    : m_key(EVP_PKEY_Q_keygen(nullptr, nullptr, "RSA", std::size_t{kRsaBits}), &EVP_PKEY_free) {
    if (!m_key) throw CipherException("A key pair cannot be made");
    m_modulus = PublicPart(*m_key, OSSL_PKEY_PARAM_RSA_N);
    m_exponent = PublicPart(*m_key, OSSL_PKEY_PARAM_RSA_E);
}

Bytes RSANetworkCryptoProvider::Decrypt(std::span<const std::uint8_t> input) const {
    const std::unique_ptr<EVP_PKEY_CTX, void (*)(EVP_PKEY_CTX*)> context(
        EVP_PKEY_CTX_new(m_key.get(), nullptr), &EVP_PKEY_CTX_free);
    Bytes output(kRsaBits / 8);
    // Goes in as the room there is and comes back as the length of the result, which the padding
    // makes shorter than 64 bytes.
    std::size_t size = output.size();
    const bool isDone = EVP_PKEY_decrypt_init(context.get()) > 0 &&
                        EVP_PKEY_CTX_set_rsa_padding(context.get(), RSA_PKCS1_PADDING) > 0 &&
                        EVP_PKEY_decrypt(context.get(), output.data(), &size, input.data(), input.size()) > 0;
    if (!isDone) throw CipherException("The data was not encrypted for this key");
    output.resize(size);
    return output;
}

}  // namespace zarn::net
