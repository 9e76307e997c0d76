#include "core/Analytics.h"

#include <charconv>

#include "engine/base/Static.h"
#include "engine/data/Preferences.h"
#include "engine/math/MathHelpers.h"

namespace game::PellionCOnline::Analytics {

namespace {

// The first use in a run counts a session.
struct Session {
    Session() { Preferences().SetInt("session_number", Preferences().GetInt("session_number") + 1); }
};
Static<Session> session;

}  // namespace

int64_t Analytics::TotalPlaytimeSec() {
    *session;
    const std::string text = Preferences().GetText("total_playtime_sec", "0");
    int64_t seconds = 0;
    std::from_chars(text.data(), text.data() + text.size(), seconds);
    return seconds;
}

void Analytics::SetTotalPlaytimeSec(int64_t seconds) {
    *session;
    Preferences().SetText("total_playtime_sec", std::to_string(seconds));
}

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
            {"session_number", SessionNumber()}};
}

}  // namespace game::PellionCOnline::Analytics
