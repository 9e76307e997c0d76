#pragma once

#include <vector>

#include "actors/LaserStruct.h"
#include "engine/math/Color.h"
#include "engine/math/Vector.h"

namespace game {

class CombatActorBase;

// The beams of an actor, for the stalker and the laser attack. They all aim at one point, and obstacles end them.
class ActorBeams {
public:
    std::vector<LaserStruct> lasers;
    Ref<Transform> aimController;  // the point at which the beams aim
    float vorlimHeight = 0.7f;     // metres above the feet of a picture monster at which the beams aim offline

    // Call it once a frame: aims at the target, turns the actor to it and draws all beams. Returns how many beams
    // burn the target.
    int Burn(CombatActorBase& actor, Transform& target);
    void Show(bool shown);
    // Draws the beams on the other devices of a room, towards the point `target`, as `states` and `hitStates` say.
    void Draw(Vector3 target);

    std::vector<bool> states, hitStates;  // one entry a beam: whether it is visible, and whether it hits

    // Makes a glowing beam with its hum. It leaves `from` in its forward direction, and is hidden at first.
    static LaserStruct Make(GameObject& from, Color color, float width = 0.08f);

    static void Place(const LaserStruct& beam, Vector3 end);

private:
    Vector3 AimPoint(Transform& target);
    void TurnTo(Transform& actor, Vector3 target);

    Ref<Transform> _lastTarget, _attackTarget;  // the last target, and the point of its body to aim at
    bool rotate = false;                        // the actor is turning to the target
};

}  // namespace game
