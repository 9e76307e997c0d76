#pragma once

#include <vector>

#include "actors/LaserStruct.h"
#include "engine/math/Color.h"
#include "engine/math/Vector.h"

namespace game {

class CombatActorBase;

// The beams of an actor that all aim at one point, for the stalker and the laser attack. Obstacles end them.
class ActorBeams {
public:
    std::vector<LaserStruct> lasers;
    Ref<Transform> aimController;  // the point
    float vorlimHeight = 0.7f;     // metres above a picture monster's place at which they aim offline

    // Once a frame: aims at the target, turns the actor to it and draws all beams. Answers how many burn it.
    int Burn(CombatActorBase& actor, Transform& target);
    void Show(bool shown);
    // On the other devices of a room: draws them towards the point as `states` and `hitStates` say.
    void Draw(Vector3 target);

    std::vector<bool> states, hitStates;  // which beams are seen, and which of them meet something

    // A glowing beam with its hum, which leaves the object along its way forward. Hidden at first.
    static LaserStruct Make(GameObject& from, Color color, float width = 0.08f);

    static void Place(const LaserStruct& beam, Vector3 end);

private:
    Vector3 AimPoint(Transform& target);
    void TurnTo(Transform& actor, Vector3 target);

    Ref<Transform> _lastTarget, _attackTarget;  // and the point of its body
    bool rotate = false;                        // turns to it
};

}  // namespace game
