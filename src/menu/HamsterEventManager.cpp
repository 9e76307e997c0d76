/*
 * Counts spawned characters in the preferences and trades a full count for a numbered code.
 * AddSpawnedCount raises the count, UpdateProgress resets it and raises the iteration, and GetCode
 * makes or repeats the code of that iteration, so it belongs after a successful UpdateProgress.
 */
#include "menu/HamsterEventManager.h"

#include "engine/base/Log.h"
#include "engine/data/Preferences.h"
#include "engine/data/Stored.h"
#include "engine/platform/Platform.h"
#include "menu/HamsterEventButton.h"

namespace game {

int HamsterEventManager::Progress() { return Preferences().GetInt("HamsterEventProgress"); }

void HamsterEventManager::AddSpawnedCount(std::string_view currentCharacterName) {
    // Only the last name is remembered, so A, A, B, A counts three.
    if (Preferences().GetText("LastCharacterName") == currentCharacterName) return;
    Preferences().SetText("LastCharacterName", currentCharacterName);
    Preferences().Add("HamsterEventProgress", 1);
    const HamsterEventButton* button = HamsterEventButton::Instance();
    if (Progress() >= needSpawnObjects && button && button->notificator) button->notificator->SetActive(true);
}

bool HamsterEventManager::UpdateProgress() {
    int iteration = 0;
    const Storing finished = Preferences().Change([&] {
        if (Progress() < needSpawnObjects) return false;
        iteration = Preferences().GetInt("HamsterProgressIteration") + 1;
        // Progress beyond the target is dropped, not carried over.
        Preferences().SetInt("HamsterEventProgress", 0);
        Preferences().SetInt("HamsterProgressIteration", iteration);
        return true;
    });
    if (finished != Storing::Done) return false;
    if (const auto* button = HamsterEventButton::Instance(); button && button->notificator)
        button->notificator->SetActive(false);
    Log::Info("Hamster Progress updated:" + std::to_string(iteration));
    return true;
}

// Becomes true when GetCode stores the first code, not at the exchange itself.
bool HamsterEventManager::PrizeWasRecieved() { return Preferences().Has("CodesHistory0"); }

std::string HamsterEventManager::GetCode() {
    const int iteration = Preferences().GetInt("HamsterProgressIteration");
    // After the first exchange the iteration is 1, so the key is "CodesHistory0" and the code ends
    // in 1. Later calls in that iteration return the stored text.
    const std::string key = "CodesHistory" + std::to_string(iteration - 1);
    if (Preferences().Has(key)) {
        Log::Info("Get from history");
        return Preferences().GetText(key);
    }
    Log::Info("Get the new code");
    const std::string code = Platform().Setting("hamsterCodePrefix") + std::to_string(iteration);
    Preferences().SetText(key, code);
    return code;
}

}  // namespace game
