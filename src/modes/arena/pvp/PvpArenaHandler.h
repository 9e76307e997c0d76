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

// Keeps what the arena needs between battles and outside of them: fighters and prices, the player's progress and money,
// and the loader of its map. It exists from the first scene until the game ends.
//
// Each start of the game gives the player 10,000 of the arena's money.
class PvpArenaHandler : public FirstSingleton<PvpArenaHandler>, public ICoroutineRunner {
public:
    // Wins lead the player from one area to the next; these are the numbers of wins that an area takes.
    static constexpr int FirstAreaStagesCount = 3, DefaultAreaStagesCount = 5;

    std::shared_ptr<const PvpArenaConfig> Config;
    std::unique_ptr<game::PvpArenaDataHandler> PvpArenaDataHandler;
    std::unique_ptr<Consumable> Money;
    std::unique_ptr<game::PvpArenaLoader> PvpArenaLoader;
    std::string CurrentOpponentNickname;
    int CurrentOpponentLevel = 1;

    // The stage being played, counted over all areas from 1.
    int CurrentStage() const { return PvpArenaDataHandler->GetWins() + 1; }

    RoutineHandle StartCoroutine(Routine routine) override { return StartRoutine(std::move(routine)); }
    void StopCoroutine(const RoutineHandle& routine) override { StopRoutine(routine); }

    void AwakeSingleton() override;

private:
    void OnMoneyChanged() { PvpArenaDataHandler->SaveMoney(int(Money->Count)); }
};

}  // namespace game
