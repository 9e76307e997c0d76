#pragma once

#include "engine/base/Transform.h"
#include "engine/physics/Collider.h"

namespace game::TarnwickOnline {

class bl_PlayerReferences;

// A ladder that the own player climbs by walking against it. Its forward direction leads upwards. His legs drive it.
class bl_Ladder : public Component {
public:
    enum class LadderStatus { None, Attaching, Climbing, Detaching };

    bool hideWeapons = true;                    // while he climbs
    Vector3 lookDirection{0, -1, 0};            // as he climbs, in the ladder's own directions
    Ref<Collider> TopCollider, BottomCollider;  // he stands where they are when he leaves it
    LadderStatus Status = LadderStatus::None;

    bool CanUse() const;  // not at once after he has left it
    void SetUpBounds(bl_PlayerReferences& player);
    Vector3 GetAttachPosition(const Collider& trigger, float playerHeight) const;
    Vector3 GetNearestExitPosition(const Transform& player) const;
    Vector3 GetLookDirection() const { return transform.TransformDirection(lookDirection); }
    void WatchLimits();
    void JumpOut();

private:
    double LastTime = -10;
    float topLimit = 0, bottomLimit = 0;  // heights
    Ref<bl_PlayerReferences> activePlayer;
};

}  // namespace game::TarnwickOnline
