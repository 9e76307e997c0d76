#include "online/session/match/MatchScorePanel.h"

#include "core/Format.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_GameTexts.h"

namespace game::TarnwickOnline {

void MatchScorePanel::Wake() { bl_EventHandler::onUIMaskChanged->Add(*this, &MatchScorePanel::OnMaskChanged); }

void MatchScorePanel::OnMaskChanged(RoomUILayers shown) {
    gameObject.SetActive(bl_Extensions::IsEnumFlagPresent(shown, RoomUILayers::TopScoreBoard));
}

void MatchScorePanel::ShowLeader(const std::string& name) {
    leader->SetActive(!name.empty());
    ScoreText->SetText(Format(bl_GameTexts::PlayerStart, AsTyped(name)));
}

void MatchScorePanel::SetScores(int team1, int team2) {
    teams->SetActive(true);
    Team1ScoreText->SetText(std::to_string(team1));
    Team2ScoreText->SetText(std::to_string(team2));
}

}  // namespace game::TarnwickOnline
