#pragma once

// No scene of the game has this component.

#include <array>
#include <vector>

#include "engine/ui/Toggle.h"
#include "menu/MainPanelManager.h"
#include "menu/iOS_UI_MapButton.h"
#include "scene/Map.h"

namespace game {

// The home screen of the iOS edition (see iOSManager). It shows the maps in two rows, for free building or as missions.
class iOS_UI_MainMenu : public Component {
public:
    Ref<GameObject> _gameTypePanel;
    std::vector<Ref<Toggle>> _gameTypes;  // in the order of Map::GameType
    std::vector<Ref<iOS_UI_MapButton>> _mapButtons;
    Ref<CanvasRect> _mapsContent;
    std::array<Ref<Transform>, 2> _rowParents;

    void SelectGameType(Map::GameType type);
    void RefreshMaps();
    void OpenModEditor() { Open("ModEditor"); }
    void OpenSaves() { Open("Saves"); }
    void OpenShop() { Open("Shop"); }
    void OpenDLC() { Open("DLC"); }
    void OpenCharacterEditor() { Open("CharacterEditor"); }
    void OpenSettings() { Open("Settings"); }

    void Wake() override;

private:
    void Open(const char* panel);

    Ref<MainPanelManager> _panelsManager;
};

}  // namespace game
