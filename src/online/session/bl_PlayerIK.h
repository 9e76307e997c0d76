#pragma once

#include "engine/anim/Animator.h"
#include "engine/base/Component.h"

namespace game::TarnwickOnline {

class bl_PlayerReferences;

// Turns the body of a player to where he looks, lets him aim his weapon there with both hands, and puts both feet on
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
    float pointing = 0;  // 0 to 1: how far the arms follow the player's look
    float aiming = 0;    // 0 to 1: how far the weapon is raised to the eye
};

}  // namespace game::TarnwickOnline
