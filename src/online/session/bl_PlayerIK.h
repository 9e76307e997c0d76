#pragma once

#include "engine/anim/Animator.h"
#include "engine/base/Component.h"

namespace game::TarnwickOnline {

class bl_PlayerReferences;

// Lets the body of a player look where he looks, aim his weapon there with both hands, and stand with both feet on
// uneven ground.
class bl_PlayerIK : public Component {
public:
    Ref<Animator> animator;
    Ref<Transform> HeadLookTarget;
    bool ControlArmsWithIK = true;
    float FootHeight = 0.43f;    // metres above and below a foot in which the ground is looked for
    float TerrainOffset = 0.1f;  // metres from the ground to the ankle

    void Wake() override;

private:
    void Pose();
    void Aim(float time);
    void PlaceFoot(HumanBone bone, LimbTarget& target, bool stands, float time) const;

    Ref<bl_PlayerReferences> parts;
    float pointing = 0;  // how far his arms follow his look
    float aiming = 0;    // how far his weapon is up before his eye
};

}  // namespace game::TarnwickOnline
