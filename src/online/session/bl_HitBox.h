#pragma once

#include "engine/base/Component.h"

namespace game::TarnwickOnline {

struct DamageData;
class bl_HitBoxManager;

// A part of a player's body that can be struck. A hit on some parts hurts more.
class bl_HitBox : public Component {
public:
    enum class BodyPart { Head, Spine, UpperArm, LowerArm, UpperLeg, LowerLeg };

    BodyPart Bone = BodyPart::Spine;
    float DamageMultiplier = 1;
    Ref<bl_HitBoxManager> hitBoxManager;

    void ReceiveDamage(DamageData damageData);
};

}  // namespace game::TarnwickOnline
