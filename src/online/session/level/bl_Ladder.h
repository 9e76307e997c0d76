#pragma once

#include "engine/base/Transform.h"
#include "engine/physics/Collider.h"

namespace game::TarnwickOnline {

class bl_PlayerReferences;

// A ladder that this device's player climbs by walking against it. Its forward direction leads upwards. The player is
// moved by bl_FirstPersonController.
class bl_Ladder : public Component {
public:
    enum class LadderStatus { None, Attaching, Climbing, Detaching };

    bool hideWeapons = true;          // while the player climbs
    Vector3 lookDirection{0, -1, 0};  // where the player looks while he climbs, in the ladder's own directions
    Ref<Collider> TopCollider, BottomCollider;  // a player who leaves the ladder stands at one of them
    LadderStatus Status = LadderStatus::None;

    bool CanUse() const;  // false for a moment after the player has left it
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
