#pragma once

#include <memory>
#include <string>

#include "core/ICoroutineRunner.h"
#include "core/Singleton.h"
#include "economy/Consumable.h"
#include "modes/arena/pvp/PvpArenaConfig.h"
#include "modes/arena/pvp/PvpArenaDataHandler.h"
#include "modes/arena/pvp/PvpArenaLoader.h"

namespace game {

// What the arena knows between two battles and outside them: its fighters and prices, the player's progress and money,
// the way into the map. It lives from the first scene to the end of the run.
//
// Each run of the game gives the player 10,000 of the arena's money.
class PvpArenaHandler : public FirstSingleton<PvpArenaHandler>, public ICoroutineRunner {
public:
    // The player's wins are a journey through areas.
    static constexpr int FirstAreaStagesCount = 3, DefaultAreaStagesCount = 5;

    std::shared_ptr<const PvpArenaConfig> Config;
    std::unique_ptr<game::PvpArenaDataHandler> PvpArenaDataHandler;
    std::unique_ptr<Consumable> Money;
    std::unique_ptr<game::PvpArenaLoader> PvpArenaLoader;
    std::string CurrentOpponentNickname;
    int CurrentOpponentLevel = 1;

    // The stage that is being played, counted over all areas.
    int CurrentStage() const { return PvpArenaDataHandler->GetWins() + 1; }

    RoutineHandle StartCoroutine(Routine routine) override { return StartRoutine(std::move(routine)); }
    void StopCoroutine(const RoutineHandle& routine) override { StopRoutine(routine); }

    void AwakeSingleton() override;

private:
    void OnMoneyChanged() { PvpArenaDataHandler->SaveMoney(int(Money->Count)); }
};

}  // namespace game
