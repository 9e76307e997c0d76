#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace engine {

// A fingerprint that names files. Not for secrets: two texts can be made to have the same one.
std::array<uint8_t, 16> Md5(std::string_view text);
// Proves knowledge of the key without showing it (HMAC-SHA-256).
std::array<uint8_t, 32> Sign(std::string_view key, std::string_view text);

}  // namespace engine
