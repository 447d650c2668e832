#pragma once
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "platform/values/Exception.h"

struct evp_cipher_ctx_st;
struct evp_pkey_st;

namespace zarn::net {

using Bytes = std::vector<std::uint8_t>;

EXCEPTION(CipherException, Exception);

/// What the payload of every frame goes through. One thread may encrypt while another decrypts.
class AbstractNetworkCryptoProvider {
 public:
    virtual ~AbstractNetworkCryptoProvider() = default;
    /// Whether anything is changed at all.
    virtual bool IsEnabled() const = 0;
    /// Both append their result to the output.
    virtual void Encrypt(std::span<const std::uint8_t> input, Bytes& output) = 0;
    virtual void Decrypt(std::span<const std::uint8_t> input, Bytes& output) = 0;
};

class EmptyNetworkCryptoProvider : public AbstractNetworkCryptoProvider {
 public:
    bool IsEnabled() const override { return false; }
    void Encrypt(std::span<const std::uint8_t> input, Bytes& output) override {
        output.insert(output.end(), input.begin(), input.end());
    }
    void Decrypt(std::span<const std::uint8_t> input, Bytes& output) override { Encrypt(input, output); }
};

/// The cipher that the servers speak: DES in ECB mode with PKCS7 padding. It is no protection worth the name
/// today, but it is what the protocol has.
class DESNetworkCryptoProvider : public AbstractNetworkCryptoProvider {
 public:
    /// Throws when the key is not 8 bytes long, or where this machine's OpenSSL lacks its old ciphers.
    explicit DESNetworkCryptoProvider(std::span<const std::uint8_t> symmetricKey);
    bool IsEnabled() const override { return true; }
    void Encrypt(std::span<const std::uint8_t> input, Bytes& output) override;
    void Decrypt(std::span<const std::uint8_t> input, Bytes& output) override;

 private:
    using Context = std::unique_ptr<evp_cipher_ctx_st, void (*)(evp_cipher_ctx_st*)>;
    Context m_encryptor, m_decryptor;
};

/// A key pair for the exchange of session keys: the server gets the public part and sends a key that only
/// this object can read.
class RSANetworkCryptoProvider {
 public:
    RSANetworkCryptoProvider();
    const Bytes& Modulus() const { return m_modulus; }
    const Bytes& Exponent() const { return m_exponent; }
    Bytes Decrypt(std::span<const std::uint8_t> input) const;

 private:
    std::unique_ptr<evp_pkey_st, void (*)(evp_pkey_st*)> m_key;
    Bytes m_modulus, m_exponent;
};

}  // namespace zarn::net
