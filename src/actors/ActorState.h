#pragma once

#include <string>

#include "actors/EnemiesTypes.h"
#include "core/ActorTypes.h"
#include "core/IActorTarget.h"
#include "core/TeamType.h"
#include "engine/base/Ref.h"

namespace game {

// How an actor is at the moment, as far as others look at it.
struct ActorState {
    std::string Nickname;
    int Kills = 0, Deaths = 0;  // in the team shooter
    TeamType Team = TeamType::None;
    bool IsInTeam() const { return Team != TeamType::None; }  // only where teams fight each other
    TypeOfActor DefaultTypeOfActor = TypeOfActor::Enemies;    // as it was made
    EnemiesTypes::EnemyTypes enemyTypes;                      // what it attacks
    float currentHeight = 0, currentSize = 0;                 // metres: how high, and how far forward
    bool inRoom = false;                                      // it was made in a room
    bool mapInstance = false;                                 // the scene has a Map, and so a mission

    // --- Its fight ---
    bool isActive = false;  // hunts and fights
    bool WasActive = false;
    bool dead = false;
    bool isFighting = false;
    bool animFighting = false;  // the fight animation was asked for
    float attackTimer = 10;     // seconds to the next melee hit
    Ref<Transform> currentTarget;
    Ref<IActorTarget> ActorTarget;  // the same as an interface; null if the target has no size of its own

    // --- What keeps it from behaving as usual ---
    bool roped = false;
    bool freezed = false;
    FreezeType freezeType = FreezeType::None;
    bool virused = false;
    bool posses = false;    // a player rides it
    bool electric = false;  // stands in an electric puddle
    bool zombie = false;    // touched by a parasite
    bool oneTime = false;   // its transformation is done
    bool LevitationActive = false;
    bool checkDeathGetUp = true;
    int respawnId = 0;
};

}  // namespace game
