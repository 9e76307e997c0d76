#include "weapons/hands/GrabHands.h"

#include <algorithm>
#include <cmath>

#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "core/UsualFrame.h"
#include "engine/audio/AudioSource.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "player/LocalPlayer.h"
#include "weapons/CharacterBehaviour.h"
#include "world/MapBarrier.h"

namespace game {

void GrabHands::Update() {
    Weapon::Update();
    const LocalPlayer* player = LocalPlayer::Instance();
    const bool putAway = characterBehaviour && characterBehaviour->IsHolstered();
    // The free camera flies with the player's body.
    if (grabbing && (putAway || (player && player->IsAway()))) LetGo();
    WatchButton();
    if (!grabbing) return;
    if (movingHandsForGrab) {
        FlyOut();
        TurnToSurface();
    } else if (pullingPlayer) {
        Pull();
        if (!cancelingGrab) TurnToSurface();
    } else if (!cancelingGrab) {
        pullingPlayer = true;
    }
    DrawRopes();
    if (cancelingGrab) FlyBack();
}

void GrabHands::WatchButton() {
    if (!IsFireButtonPressed()) {
        shotButtonUp = true;
    } else if (shotButtonUp) {
        shot ? FinishShooting() : TryHitObject();
    }
}

// Whether the hands can hold on to the thing. Of movable things only parts of buildings are firm enough, and furniture
// while it is frozen.
bool GrabHands::CanGrab(const RaycastHit& hit) const {
    const int layer = hit.collider->Layer();
    if (!(hitLayers >> layer & 1)) return false;
    if (layer != Layer::GravyGunObject) return true;
    const auto* thing = hit.collider->GetComponentInParent<InteractableGravyObject>(true);
    if (!IsProp(thing ? thing->gameObject : hit.collider->gameObject)) return false;
    return !thing || thing->buildingComponent || thing->IsFrozen();
}

void GrabHands::TryHitObject() {
    const Camera* eyes = Eyes();
    const RaycastHit hit = eyes ? Physics().Raycast({eyes->transform.Position(), eyes->transform.Forward()},
                                                    handsMaxDistance, AllLayers, Triggers::Ignore)
                                : RaycastHit{};
    shot = hit && CanGrab(hit);
    if (!shot) return;
    targetHookPoint = hit.point;
    targetSurfaceNormal = hit.normal;
    shotButtonUp = cancelingGrab = false;
    StartGrab();
}

void GrabHands::StartGrab() {
    IsGrabbing = true;
    grabbing = movingHandsForGrab = true;
    if (flySound) flySound->PlayOneShot(flySound->clip);
    const LocalPlayer* player = LocalPlayer::Instance();
    const Vector3 ahead = Eyes() ? Eyes()->transform.Forward().WithY(0) : Vector3::Forward;
    const float roll = Math::DeltaAngle(0, -std::atan2(ahead.x, ahead.z) * RadiansToDegrees);
    for (const Hand& each : hands) {
        each.hand->SetParent(nullptr);
        each.hand->gameObject.SetLayerInTree(Layer::Default);  // drawn with the world, not with the arms
        each.rope->gameObject.SetLayer(Layer::Default);
        each.rope->gameObject.SetActive(true);
        if (player && std::abs(targetSurfaceNormal.y) > 0.1f)
            each.model->SetLocalRotation(Quaternion::Euler(0, 0, ahead.SqrLength() < 1e-6f ? 0 : roll));
    }
    DrawRopes();
}

// The part of the remaining way that the hands fly in this frame.
float GrabHands::PartOfWay() const {
    return 1 - std::pow(1 - handsMoveSpeed * UsualFrame, Time().Delta() / UsualFrame);
}

void GrabHands::FlyOut() {
    const float part = PartOfWay();
    bool there = true;
    for (const Hand& each : hands) {
        each.hand->SetPosition(Vector3::Lerp(each.hand->Position(), targetHookPoint, part));
        there &= Vector3::Distance(each.hand->Position(), targetHookPoint) < 0.05f;
    }
    if (!there) return;
    for (const Hand& each : hands) each.hand->SetPosition(targetHookPoint);
    movingHandsForGrab = false;
    if (grabSound) grabSound->PlayOneShot(grabSound->clip);
}

void GrabHands::TurnToSurface() {
    const Quaternion to = Quaternion::LookRotation(-targetSurfaceNormal, targetSurfaceNormal);
    for (const Hand& each : hands) {
        each.hand->SetRotation(
            Quaternion::Slerp(each.hand->Rotation(), to, std::min(1.0f, rotationSpeed * Time().Delta())));
        if (std::abs(targetSurfaceNormal.y) < 0.1f)
            each.model->SetRotation(Quaternion::LookRotation(each.model->Forward(), Vector3::Up));
    }
}

void GrabHands::Pull() {
    LocalPlayer* player = LocalPlayer::Instance();
    auto* controller = player ? player->TargetTransform().GetComponent<CharacterController>() : nullptr;
    if (!controller) return;
    const Vector3 place = controller->transform.Position();
    const Vector3 goal = targetHookPoint + playerToHandsOffset - (targetHookPoint - place).Normalized() * 0.3f;
    controller->Move(Vector3::MoveTowards(place, goal, pullPlayerSpeed * Time().Delta()) - place);
}

void GrabHands::DrawRopes() {
    for (const Hand& each : hands) each.rope->points = {each.rope->transform.Position(), each.linePoint->Position()};
}

// --- Back to the arms ---

void GrabHands::FinishShooting() {
    shot = shotButtonUp = movingHandsForGrab = false;
    cancelingGrab = true;
    for (const Hand& each : hands)
        if (each.hand && each.joint) each.hand->SetParent(each.joint.Get());
}

void GrabHands::FlyBack() {
    const float part = PartOfWay();
    bool there = true;
    for (const Hand& each : hands) {
        each.hand->SetLocalPosition(Vector3::Lerp(each.hand->LocalPosition(), Vector3::Zero, part));
        each.model->SetLocalRotation(Quaternion::Identity);
        there &= Vector3::Distance(each.hand->Position(), each.joint->Position()) < 0.08f;
    }
    if (there) EndGrab();
}

void GrabHands::EndGrab() {
    IsGrabbing = false;
    cancelingGrab = grabbing = false;
    for (const Hand& each : hands) {
        if (!each.hand || !each.joint) continue;
        each.hand->SetParent(each.joint.Get());
        each.hand->SetLocalPose(Vector3::Zero, Quaternion::Identity);
        each.hand->SetLocalScale(Vector3::One);
        each.hand->gameObject.SetLayerInTree(Layer::PlayerParts);
        if (each.model) each.model->SetLocalRotation(Quaternion::Identity);
        if (each.rope) each.rope->gameObject.SetActive(false);
    }
}

void GrabHands::MoveHandsBackInstant() { EndGrab(); }

void GrabHands::LetGo() {
    FinishShooting();
    MoveHandsBackInstant();
    pullingPlayer = false;
}

void GrabHands::OnDisable() {
    HandsOfPower::OnDisable();
    LetGo();
}

}  // namespace game
