/*
 * Passes a player's choices on to the parts of the game that carry them out: a pause to the
 * crosshair and the listeners of onGamePause, a team to the kill feed and the game manager,
 * leaving to NetCore. Only the pause is remembered here. Each manager is looked up at the moment
 * of use and left out if there is none, so the other steps still happen.
 */
#include "online/session/match/bl_RoomMenu.h"

#include "engine/base/Log.h"
#include "online/session/NetCore.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_GameManager.h"
#include "online/session/bl_GameTexts.h"
#include "online/session/bl_RoomCamera.h"
#include "online/session/match/bl_KillFeed.h"
#include "online/session/match/bl_MatchTimeManager.h"
#include "player/MainUIManager.h"

namespace game::TarnwickOnline {

void bl_RoomMenu::TogglePause() {
    const auto match = bl_GameManager::Instance();
    // While the match is finishing, the pause can be neither begun nor ended.
    if (match && match->GameMatchState() == MatchState::Finishing) return;
    isPaused = !isPaused;
    if (const auto hud = MainUIManager::Instance(); hud && hud->crossHair) hud->crossHair->SetActive(!isPaused);
    bl_EventHandler::onGamePause->Raise(isPaused);
}

void bl_RoomMenu::JoinTeam(Team team) {
    // Where all play in one team, the message names no team.
    if (const auto feed = bl_KillFeed::Instance())
        feed->SendTeamHighlightMessage(bl_RealtimeHelper::isOneTeamMode()
                                           ? bl_GameTexts::JoinedInMatch
                                           : bl_GameTexts::JoinIn + bl_Extensions::GetTeamName(team));
    if (const auto match = bl_GameManager::Instance()) match->SpawnPlayer(team);
}

// Things that the player has placed stay for the others, also for players who join later.
void bl_RoomMenu::LeaveRoom() {
    if (NetCore* core = NetCore::Instance()) core->ExitOnlineSessionToMainMenu();
}

// Shows the map until the menu opens, which takes a moment.
void bl_RoomMenu::OnLeftRoom() {
    Log::Info("Local client left the room");
    if (const auto camera = bl_RoomCamera::Instance()) camera->SetActive(true);
    if (const auto clock = bl_MatchTimeManager::Instance()) clock->SetEnabled(false);
}

}  // namespace game::TarnwickOnline
