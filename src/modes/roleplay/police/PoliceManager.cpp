#include "modes/roleplay/police/PoliceManager.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/net/RealtimeClient.h"
#include "modes/roleplay/RPStartWindow.h"
#include "modes/roleplay/police/Policeman.h"
#include "modes/roleplay/quests/QuestManager.h"
#include "online/session/NetPlayer.h"

namespace game {

using PoliceCall = void (Policeman::*)(int, const CallInfo&);

// Calls a method of the policeman, who reacts on his own device. A dead player has no body to name by its view, but the
// call also carries its sender.
static void Tell(const Policeman& policeman, PoliceCall method) {
    const NetPlayer* own = NetPlayer::Instance();
    policeman.View().Call(method, Target::All, own ? own->ViewId() : 0);
}

static void TellPolice(PoliceCall method) {
    for (const Policeman* policeman : FindComponents<Policeman>(true)) Tell(*policeman, method);
}

void PoliceManager::Call(const Policeman& newcomer) const {
    if (CurrentWantedRating > 0) Tell(newcomer, &Policeman::SuggestPoliceCallQuest);
}

void PoliceManager::OnKill(Player&) {
    constexpr int starsOfMurder = 3;
    SetCurrentWantedRating(starsOfMurder);
    const RolesConfig::Role* role = NetPlayer::OwnRole();
    QuestManager* jobs = QuestManager::Instance();
    if (jobs && role && role->type == RolesConfig::Policeman) jobs->FailAllQuests();
    TellPolice(&Policeman::SuggestPoliceCallQuest);
}

void PoliceManager::SetCurrentWantedRating(int stars) {
    CurrentWantedRating = float(stars);
    DecreaseWantedRating();
}

void PoliceManager::SetMaxWantedRating() { SetCurrentWantedRating(int(wantedStars.size())); }

void PoliceManager::DecreaseWantedRating() {
    StopRoutine(wantedRatingResetCoroutine);
    wantedRatingResetCoroutine = StartRoutine(RunDown());
}

// Lets the stars run out. They stay while the player is choosing another role, since nobody could catch him then.
Routine PoliceManager::RunDown() {
    const float start = CurrentWantedRating, duration = start * oneStarTime;
    const auto isHidden = [] {
        const RPStartWindow* roles = RPStartWindow::Instance();
        return roles && roles->isRoleChanging;
    };
    for (float elapsed = 0; elapsed < duration; co_await NextFrame()) {
        if (!isHidden()) elapsed += Time().Delta();
        CurrentWantedRating = start * (1 - std::min(1.0f, elapsed / duration));
    }
    CurrentWantedRating = 0;
    OnWantedRatingReset();
}

void PoliceManager::OnWantedRatingReset() { TellPolice(&Policeman::FailPoliceCallQuest); }

void PoliceManager::ResetWantedRating() {
    StopRoutine(wantedRatingResetCoroutine);
    CurrentWantedRating = 0;
    lastWanted.reset();
    ShowStars();
}

bool PoliceManager::IsWanted() const {
    constexpr float longestWay = 3;  // seconds
    return CurrentWantedRating > 0 || (lastWanted && Time().Now() < *lastWanted + longestWay);
}

void PoliceManager::Update() {
    if (CurrentWantedRating > 0) lastWanted = Time().Now();
    ShowStars();
    // A policeman's own body is inactive while he drives.
    if (const NetPlayer* own = NetPlayer::Instance(); own && own->policeman) own->policeman->AskAboutNextCriminal();
}

void PoliceManager::ShowStars() const {
    for (size_t i = 0; i < wantedStars.size(); ++i)
        if (wantedStars[i]) wantedStars[i]->fillAmount = std::clamp(CurrentWantedRating - float(i), 0.0f, 1.0f);
    const auto row = wantedStars.empty() || !wantedStars.front() ? nullptr : wantedStars.front()->gameObject.Parent();
    if (row && row->ActiveSelf() != (CurrentWantedRating > 0)) row->SetActive(CurrentWantedRating > 0);
}

// --- Players who leave ---

// Ends the chase of a player who has left, and closes an offer to chase him.
void PoliceManager::OnPlayerLeft(Player& leaver) {
    const NetPlayer* own = NetPlayer::Instance();
    if (auto* policeman = own ? own->GetComponent<Policeman>() : nullptr) policeman->Forget(leaver.Number());
}

}  // namespace game
