#include "core/Analytics.h"

#include <charconv>

#include "engine/base/Static.h"
#include "engine/data/Preferences.h"
#include "engine/math/MathHelpers.h"

namespace game::PellionCOnline::Analytics {

namespace {

// Counts a new session when the figures are used for the first time in a run.
struct Session {
    Session() { Preferences().SetInt("session_number", Preferences().GetInt("session_number") + 1); }
};
Static<Session> session;

int64_t Read(const char* key) {
    *session;
    const std::string text = Preferences().GetText(key, "0");
    int64_t seconds = 0;
    std::from_chars(text.data(), text.data() + text.size(), seconds);
    return seconds;
}

void Write(const char* key, int64_t seconds) {
    *session;
    Preferences().SetText(key, std::to_string(seconds));
}

constexpr const char* total = "total_playtime_sec";
constexpr const char* offline = "total_playtime_offline_sec";
constexpr const char* online = "total_playtime_online_sec";

}  // namespace

int64_t Analytics::TotalPlaytimeSec() { return Read(total); }
int64_t Analytics::TotalPlaytTimeOfflineSec() { return Read(offline); }
int64_t Analytics::TotalPlaytTimeOnlineSec() { return Read(online); }
void Analytics::SetTotalPlaytimeSec(int64_t seconds) { Write(total, seconds); }
void Analytics::SetTotalPlaytTimeOfflineSec(int64_t seconds) { Write(offline, seconds); }
void Analytics::SetTotalPlaytTimeOnlineSec(int64_t seconds) { Write(online, seconds); }

int Analytics::DaysInGame() { return Math::RoundToInt(float(TotalPlaytimeSec()) / 86400) + 1; }

int Analytics::SessionNumber() {
    *session;
    return Preferences().GetInt("session_number");
}

void Analytics::SetSessionNumber(int number) {
    *session;
    Preferences().SetInt("session_number", number);
}

ValueTable Analytics::DefaultData() {
    return {{"total_playtime_min", TotalPlaytimeMin()},
            {"total_playtime_sec", TotalPlaytimeSec()},
            {"days_in_game", DaysInGame()},
            {"session_number", SessionNumber()},
            {"total_playtime_offline_sec", TotalPlaytTimeOfflineSec()},
            {"total_playtime_offline_min", TotalPlaytimeOfflineMin()},
            {"total_playtime_online_sec", TotalPlaytTimeOnlineSec()},
            {"total_playtime_online_min", TotalPlaytimeOnlineMin()}};
}

}  // namespace game::PellionCOnline::Analytics
