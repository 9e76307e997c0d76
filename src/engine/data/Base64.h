#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Forward.h"

namespace engine {

// Returns the bytes as Base64 text in the standard alphabet, with padding.
std::string ToBase64(std::span<const uint8_t> bytes);
// Returns nothing if `text` is no such text.
std::optional<std::vector<uint8_t>> FromBase64(std::string_view text);

}  // namespace engine
