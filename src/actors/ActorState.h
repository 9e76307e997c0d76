#pragma once

#include <string>

#include "actors/EnemiesTypes.h"
#include "core/ActorTypes.h"
#include "core/IActorTarget.h"
#include "core/TeamType.h"
#include "engine/base/Ref.h"

namespace game {

// The current state of an actor that other classes read.
struct ActorState {
    std::string Nickname;
    int Kills = 0, Deaths = 0;  // counted in the team shooter
    TeamType Team = TeamType::None;
    bool IsInTeam() const { return Team != TeamType::None; }  // true only in modes where teams fight each other
    TypeOfActor DefaultTypeOfActor = TypeOfActor::Enemies;    // the side that the actor had when it was made
    EnemiesTypes::EnemyTypes enemyTypes;                      // the kinds of actors that it attacks
    float currentHeight = 0, currentSize = 0;  // metres: the actor's height, and how far it reaches forward
    bool inRoom = false;                       // the actor was made in a room
    bool mapInstance = false;                  // the scene has a Map, which may have a mission

    // --- Fight ---
    bool isActive = false;  // hunts and fights
    bool WasActive = false;
    bool dead = false;
    bool isFighting = false;
    bool animFighting = false;  // the fight animation was started
    float attackTimer = 10;     // seconds to the next melee hit
    Ref<Transform> currentTarget;
    Ref<IActorTarget> ActorTarget;  // `currentTarget` as an interface; null if the target has no size of its own

    // --- Conditions that keep the actor from behaving as usual ---
    bool roped = false;
    bool freezed = false;
    FreezeType freezeType = FreezeType::None;
    bool virused = false;
    bool posses = false;    // a player rides the actor
    bool electric = false;  // stands in an electric puddle
    bool zombie = false;    // touched by a parasite
    bool oneTime = false;   // the transformation has happened already
    bool LevitationActive = false;
    bool checkDeathGetUp = true;  // false while a dead actor is being revived
    int respawnId = 0;
};

}  // namespace game
