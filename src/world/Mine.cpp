#include "world/Mine.h"

#include "catalogue/InteractableGravyObject.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Coroutine.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/DamageData.h"

namespace game {

static constexpr float longBeepLength = 1.5f;  // seconds

static void Show(const Ref<GameObject>& object, bool on) {
    if (object) object->SetActive(on);
}

MethodTable Mine::Methods() {
    return Bomb::Methods().With(
        {{"PlaySound", &Mine::PlaySound, Caller::OwnerOrHost}, {"SitOn", &Mine::SitOn, Caller::Owner}});
}

// --- Sitting on something ---

// Returns what a mine on this object must follow. The object of somebody who is knocked over stays where he stood.
static Transform& MovingPart(Transform& object) {
    const auto* person = object.GetComponent<InteractableGravyObject>();
    return person && person->HasRagdoll() && person->rootBone ? *person->rootBone : object;
}

void Mine::StickTo(const RaycastHit& place) {
    transform.SetPose(place.point, Quaternion::LookRotation(place.normal));
    if (!IsShared(gameObject)) transform.SetParent(&MovingPart(place.collider->transform));
    if (auto* object = GetComponent<InteractableGravyObject>()) object->Freeze(true);
    stuckTo = place.collider;
    PassGround(true);
    if (const NetworkView* below = IsShared(gameObject) ? ViewOf(place.collider->gameObject) : nullptr)
        CustomGameplayTools::InvokeActionForAllGameTypes(&Mine::SitOn, this, {below->Id()}, Target::Others);
}

// Lets the mine pass through the thing with this view. Otherwise the copy here would push the friend who walks or
// drives about with it.
void Mine::SitOn(int view) {
    const NetworkView* thing = Realtime().FindView(view);
    stuckTo = Ref<Collider>(thing ? thing->GetComponentInChildren<Collider>() : nullptr);
    PassGround(true);
}

void Mine::PassGround(bool pass) const {
    if (!stuckTo) return;
    const Body* body = stuckTo->GetBody();
    for (Collider* below : (body ? body->gameObject : stuckTo->gameObject).GetComponentsInChildren<Collider>())
        if (!below->transform.IsChildOf(transform))
            for (Collider* own : GetComponentsInChildren<Collider>()) Physics().IgnoreCollision(*own, *below, pass);
}

void Mine::PhysicsStep() {
    const auto* object = GetComponent<InteractableGravyObject>();
    if (stuckTo && object && object->holded) {  // somebody has taken the mine off
        PassGround(false);
        stuckTo = {};
    }
    if (IsShared(gameObject)) {
        if (MovesHere(gameObject)) FollowCarrier();
    } else if (!stuckTo && object && object->IsFrozen() && !object->holded) {  // a mine from a saved map
        if (const RaycastHit below = FindSurface()) StickTo(below);
    }
}

// Returns the surface that the mine sits on, if any.
RaycastHit Mine::FindSurface() const {
    const Vector3 normal = transform.Forward();
    const RaycastHit below =
        Physics().Raycast({transform.Position() + normal * 0.1f, -normal}, 0.4f, AllLayers, Triggers::Ignore);
    return below && !below.collider->transform.IsChildOf(transform) ? below : RaycastHit();
}

// Moves the mine with the thing that it sits on. A device that has just taken the mine over finds that thing first.
void Mine::FollowCarrier() {
    auto* object = GetComponent<InteractableGravyObject>();
    if (!object || object->holded || !object->fixKinematic) {
        carrier = {};
        isCarried = false;
        return;
    }
    if (isCarried && !carrier) {  // the thing that the mine sat on is gone
        PassGround(false);
        return object->Freeze(false);
    }
    if (carrier)
        return transform.SetPose(carrier->TransformPoint(onCarrier.position), carrier->Rotation() * onCarrier.rotation);
    const RaycastHit below = FindSurface();
    if (!below) return;
    isCarried = true;
    carrier = Ref<Transform>(MovingPart(below.body ? below.body->transform : below.collider->transform));
    onCarrier = {carrier->InverseTransformPoint(transform.Position()),
                 carrier->Rotation().Inverse() * transform.Rotation()};
}

// --- The countdown ---

// The interval between two beeps falls from 1.2 seconds to a tenth.
Routine Mine::CountForRoom() {
    constexpr float time = 7, alarm = 2;  // seconds
    const auto say = [this](SoundType sound) {
        CustomGameplayTools::InvokeActionForAllGameTypes(&Mine::PlaySound, this, {sound}, Target::All);
    };
    while (true) {
        while (!MovesHere(gameObject)) co_await NextFrame();
        double counted = 0;
        while (counted < time && MovesHere(gameObject)) {
            const double since = Time().RealNow();
            co_await Seconds(1.2f - 1.1f * Math::Clamp01(float(counted) / time));
            say(SoundType::ShortBeep);
            counted += Time().RealNow() - since;
        }
        if (!MovesHere(gameObject)) continue;
        say(SoundType::LongBeep);
        co_await Seconds(alarm);
        if (!MovesHere(gameObject)) continue;
        Realtime().Instantiate("Prefabs/Effects/MineExplosion", transform.Position(), Quaternion::Identity);
        Remove(gameObject);
        co_return;
    }
}

void Mine::PlaySound(SoundType sound) {
    longBeep = sound == SoundType::LongBeep;
    Show(longBeepSound, longBeep);
    StartRoutine(Blink());
}

Routine Mine::StartUp() {
    if (IsShared(gameObject)) {
        co_await CountForRoom();
        co_return;
    }
    const float untilLongBeep = secondsBeforeDetonation - longBeepLength;
    float second = 0, blink = 0;
    for (int seconds = 0; float(seconds) < untilLongBeep;) {
        second += Time().Delta();
        blink += Time().Delta();
        if (blink >= (float(seconds) < 0.7f * untilLongBeep ? 1 : 0.3f)) {
            blink = 0;
            StartRoutine(Blink());
        }
        if (second >= 1) {
            second -= 1;
            ++seconds;
        }
        if (float(seconds) >= untilLongBeep) StartRoutine(LongBeep());
        co_await NextFrame();
    }
}

Routine Mine::Blink() {
    Show(glowFx, true);
    if (!longBeep && beepSound) beepSound->PlayOneShot(beepSound->clip);
    co_await Seconds(0.2f);
    if (!longBeep) Show(glowFx, false);
}

Routine Mine::LongBeep() {
    longBeep = true;
    Show(longBeepSound, true);
    Show(glowFx, true);
    co_await Seconds(longBeepLength);
    GoOff(transform.Forward());
}

}  // namespace game
