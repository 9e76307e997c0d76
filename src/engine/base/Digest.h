#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace engine {

// Returns a fingerprint for file names. Not for secrets, as somebody can make two texts that have the same one.
std::array<uint8_t, 16> Md5(std::string_view text);
// Returns a signature that proves knowledge of the key without showing it (HMAC-SHA-256).
std::array<uint8_t, 32> Sign(std::string_view key, std::string_view text);

}  // namespace engine
