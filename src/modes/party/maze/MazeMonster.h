#pragma once

#include "actors/CombatActorBase.h"

namespace game {

class MazeSpawner;

// Walks to some place in its maze and keeps watch there. Once it sees the player it hunts him, and is heard. For each
// one that dies another one comes.
class MazeMonster : public CombatActorBase {
public:
    Ref<MazeSpawner> maze;
    float halfViewAngle = 60;         // degrees to either side
    float viewDistance = 25;          // metres
    Ref<AudioSource> audioSource;     // on while it hunts
    static inline Static<int> count;  // of all that there ever were

    void Patrol();
    bool ObstacleCheck() const;  // something stands between its eyes and the player's

    void Wake() override;
    void Start() override;
    void Update() override;

private:
    Routine CheckReachTarget();
    bool IsAtMercy();  // somebody holds it, or it lies on the ground
    bool SeesPlayer() const;
    void ShowSteps();

    bool replaced = false;  // another one was sent for at its death
};

}  // namespace game
