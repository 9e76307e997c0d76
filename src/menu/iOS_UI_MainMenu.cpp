#include "menu/iOS_UI_MainMenu.h"

#include <algorithm>

#include "core/UITools.h"
#include "core/iOSManager.h"
#include "engine/base/World.h"
#include "player/iOSSaves.h"

namespace game {

void iOS_UI_MainMenu::Wake() {
    if (!iOSManager::IsIOS()) {
        iOSSaves::SetLastGameType(Map::GameType::Editor);
        if (_gameTypePanel) _gameTypePanel->SetActive(false);
    }
    RefreshMaps();
    _panelsManager = Ref<MainPanelManager>(FindComponent<MainPanelManager>(true));
    for (size_t i = 0; i < _gameTypes.size(); ++i) {
        if (!_gameTypes[i]) continue;
        _gameTypes[i]->SetSilently(int(i) == int(iOSSaves::LastGameType()));
        _gameTypes[i]->OnValueChanged.Add(*this, [this, type = Map::GameType(i)](bool on) {
            if (on) SelectGameType(type);
        });
    }
}

void iOS_UI_MainMenu::SelectGameType(Map::GameType type) {
    using PellionCOnline::UI::Tools::UITools;
    iOSSaves::SetLastGameType(type);
    if (_mapsContent && type == Map::GameType::Missions) UITools::SetRight(*_mapsContent, 0);
    if (_mapsContent && type != Map::GameType::Missions) UITools::SetLeft(*_mapsContent, -660);
    RefreshMaps();
}

void iOS_UI_MainMenu::RefreshMaps() {
    const bool missions = iOSSaves::IsMissionPlay();
    std::vector<iOS_UI_MapButton*> shown;
    for (const Ref<iOS_UI_MapButton>& map : _mapButtons) {
        if (!map) continue;
        map->transform.SetParent(&transform, false);
        map->CheckMapType();
        if (!missions || !map->HideInMissions()) shown.push_back(map.Get());
    }
    if (missions) std::ranges::stable_sort(shown, {}, &iOS_UI_MapButton::OpenLevel);
    const size_t inFirstRow = missions ? shown.size() / 2 : (shown.size() + 1) / 2;
    for (size_t i = 0; i < shown.size(); ++i)
        if (Transform* row = _rowParents[i < inFirstRow ? 0 : 1].Get()) {
            shown[i]->transform.SetParent(row, false);
            shown[i]->transform.SetAsLastSibling();
        }
}

void iOS_UI_MainMenu::Open(const char* panel) {
    if (_panelsManager) _panelsManager->OpenPanel(panel);
}

}  // namespace game
