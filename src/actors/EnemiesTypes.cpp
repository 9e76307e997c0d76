#include "actors/EnemiesTypes.h"

#include <algorithm>

namespace game {

EnemiesTypes::EnemyTypes EnemiesTypes::GetEnemyTypes(TypeOfActor typeOfActor) const {
    auto row = std::find_if(enemiesTypes.begin(), enemiesTypes.end(),
                            [=](const EnemyTypes& each) { return each.typeOfActor == typeOfActor; });
    return row == enemiesTypes.end() ? EnemyTypes() : *row;
}

EnemiesTypes EnemiesTypes::Standard() {
    using enum TypeOfActor;
    return {{
        {Vorlims, {Player, Allias}},
        {Allias, {Enemies, Vorlims, Monsters, Parasite}},
        {Enemies, {Player, Allias}},
        {Parasite, {Animals, Allias}},
        {Monsters, {Player, Allias, Animals}},
    }};
}

}  // namespace game
