#pragma once

#include "core/Singleton.h"
#include "engine/anim/Ease.h"
#include "engine/base/Routine.h"
#include "modes/arena/pvp/PvpArenaAreaProgress.h"
#include "modes/arena/pvp/PvpArenaPlayerInfo.h"

namespace game {

// Covers the screen while it pretends to search for an opponent, and then shows the one found. Opponents are invented.
// The window exists from the first scene until the game ends.
class PvpArenaLoadingWindow : public FirstSingleton<PvpArenaLoadingWindow> {
public:
    Ref<GameObject> _content;
    Ref<Transform> _playerInfo, _searchingInfo, _opponentInfo, _vsTransform;  // the cards
    Ref<GameObject> _opponentFoundText, _opponentSearchingText;
    engine::Ease _scaleInEase = engine::Ease::OutBack;
    Ref<PvpArenaPlayerInfo> _pvpArenaPlayerInfo, _pvpArenaOpponentInfo;
    Ref<PvpArenaAreaProgress> _pvpArenaAreaProgress;

    static void Build();  // does nothing if the window exists already

    void Show();
    void Hide();
    void OnOpponentFound(bool spawnEnemies);
    void StartSearchingCoroutine();  // searches an opponent for the next battle on the same map

private:
    void ScaleInObjects();
    void ScaleIn(Transform& card, float delay);
    void GenerateRandomOpponentInfo();
    Routine SearchOpponent();
    Routine HideDelayed(float delay);

    RoutineHandle searching, hiding;
};

}  // namespace game
