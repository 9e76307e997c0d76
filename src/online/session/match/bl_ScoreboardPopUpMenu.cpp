/*
 * Fills the menu for the clicked row and acts on the chosen option. Between the two clicks only
 * the player's number is kept, and he is looked up in the room again when an option is chosen.
 */
#include "online/session/match/bl_ScoreboardPopUpMenu.h"

#include "core/ShownName.h"
#include "engine/net/RealtimeClient.h"
#include "online/lobby/Leaderboard.h"
#include "online/session/match/bl_KickVotation.h"

namespace game::TarnwickOnline {

void bl_ScoreboardPopUpMenu::OnPlayerClicked(const Player* player, Vector3 place) {
    target = player ? player->Number() : 0;
    nameText->SetText(player ? ShownName(*player) : "Bot");
    FilterMenuOptions({.IsLocalPlayer = player && player->IsMe(), .IsBot = !player});
    content->GetTransform().SetPosition(place);
    SetActive(true);
}

void bl_ScoreboardPopUpMenu::FilterMenuOptions(const MenuFilter& filter) {
    // Both rules must allow an option. One with only AllowedForBots set can be clicked for a bot
    // or another player, but not for oneself.
    for (const MenuOptions& option : options)
        option.OptionButton->SetInteractable(!(filter.IsBot && !option.AllowedForBots) &&
                                             !(filter.IsLocalPlayer && !option.AllowedForLocal));
}

void bl_ScoreboardPopUpMenu::OnOptionClicked(int index) {
    const Room* room = Realtime().CurrentRoom();
    const auto votes = bl_KickVotation::Instance();
    // Only the first option does something here; each option closes the menu and the leaderboard.
    if (index == 0 && room && votes) votes->RequestKick(room->Find(target));
    SetActive(false);
    if (const auto board = Leaderboard::Instance()) board->Hide();
}

}  // namespace game::TarnwickOnline
