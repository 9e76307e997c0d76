#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace engine {

// A fingerprint that names things: files that are kept, players to others. Two texts can be made to have the same.
std::array<uint8_t, 16> Md5(std::string_view bytes);

}  // namespace engine
