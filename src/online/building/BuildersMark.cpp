#include "online/building/BuildersMark.h"

#include "engine/base/Digest.h"
#include "engine/base/UniqueRandom.h"
#include "engine/platform/Platform.h"

namespace game::BrevaltCOnline {

static constexpr size_t saltLength = 8;

static std::string InHex(const uint8_t* bytes, size_t count) {
    constexpr const char* digits = "0123456789abcdef";
    std::string text;
    for (size_t i = 0; i < count; ++i) text += {digits[bytes[i] >> 4], digits[bytes[i] & 15]};
    return text;
}

static std::string DigestOf(const std::string& key, const std::string& text) {
    constexpr size_t length = 16;  // bytes: enough that nobody finds another secret, and short enough for each part
    return InHex(engine::Sign(key, text).data(), length);
}

static std::string SecretFor(const std::string& salt) { return DigestOf(Platform().device.id, "built part " + salt); }

std::string BuildersMark::New() {
    std::string salt;
    for (size_t i = 0; i < saltLength; ++i) salt += "0123456789abcdef"[UniqueRandom().Range(0, 16)];
    return salt + DigestOf(SecretFor(salt), salt);
}

std::string BuildersMark::SecretOf(const std::string& mark) {
    const std::string secret = SecretFor(mark.substr(0, saltLength));
    return Proves(secret, mark) ? secret : "";
}

bool BuildersMark::Proves(const std::string& secret, const std::string& mark) {
    const std::string salt = mark.substr(0, saltLength);
    return !secret.empty() && mark == salt + DigestOf(secret, salt);
}

}  // namespace game::BrevaltCOnline
