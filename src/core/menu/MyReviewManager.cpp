/*
 * Records the days on which the game was started as a comma-separated list in the preferences, and
 * asks for a store review when that list holds exactly two. Start counts today before it looks at
 * the number. The request goes through two awaited store calls, and the flag that ends the asking
 * is stored after the second succeeds. StoreOpener opens a store page, by link if the store itself
 * does not.
 */
#include "core/menu/MyReviewManager.h"

#include "core/Format.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/data/Preferences.h"
#include "engine/net/Web.h"
#include "engine/platform/Platform.h"

namespace game {

namespace Features::Trackers {

namespace {
constexpr const char* key = "tracker.launchdays.dates";
constexpr const char* pattern = "yyyy-MM-dd";
}  // namespace

std::set<DateTime> LaunchDaysTracker::Load() {
    std::set<DateTime> days;
    const std::string text = Preferences().GetText(key);
    for (size_t start = 0; start < text.size();) {
        // The last piece has no comma after it, so npos is cut to the text's size. Two dates of 10
        // characters make a text of 21: the pieces are 0 to 10 and 11 to 21, then start is 22 and
        // the loop ends. Pieces that do not parse are dropped.
        const size_t end = std::min(text.find(',', start), text.size());
        if (const auto day = DateTime::Parse(text.substr(start, end - start), pattern)) days.insert(*day);
        start = end + 1;
    }
    return days;
}

void LaunchDaysTracker::Initialize() {
    const DateTime today = Time().LocalDate().Date();
    std::set<DateTime> days = Load();
    // A set holds a day once, so a second start on the same day writes nothing.
    if (!days.insert(today).second) {
        Log::Info(Format("[Tracker] Launch for today already recorded: {0}", today.Format(pattern)));
        return;
    }
    std::string text;
    for (const DateTime& day : days) text += (text.empty() ? "" : ",") + day.Format(pattern);
    Preferences().SetText(key, text);
    Preferences().Save();
    Log::Info(Format("[Tracker] New launch day recorded: {0}. Total unique days: {1}", today.Format(pattern),
                     days.size()));
}

int LaunchDaysTracker::GetUniqueLaunchDaysCount() { return int(Load().size()); }

void LaunchDaysTracker::ClearSaved() {
    Preferences().Delete(key);
    Preferences().Save();
}

}  // namespace Features::Trackers

void MyReviewManager::Start() {
    Features::Trackers::LaunchDaysTracker::Initialize();
    // A request that fails on the second day is repeated at the next start that day, but no longer
    // once a third day is counted.
    if (Preferences().GetInt("review_shown") == 0 &&
        Features::Trackers::LaunchDaysTracker::GetUniqueLaunchDaysCount() == 2)
        AskForReview();
}

Task<> MyReviewManager::AskForReview() {
    Log::Info("MyReviewManager: Requesting review flow...");
    const StoreAnswer request = co_await Platform().store.RequestReview();
    if (!request.error.empty()) {
        Log::Error("MyReviewManager: Error requesting review flow: " + request.error);
        co_return;
    }
    if (!request.ticket) {
        Log::Error("MyReviewManager: PlayReviewInfo is null after request");
        co_return;
    }
    Log::Info("MyReviewManager: Launching review flow...");
    const StoreAnswer launch = co_await Platform().store.ShowReview();
    if (!launch.error.empty()) {
        Log::Error("MyReviewManager: Error launching review flow: " + launch.error);
        co_return;
    }
    Preferences().SetInt("review_shown", 1);
    Preferences().Save();
    Log::Info("MyReviewManager: Review shown and saved to the preferences");
}

void StoreOpener::OpenStorePage(const std::string& packageName) {
    if (Platform().store.OpenPage(packageName)) return;
    const std::string host = Platform().Setting("storeAddress");
    Platform().OpenLink(host + "/store/apps/details?id=" + WebEncode(packageName));
}

}  // namespace game
