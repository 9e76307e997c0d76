#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "engine/base/DateTime.h"

namespace game {

// What the game asks of public servers.
class VeltroServer {
public:
    static DateTime FromUnixTimeSeconds(int64_t seconds) { return DateTime::FromUnixSeconds(double(seconds)); }
    static void Log(std::string_view message);

    class Time {
    public:
        // Asks a time service once for the seconds since 1970. Without an answer nobody is called.
        static void GetServerTime(std::function<void(int64_t)> done);
    };
};

}  // namespace game
