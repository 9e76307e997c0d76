#pragma once

#include "actors/CombatActorBase.h"

namespace game {

class MazeSpawner;

// Walks to a random place in its maze and keeps watch there. Once it sees the player it hunts him, with a growl. Each
// one that dies is replaced by another.
class MazeMonster : public CombatActorBase {
public:
    Ref<MazeSpawner> maze;
    float halfViewAngle = 60;         // degrees to either side
    float viewDistance = 25;          // metres
    Ref<AudioSource> audioSource;     // plays while the monster hunts
    bool asleep = false;              // the monster ignores the player until the next shot
    static inline Static<int> count;  // number of monsters created so far

    void Patrol();
    bool ObstacleCheck() const;  // something blocks the view from its eyes to the player's

    void Wake() override;
    void Start() override;
    void Update() override;
    void Activate() override { asleep = false; }  // called at each shot of the player

private:
    Routine CheckReachTarget();
    bool IsAtMercy();  // true while a player holds it, and while it lies on the ground or is frozen
    bool SeesPlayer() const;
    void ShowSteps();

    bool replaced = false;  // another one was ordered when this one died
};

}  // namespace game
