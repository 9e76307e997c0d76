#include <algorithm>
#include <utility>

#include "engine/base/Clock.h"
#include "engine/physics/CharacterController.h"
#include "modes/arena/RollingBall.h"
#include "online/building/BuildingPart.h"
#include "online/session/NetPlayer.h"
#include "world/BuildingComponent.h"

// Finds out which object touches the ball, and how fast it moves.
namespace game {

static Vector3 Longer(Vector3 a, Vector3 b) { return b.SqrLength() > a.SqrLength() ? b : a; }

bool RollingBall::IsBuildingPreview(const Collider& collider) {
    using BrevaltCOnline::BuildingPart;
    const auto* simple = collider.GetComponentInParent<BuildingComponent>();
    if (simple && !simple->buildingInstalled) return true;
    const auto* part = collider.GetComponentInParent<BuildingPart>();
    return part && part->State() != BuildingPart::StateType::PLACED;
}

static bool IsPlayer(const Collider& collider) {
    return collider.GetComponentInParent<CharacterController>() || collider.GetComponentInParent<NetPlayer>();
}

bool RollingBall::IsInteractive(const Collider& collider) {
    if (IsBuildingPreview(collider)) return false;
    const Transform* root = &collider.transform;
    while (root->Parent()) root = root->Parent();
    return collider.GetBody() || IsPlayer(collider) || collider.Tag() == "Car" || root->gameObject.Tag() == "Car";
}

Vector3 RollingBall::StepOf(const Collider& collider) {
    const Vector3 place = collider.transform.Position();
    const auto [last, isNew] = _lastColliderPositions.try_emplace(collider.Id(), place);
    return isNew ? Vector3() : (place - std::exchange(last->second, place)) / Time().PhysicsStep();
}

Vector3 RollingBall::VelocityOf(const Collider& collider) {
    const auto* walker = collider.GetComponentInParent<CharacterController>();
    const Vector3 walked = walker ? walker->Velocity() : Vector3();
    if (const auto* player = collider.GetComponentInParent<NetPlayer>()) return Longer(player->Velocity(), walked);
    const Body* other = collider.GetBody();
    return walker ? walked : other ? other->Velocity() : StepOf(collider);
}

RollingBall::Toucher RollingBall::DescribeToucher(const Collider& collider, Vector3 hitPoint) {
    Toucher toucher;
    const auto* walker = collider.GetComponentInParent<CharacterController>();
    const Body* other = collider.GetBody();
    toucher.hitPoint = hitPoint;
    toucher.velocity = VelocityOf(collider);
    toucher.contactVelocity = toucher.velocity - Velocity();
    toucher.center = walker  ? walker->GetBounds().center
                     : other ? other->WorldCenterOfMass()
                             : collider.GetBounds().center;
    toucher.mass = IsPlayer(collider) ? std::max(_mass, 1.0f) : other ? std::max(other->Mass(), 0.01f) : 1;
    toucher.airborne = walker && !walker->IsGrounded() ? true : toucher.velocity.y >= _minimumJumpContactVerticalSpeed;
    toucher.surface = collider.GetComponentInParent<SoccerSurface>();
    return toucher;
}

RollingBall::Toucher RollingBall::DescribeToucher(const Collision& collision) {
    const Collider& collider = *collision.collider;
    Toucher toucher =
        DescribeToucher(collider, collision.contacts.empty() ? Center() : collision.contacts.front().point);
    if (IsPlayer(collider)) return toucher;
    toucher.contactVelocity =
        collision.body ? collision.relativeVelocity : Longer(collision.relativeVelocity, toucher.velocity);
    return toucher;
}

}  // namespace game
