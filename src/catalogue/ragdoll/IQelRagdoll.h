#pragma once

#include "engine/math/Geometry.h"
#include "engine/physics/RaycastHit.h"

namespace game::Tessiq::Flomerant::Scripts::Charachter {

enum class RagdollState {
    Animated,            // the animator moves the bones
    WaitStablePosition,  // a ragdoll that gets up once it rests
    Ragdolled,           // a ragdoll that stays down until it is released
    BlendToAnim,         // getting up: from the pose on the ground into the animation
};

// The ragdoll of a character, offline or in a room.
class IQelRagdoll {
public:
    virtual ~IQelRagdoll() = default;
    // Finds the first part of this figure that the ray hits, apart from the main object.
    virtual bool Raycast(const Ray& ray, RaycastHit& hit, float distance) = 0;
    virtual void AddExtraMove(Vector3 move) = 0;  // pushes a falling ragdoll sideways
    virtual bool IsRagdolled() const = 0;
    virtual void SetIsRagdolled(bool on) = 0;
};

// The component that moves the character while it is no ragdoll.
class IQelRagdollCharacter {
public:
    virtual ~IQelRagdollCharacter() = default;
    virtual Vector3 CharacterVelocity() const = 0;
    virtual void CharacterEnable(bool on) = 0;
};

}  // namespace game::Tessiq::Flomerant::Scripts::Charachter
