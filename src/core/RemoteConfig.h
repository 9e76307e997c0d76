#pragma once

#include <charconv>
#include <stdexcept>
#include <string>
#include <type_traits>

#include "engine/platform/Platform.h"

namespace game {

// Settings that the maker can change for everybody.
class RemoteConfig {
public:
    static bool IsReady() { return Platform().remoteSettings.IsReady(); }

    // The setting, or the default while there is none. Throws std::invalid_argument for a text that is no T.
    template <class T> static T GetValue(const std::string& key, T otherwise) {
        const std::string text = IsReady() ? Platform().remoteSettings.Get(key, missing) : missing;
        if (text == missing) return otherwise;
        if constexpr (std::is_same_v<T, std::string>) {
            return text;
        } else if constexpr (std::is_same_v<T, bool>) {
            if (text == "true" || text == "True") return true;
            if (text == "false" || text == "False") return false;
        } else {
            T number;
            const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
            if (error == std::errc() && end == text.data() + text.size()) return number;
        }
        if constexpr (!std::is_same_v<T, std::string>)
            throw std::invalid_argument("the setting " + key + " has the wrong form: " + text);
    }

private:
    static inline const std::string missing{"\0", 1};
};

namespace TarnwickOnline {
using game::RemoteConfig;
}

}  // namespace game
