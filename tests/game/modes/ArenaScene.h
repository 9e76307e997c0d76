#pragma once

#include <gtest/gtest.h>

#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "boot/Services.h"
#include "core/Layers.h"
#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "modes/arena/pvp/PvpArenaHandler.h"
#include "modes/arena/pvp/PvpArenaLoadingWindow.h"
#include "modes/arena/pvp/PvpArenaUnitsHandler.h"
#include "support/TestWorld.h"

namespace game {

// The real arena, played with a finger.
class ArenaScene : public TestWorld {
public:
    explicit ArenaScene(const std::filesystem::path& stored = {}) : TestWorld(stored) {
        SetUpCollisionLayers();
        StartServices();
    }

    PvpArenaHandler& Arena() const { return *PvpArenaHandler::Instance(); }
    PvpArenaDataHandler& Progress() const { return *Arena().PvpArenaDataHandler; }
    PvpArenaUnitsHandler& Units() const { return *PvpArenaUnitsHandler::Instance(); }

    void Enter() {
        Arena().PvpArenaLoader->LoadPvpArenaMap(PvpArenaLoader::ArenaMap);
        WaitForOpponent();
    }
    void WaitForOpponent() {
        const auto ready = [] {
            const auto* units = PvpArenaUnitsHandler::Instance();
            return units && units->EnemyUnitsSpawned() && !PvpArenaLoadingWindow::Instance()->_content->ActiveSelf();
        };
        RunFrames(2);
        ASSERT_TRUE(RunUntil([&] { return !ready(); }, 5));
        ASSERT_TRUE(RunUntil(ready, 40));
    }

    bool CanTap(const char* control) const { return bool(FindTapPoint(control)); }
    void FillSpots() {
        Tap("ArenaBoxButton");
        RunSeconds(0.6);
        for (int i = 0; i < 20 && Units().CurrentPlayerSpot; ++i) Tap("PlaceCameraMan");
    }

    std::vector<CombatActorBase*> Fighters(TypeOfActor side) const {
        std::vector<CombatActorBase*> found;
        for (CombatActorBase* actor : FindComponents<CombatActorBase>())
            if (actor->typeOfActor == side) found.push_back(actor);
        return found;
    }
    void Defeat(TypeOfActor side) {
        for (CombatActorBase* fighter : Fighters(side)) fighter->Die();
        RunFrames(2);
    }
};

}  // namespace game
