#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "content/SaveRecords.h"

namespace game {

// Reads saved maps and compositions of other players. It refuses those that contain more than the game can show. The
// player's own saves always open.
struct SaveReader {
    static constexpr std::string_view tooMuch = "it holds too much";  // the error text for such saves

    static std::optional<SaveData> Read(std::string_view text, std::string* problem);
};

}  // namespace game
