#pragma once

#include <vector>

#include "core/Singleton.h"

namespace game {

// A spot where a fighter stands before the battle.
class PvpArenaSpawnSpot : public Component {
public:
    Ref<GameObject> _defaultView, _selectedView;

    void Show() { gameObject.SetActive(true); }
    void Hide() { gameObject.SetActive(false); }
    void SetDefaultView() { SetView(false); }
    void SetSelectedView() { SetView(true); }

private:
    void SetView(bool selected) {
        if (_defaultView) _defaultView->SetActive(!selected);
        if (_selectedView) _selectedView->SetActive(selected);
    }
};

// The spots of both sides. Higher levels use more of them.
class SpawnSpotsHandler : public Component {
public:
    using Spots = std::vector<Ref<PvpArenaSpawnSpot>>;

    Ref<GameObject> _spotsHolder;
    Spots PlayerSpots, EnemySpots;  // row by row, the first row in front
    Spots ActivePlayerSpots, ActiveEnemySpots;
    int _defaultSpots = 5;             // in each row
    float _distanceBetweenSpots = 13;  // metres

    void RefreshActiveSpotsForAllPlayers();
    void RefreshPlayerActiveSpots(int playerLevel);
    void ShowSpotsHolder() { _spotsHolder->SetActive(true); }
    void HideSpotsHolder() { _spotsHolder->SetActive(false); }

    void Wake() override { RefreshActiveSpotsForAllPlayers(); }
    void OnEnable() override;
    void OnDisable() override;

private:
    void RefreshActiveSpots(const Spots& allSpots, Spots& activeSpots, int level) const;
    void ReplaceNewSpots(const Spots& allSpots, int row, int newSpots) const;
    void OnPlayerLevelChanged();
};

}  // namespace game
