#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "content/SaveRecords.h"

namespace game {

// Reads maps and compositions that come from other players: one that holds more than the game can show is refused.
// What the player has saved himself opens in any case.
struct SaveReader {
    static constexpr std::string_view tooMuch = "it holds too much";  // the problem then

    static std::optional<SaveData> Read(std::string_view text, std::string* problem);
};

}  // namespace game
