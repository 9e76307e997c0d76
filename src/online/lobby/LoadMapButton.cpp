#include "online/lobby/LoadMapButton.h"

#include "engine/ui/Button.h"
#include "menu/CurrentGameData.h"
#include "menu/MainMenu.h"
#include "online/lobby/Configuration.h"
#include "online/session/NetCore.h"

namespace game::TarnwickOnline {

void LoadMapButton::Start() { GetComponent<Button>()->OnClick.Add(*this, &LoadMapButton::LoadMap); }

void LoadMapButton::LoadMap() {
    const MapInfoPreset map = Configuration::Data().GetMapInfo(_map);
    CurrentGameData::SingleModType = SingleModType::Default;
    NetCore::ChangeGameType(NetCore::GameStatusType::Offline);
    if (game::MainMenu* menu = game::MainMenu::Instance()) menu->LoadMap(map.Id, map.Name, -1, nullptr);
}

}  // namespace game::TarnwickOnline
