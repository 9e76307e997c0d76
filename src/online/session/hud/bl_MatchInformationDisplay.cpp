#include "online/session/hud/bl_MatchInformationDisplay.h"

#include "core/Lower.h"
#include "core/ModeRules.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/RealtimeClient.h"
#include "online/lobby/Configuration.h"
#include "online/session/NetCore.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_Extensions.h"
#include "online/session/chat/Chat.h"
#include "player/LocalPlayer.h"

namespace game::TarnwickOnline {

// The name of the map, as the player read it when he chose it.
static std::string TitleOf(const std::string& map) {
    const std::string title = Configuration::Data().GetMapInfo(map).Name;
    return Upper(title.empty() ? map : title);
}

// The player's first body may exist already.
void bl_MatchInformationDisplay::Start() {
    RootAlpha->alpha = 0;
    bl_EventHandler::onLocalPlayerSpawn->Add(*this, &bl_MatchInformationDisplay::OnSpawn);
    if (LocalPlayer::Instance()) OnSpawn();
}

void bl_MatchInformationDisplay::OnSpawn() {
    if (!std::exchange(isShown, true)) DisplayInfo();
}

void bl_MatchInformationDisplay::DisplayInfo() {
    const ServerRoomInfo& room = NetCore::LastSelectedRoom();
    MapNameText->SetText(AsTyped(TitleOf(room.MapName)));
    DateText->SetText(fakeDate);
    GameModeText->SetText(Upper(LabelOf(room.Mode)));
    const bool inTeams = ModeRules::Current().FightsInTeams();
    TeamText->SetText(inTeams ? Upper(bl_Extensions::GetTeamName(bl_Extensions::GetPlayerTeam(Realtime().Me()))) : "");
    shownAt = Time().Now() + Delay;
}

void bl_MatchInformationDisplay::Update() {
    const auto since = float(Time().Now() - shownAt);
    const float comes = since / FadeDuration, goes = (2 * FadeDuration + VisibleTime - since) / FadeDuration;
    const auto chat = Chat::Instance();  // a large chat would cover half of the text
    RootAlpha->alpha = isShown && !(chat && chat->IsLarge()) ? Math::Clamp01(std::min(comes, goes)) : 0;
}

}  // namespace game::TarnwickOnline
