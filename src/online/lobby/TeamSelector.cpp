#include "online/lobby/TeamSelector.h"

#include <algorithm>
#include <cmath>

#include "core/Format.h"
#include "engine/base/Clock.h"
#include "engine/net/RealtimeClient.h"
#include "modes/arena/TeamBattle.h"
#include "online/lobby/Leaderboard.h"
#include "online/play/BattlePlaces.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_GameManager.h"
#include "online/session/bl_RoomCamera.h"
#include "online/session/chat/VoiceManager.h"
#include "player/MainUIManager.h"
#include "services/AdsManager.h"

namespace game::TarnwickOnline {

void TeamSelector::SetBodyShown(bool shown) {
    if (NetPlayer* own = NetPlayer::Instance())
        ViewOf(own->gameObject)->Call(&NetPlayer::SetSyncActive, Target::All.LatestOnly(), shown);
}

// Hides the avatar, as the others could shoot at a player who is still choosing, and shows him the map from a fixed
// view.
void TeamSelector::StepAside() {
    SetBodyShown(false);
    const auto camera = bl_RoomCamera::Instance();
    if (!camera) return;
    const auto places = BattlePlaces::Instance();
    if (places && places->view) camera->transform.SetPose(places->view->Position(), places->view->Rotation());
    camera->SetActive(true);
}

void TeamSelector::Show() {
    panel->SetActive(true);
    _menuTimer->fillAmount = 0;
    StepAside();
    if (const auto voice = VoiceManager::Instance()) voice->StopRecording();
    if (const auto board = Leaderboard::Instance()) board->HideLoaderPopup();
    if (const auto hud = MainUIManager::Instance()) hud->SetActiveDeathScreen(false);
    Leaderboard::CoverPlayScreen();
}

void TeamSelector::Hide() {
    if (!IsOpen()) return;
    panel->SetActive(false);
    Leaderboard::CoverPlayScreen();
    SetBodyShown(true);
    if (const auto camera = bl_RoomCamera::Instance()) camera->SetActive(!NetPlayer::Instance());
}

bool TeamSelector::MayChoose() {
    const TeamBattle* battle = TeamBattle::Instance();
    return battle && (battle->IsMasterStartsGame || battle->DecidesHere());
}

void TeamSelector::Update() {
    if (!IsOpen()) return;
    const bool mayChoose = MayChoose();
    _waitTitle->gameObject.SetActive(!mayChoose);
    timeLeft->gameObject.SetActive(mayChoose);
    for (const auto& choice : choices) choice->SetInteractable(mayChoose);
    if (!mayChoose || _menuTimer->fillAmount >= 1) return;
    constexpr float longest = 20;  // seconds
    _menuTimer->fillAmount = std::min(_menuTimer->fillAmount + Time().Delta() / longest, 1.0f);
    timeLeft->SetText(
        Format("{0:0} s left. Friends can also join later.", std::ceil(longest * (1 - _menuTimer->fillAmount))));
    if (_menuTimer->fillAmount >= 1) Leave("You did not choose a team in time.");
}

void TeamSelector::SetTeam(TeamType team) {
    TeamBattle* battle = TeamBattle::Instance();
    const auto match = bl_GameManager::Instance();
    if (!IsOpen() || !battle || !match || !MayChoose()) return;
    PlayerTeam = team;
    panel->SetActive(false);
    Leaderboard::CoverPlayScreen();
    match->SpawnPlayer(team == TeamType::Alpha ? Team::Team1 : Team::Team2);
    if (NetPlayer* own = NetPlayer::Instance()) own->SetTeam(team);
    battle->Join(team);
}

void TeamSelector::Leave(const std::string& why) {
    AdsManager::ShowInterstitial();
    if (NetCore* core = NetCore::Instance()) core->ExitOnlineSessionToMainMenu(why);
}

}  // namespace game::TarnwickOnline
