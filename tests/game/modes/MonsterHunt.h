#pragma once

#include "modes/Match.h"

namespace game {

// A match for tests: two rounds, which begin as soon as enough players are there. Each monster that dies is a point,
// and counts once.
class MonsterHunt : public Match {
public:
    enum Phase { Waiting, Round, Break, Over };
    static constexpr int lastRound = 2;
    int fewestPlayers = 2;

    Kept<int> round{*this, "round"};
    Tally fallen{*this, "fallen"};  // monsters that died in each round

protected:
    const Place& KeptAt() const override { return place; }
    void Decide() override {
        if (Is(Waiting) && Players() >= fewestPlayers) BeginRound();
    }
    void OnTimeUp() override {
        if (Is(Break))
            BeginRound();
        else if (round < lastRound)
            Enter(Break, 5);
        else
            Enter(Over);
    }
    void OnActorDied(CombatActorBase&) override {
        if (Is(Round)) fallen.Add(round);
    }

private:
    static inline const Place place{990, "Hunt.Phase", "Hunt.End", "Hunt.Counts"};

    void BeginRound() {
        round += 1;
        Enter(Round, 20);
    }
};

}  // namespace game
