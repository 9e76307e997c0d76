#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <string_view>

#include "content/SaveRecords.h"

namespace game {

// Reads maps and compositions, for RecordFile and by itself. They come from other players, too: one that holds more
// than the game can show is refused.
struct SaveReader {
    static constexpr std::string_view tooMuch = "it holds too much";  // the problem then

    static std::optional<SaveData> Read(std::string_view text, std::string* problem);
    template <std::same_as<SaveData> T> static std::optional<T> Read(std::string_view text, std::string* problem) {
        return Read(text, problem);
    }
};

}  // namespace game
