#include "online/lobby/GameModeVisibility.h"

#include "online/lobby/Configuration.h"
#include "online/session/NetCore.h"

namespace game::TarnwickOnline {

// Whether the room plays this mode. The soccer map always means soccer, whatever mode the room names.
static bool IsPlayed(GameMode mode) {
    const ServerRoomInfo& room = NetCore::LastSelectedRoom();
    return room.Mode == mode || (mode == GameMode::Soccer &&
                                 Configuration::Data().GetMapInfo(room.MapName).Type == Map::MapType::SoccerPlay);
}

// Never hides the button for leaving a car, which players also need during a soccer match.
bool HideIfGameModeIs::ShouldHide() const {
    if (_targeMode == GameMode::Soccer && Name() == "ButtonExit")
        for (const GameObject* above = gameObject.Parent(); above; above = above->Parent())
            if (above->name == "MobileUICar") return false;
    return IsPlayed(_targeMode);
}

void HideIfGameModeIs::Wake() {
    if (GameStatus::IsOnline()) gameObject.SetActive(!ShouldHide());
}

void HideIfGameModeIs::OnEnable() {
    if (GameStatus::IsOnline() && ShouldHide()) gameObject.SetActive(false);
}

bool ShowIfGameModeIs::ShouldShow() const { return IsPlayed(_targeMode); }

void ShowIfGameModeIs::Wake() {
    if (GameStatus::IsOnline()) gameObject.SetActive(ShouldShow());
}

void ResizeRectIfGameModeIs::OnEnable() {
    const ServerRoomInfo& room = NetCore::LastSelectedRoom();
    if (!_target || !GameStatus::IsOnline() || room.Mode != _targetMode) return;
    const bool isCity = room.MapName == "RP_City" || room.MapName == "Rp_City";
    if (_targetMode != GameMode::RolePlay || isCity) _target->SetSize({_targetWidth, _target->Size().y});
}

}  // namespace game::TarnwickOnline
