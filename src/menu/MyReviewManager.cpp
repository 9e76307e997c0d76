/*
 * Decides when to ask the player for a store review and runs the request. Both Start methods lead
 * to AskForReview, which lets one request through at a time, and RequestReview then asks the store
 * in two steps.
 */
#include "menu/MyReviewManager.h"

#include <utility>

#include "engine/base/Log.h"
#include "engine/data/Preferences.h"
#include "engine/platform/Platform.h"
#include "menu/LaunchDaysTracker.h"

namespace game {

void MyReviewManager::Start() {
    Features::Trackers::LaunchDaysTracker::Initialize();
    if (Features::Trackers::LaunchDaysTracker::GetUniqueLaunchDaysCount() == 2) AskForReview();
}

void TarnwickOnline::MyReviewManager::Start() {
    const int opens = Preferences().GetInt("Opens") + 1;
    Preferences().SetInt("Opens", opens);
    if (opens == 2) AskForReview();
}

Task<> MyReviewManager::AskForReview() {
    // The saved mark is checked first, so the flag is set only if a request really follows.
    if (Preferences().GetInt("review_shown") != 0 || std::exchange(*isAsking, true)) co_return;
    co_await RequestReview();
    // Reached after a failure too, since RequestReview returns early instead of throwing.
    isAsking = false;
}

Task<> MyReviewManager::RequestReview() {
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
    // Saved only after the store has shown the review without an error, so a failed attempt does
    // not count as asked.
    Preferences().SetInt("review_shown", 1);
    Preferences().Save();
    Log::Info("MyReviewManager: Review shown and saved to the preferences");
}

}  // namespace game
