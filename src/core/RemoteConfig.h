#pragma once

#include <charconv>
#include <stdexcept>
#include <string>
#include <type_traits>

#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "core/Lower.h"
#include "engine/platform/Platform.h"

namespace game {

// Settings that the game's maker can change for all players.
class RemoteConfig {
public:
    static bool IsReady() { return Platform().remoteSettings.IsReady(); }

    // Returns the setting, or `otherwise` if there is none. Throws std::invalid_argument if its text can't be read as a
    // T.
    template <class T> static T GetValue(const std::string& key, T otherwise) {
        const std::string text = IsReady() ? Platform().remoteSettings.Get(key, missing) : missing;
        if (text == missing) return otherwise;
        if constexpr (std::is_same_v<T, std::string>) {
            return text;
        } else {
            T value;
            if (!Read(text, value)) throw std::invalid_argument("the setting " + key + " has the wrong form: " + text);
            return value;
        }
    }

private:
    static bool Read(const std::string& text, bool& value) {
        value = Lower(text) == "true";
        return value || Lower(text) == "false";
    }
    template <class T> static bool Read(const std::string& text, T& number) {
        const char* const last = text.data() + text.size();
        const auto [end, error] = std::from_chars(text.data(), last, number);
        return error == std::errc() && end == last;
    }

    static inline const std::string missing{"\0", 1};
};

namespace TarnwickOnline {

// The same for online play. It also logs every value that it returns.
class RemoteConfig : public game::RemoteConfig {
public:
    template <class T> static T GetValue(const std::string& key, T otherwise) {
        const T value = game::RemoteConfig::GetValue(key, otherwise);
        LoggerHelper::Log(Format("RemoteConfig: {0} == {1} | {2}", key, value, otherwise));
        return value;
    }
};

}  // namespace TarnwickOnline

}  // namespace game
