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

    // Returns the first row of this kind. If there is none, the row is empty: the actor attacks nobody.
    EnemyTypes GetEnemyTypes(TypeOfActor typeOfActor) const;

    // The table that the game uses.
    static EnemiesTypes Standard();
};

}  // namespace game
