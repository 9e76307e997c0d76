#pragma once

#include <string_view>

namespace game {

// The log of the game's own code. One switch silences all of it.
class LoggerHelper {
public:
    static void Log(std::string_view message);
    static void LogWarning(std::string_view message);
    static void LogError(std::string_view message);
    // With the caller's label, usually its class name: "[Label]: message".
    static void Log(std::string_view scriptName, std::string_view message);
    static void LogWarning(std::string_view scriptName, std::string_view message);
    static void LogError(std::string_view scriptName, std::string_view message);

    static void SetUseLogging(bool on);
};

}  // namespace game
