#include "online/lobby/MultiplayerWindowServerMap.h"

#include "menu/MapTile.h"
#include "online/lobby/MultiplayerWindow.h"
#include "online/lobby/MultiplayerWindowModule_Create.h"
#include "services/AnalticsManager.h"

namespace game::TarnwickOnline {

void MultiplayerWindowServerMap::Set(const MapInfoPreset& map, ToggleGroup& group) {
    MapInfo = map;
    gameObject.name = "ServerMap_" + map.Id;
    _toggle->SetGroup(&group);
    _preview->sprite = MapPicture(map.Id);
    _name->SetText(map.Name);
    if (!map.IsNew) return;
    _markNew->nameToSave = "MultMap_" + map.Name;
    _markNew->Initialize();
    _markNew->TrySwitchNewMark();
}

void MultiplayerWindowServerMap::Select(bool on) {
    if (on && !MultiplayerWindow::Instance()->CreatingServer) OnSelected();
}

void MultiplayerWindowServerMap::OnSelected() {
    const auto window = MultiplayerWindow::Instance();
    MultiplayerWindow::Log(" select map " + MapInfo.Name);
    _markNew->ChangePrefs();
    window->SelectedMapInfo = MapInfo;
    window->_modules.Create->_mapWarning->SetActive(false);
    if (!window->_modules.Create->IsNamed()) Click();
}

void MultiplayerWindowServerMap::Click() {
    GlobalStates::SetCurrentMultiplayerMap(MapInfo.Id);
    MultiplayerWindow::Instance()->AutoStart();
}

}  // namespace game::TarnwickOnline
