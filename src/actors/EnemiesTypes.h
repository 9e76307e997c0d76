#pragma once

#include <vector>

#include "core/ActorTypes.h"

namespace game {

// The attack table: which kinds of actors attack which.
class EnemiesTypes {
public:
    struct EnemyTypes {
        TypeOfActor typeOfActor = TypeOfActor::Player;
        std::vector<TypeOfActor> enemyTypes;  // Player stands for all players
    };
    std::vector<EnemyTypes> enemiesTypes;

    // The first row of this kind; without one an empty row, which attacks nobody.
    EnemyTypes GetEnemyTypes(TypeOfActor typeOfActor) const;

    // The table that the game is played with.
    static EnemiesTypes Standard();
};

}  // namespace game
