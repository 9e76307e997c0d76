#include "actors/kinds/WormAnimation.h"

#include <algorithm>
#include <cmath>

#include "actors/CombatActorBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/CustomGameplayTools.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"

namespace game {

MethodTable WormAnimation::Methods() {
    return Component::Methods().With({{"SetKills", &WormAnimation::SetKills, Caller::OwnerOrHost}});
}

void WormAnimation::Start() {
    _interactableGravyObject = GetComponent<InteractableGravyObject>();
    const auto colliders = GetComponentsInChildren<Collider>(true);
    for (size_t i = 0; i < colliders.size(); ++i)
        for (size_t other = i + 1; other < colliders.size(); ++other)
            Physics().IgnoreCollision(*colliders[i], *colliders[other]);
    if (auto* actor = GetComponent<CombatActorBase>()) actor->OnKilledTarget.Add(*this, &WormAnimation::OnKill);
    for (const auto& part : _bodyParts) _lastPositions.push_back(part->Position());
    UpdateScale();
}

void WormAnimation::UpdateScale() {
    _lastScaleValue = transform.LossyScale().x;
    _segmentDistance =
        spacing * (MinInterval + (_lastScaleValue - MinScale) * (MaxInterval - MinInterval) / (MaxScale - MinScale));
}

void WormAnimation::LateUpdate() {
    if (const float now = transform.LossyScale().x; now != _lastScaleValue) {
        // After a change of size all segments keep their places relative to the worm's position, so that none is below
        // the ground.
        const Vector3 foot = transform.Position();
        const float grown = now > 0 && _lastScaleValue > 0 ? now / _lastScaleValue : 1;
        for (Vector3& place : _lastPositions) place = foot + (place - foot) * grown;
        UpdateScale();
    }
    const float part = Math::Clamp01(_smoothSpeed * Time().Delta());
    // The segments are children of the worm and have moved with it, so they are put back first.
    for (size_t i = 0; i < _bodyParts.size(); ++i) _bodyParts[i]->SetPosition(_lastPositions[i]);
    const Transform* leader = _head.Get();
    for (size_t i = 0; i < _bodyParts.size(); ++i) {
        Transform& segment = *_bodyParts[i];
        const Vector3 way = leader->Position() - segment.Position();
        const float rise = std::abs(way.y), distance = way.Length();
        if (std::abs(distance - _segmentDistance) > 0.05f)
            segment.SetPosition(
                Vector3::Lerp(segment.Position(), leader->Position() - way.Normalized() * _segmentDistance, part));
        if (i == 0 && rise >= _yMaxHeadOffset)
            segment.SetPosition(segment.Position().WithY(Math::Lerp(segment.Position().y, leader->Position().y, part)));
        segment.LookAt(leader->Position());
        _lastPositions[i] = segment.Position();
        leader = &segment;
    }
    if (!_interactableGravyObject || !_interactableGravyObject->holded) return;
    const float turn = 1 - std::pow(1 - _rotationSmoothSpeed, Time().Delta() * 60);
    const Quaternion rotation = Quaternion::Slerp(
        transform.Rotation(), Quaternion::LookRotation(_head->Position() - _bodyParts[0]->Position()), turn);
    Body* body = GetComponent<Body>();
    body && !body->IsKinematic() ? body->TurnTo(rotation) : transform.SetRotation(rotation);
}

// The worm grows on all devices of a room.
void WormAnimation::OnKill() {
    CustomGameplayTools::InvokeActionForAllGameTypes(&WormAnimation::SetKills, this, {_kills + 1},
                                                     Target::All.LatestOnly());
}

void WormAnimation::SetKills(int kills) {
    for (; _kills < kills; ++_kills) {
        const size_t next = size_t(_defaultSegments + _kills);
        if (next >= _bodyParts.size()) break;
        // The new segment appears at the end of the worm, not where it was hidden.
        if (next > 0 && next < _lastPositions.size()) _lastPositions[next] = _lastPositions[next - 1];
        _bodyParts[next]->gameObject.SetActive(true);
    }
    if (auto* actor = GetComponent<CombatActorBase>()) actor->looks.FindRenderers();
}

}  // namespace game
