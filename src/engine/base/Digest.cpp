#include "engine/base/Digest.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>

#include <stdexcept>

namespace engine {

std::array<uint8_t, 16> Md5(std::string_view text) {
    std::array<uint8_t, 16> digest;
    if (!EVP_Digest(text.data(), text.size(), digest.data(), nullptr, EVP_md5(), nullptr))
        throw std::runtime_error("this machine's OpenSSL has no MD5");
    return digest;
}

std::array<uint8_t, 32> Sign(std::string_view key, std::string_view text) {
    std::array<uint8_t, 32> signature;
    const auto* bytes = reinterpret_cast<const uint8_t*>(text.data());
    if (!HMAC(EVP_sha256(), key.data(), int(key.size()), bytes, text.size(), signature.data(), nullptr))
        throw std::runtime_error("this machine's OpenSSL has no HMAC-SHA-256");
    return signature;
}

}  // namespace engine
