#include "online/session/hud/bl_RoundFinishScreen.h"

#include <algorithm>

#include "core/Format.h"
#include "core/Lower.h"
#include "core/ShownName.h"
#include "online/session/bl_GameTexts.h"
#include "online/session/bl_RoomSettings.h"

namespace game::TarnwickOnline {

void bl_RoundFinishScreen::Show(const std::string& winner) {
    const auto room = bl_RoomSettings::Instance();
    const bool isLast = !room || room->CurrentRoomInfo.roundStyle == RoundStyle::OneMacht;
    FinalUIText->SetText(isLast ? bl_GameTexts::FinalOneMatch : bl_GameTexts::FinalRounds);
    FinalWinnerText->SetText(Format("{0} {1}", ShownName(winner, "Player"), Upper(bl_GameTexts::FinalWinner)));
    content->SetActive(true);
}

void bl_RoundFinishScreen::SetCountdown(int seconds) { FinalCountText->SetText(std::to_string(std::max(seconds, 0))); }

}  // namespace game::TarnwickOnline
