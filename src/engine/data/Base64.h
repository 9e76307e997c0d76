#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Forward.h"

namespace engine {

// Bytes as text of the standard alphabet, padded.
std::string ToBase64(std::span<const uint8_t> bytes);
// Nothing when the text is anything else.
std::optional<std::vector<uint8_t>> FromBase64(std::string_view text);

}  // namespace engine
