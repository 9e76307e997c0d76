/*
 * Keeps the days on which the game was started as one comma-separated text in the preferences.
 * Initialize adds today and saves only if that day is new, while the count is read back through
 * Load each time, with nothing cached in between.
 */
#include "menu/LaunchDaysTracker.h"

#include "core/Format.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/data/Preferences.h"

namespace game {

namespace Features::Trackers {

static constexpr const char* key = "tracker.launchdays.dates";
static constexpr const char* pattern = "yyyy-MM-dd";

std::set<DateTime> LaunchDaysTracker::Load() {
    std::set<DateTime> days;
    const std::string text = Preferences().GetText(key);
    // A piece that doesn't parse is skipped, and so drops out of the stored text when the next new
    // day is saved. With two days of ten characters, the comma is found at 10, the next start is
    // 11, and the loop ends with start at 22.
    for (size_t start = 0; start < text.size();) {
        const size_t end = std::min(text.find(',', start), text.size());
        if (const auto day = DateTime::Parse(text.substr(start, end - start), pattern)) days.insert(*day);
        start = end + 1;
    }
    return days;
}

void LaunchDaysTracker::Initialize() {
    const DateTime today = Time().LocalDate().Date();
    std::set<DateTime> days = Load();
    // The insert fails if today is already in the set, so further starts on the same day write
    // nothing.
    if (!days.insert(today).second) {
        Log::Info(Format("[Tracker] Launch for today already recorded: {0}", today.Format(pattern)));
        return;
    }
    std::string text;
    for (const DateTime& day : days) text += (text.empty() ? "" : ",") + day.Format(pattern);
    Preferences().SetText(key, text);
    Preferences().Save();
    Log::Info(
        Format("[Tracker] New launch day recorded: {0}. Total unique days: {1}", today.Format(pattern), days.size()));
}

int LaunchDaysTracker::GetUniqueLaunchDaysCount() { return int(Load().size()); }

void LaunchDaysTracker::ClearSaved() {
    Preferences().Delete(key);
    Preferences().Save();
}

}  // namespace Features::Trackers

}  // namespace game
