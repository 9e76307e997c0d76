#include "online/play/SeenMissile.h"

#include <utility>

#include "core/Authority.h"
#include "core/Hit.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Clock.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/ShotsOfPlayers.h"
#include "world/GuidedMissile.h"

namespace game::TarnwickOnline {

static const GuidedMissile& Original() {
    return *Resources().Load<GameObject>("Prefabs/Weapons/GuidedMissile")->GetComponent<GuidedMissile>();
}

void SeenMissile::Follow(GuidedMissile& missile) {
    const Transform& place = missile.transform;
    GameObject* made = Realtime().CurrentRoom()
                           ? Realtime().Instantiate("Prefabs/Weapons/SeenMissile", place.Position(), place.Rotation())
                           : nullptr;
    if (!made) return;
    auto& seen = *made->GetComponent<SeenMissile>();
    seen.own = missile;
    seen.View().Call(&SeenMissile::Launch, Target::All);
}

void SeenMissile::Start() {
    if (!own) Instantiate(*Original().model, &transform);
}

// Plays the sound of the launch at the missile, for its own player, too: his launcher is put away with his body.
void SeenMissile::Launch() {
    if (!std::exchange(isLaunched, true)) GetComponent<AudioSource>()->Play();
}

// Ends the missile on all devices when the real one has gone off, or when its player has left and nobody steers it.
void SeenMissile::Update() {
    if (!View().IsMine()) return pose.Step(transform, Time().Delta());
    const bool flies = own && own->gameObject.ActiveInHierarchy() && !own->active;
    if (own) transform.SetPose(own->transform.Position(), own->transform.Rotation());
    if (flies) return;
    View().Call(&SeenMissile::Burst, Target::All, transform.Position());
    Realtime().DestroyForAll(gameObject);
}

MethodTable SeenMissile::Methods() {
    return NetworkComponent::Methods().With(
        {{"Launch", &SeenMissile::Launch, Caller::OwnerOrHost}, {"Burst", &SeenMissile::Burst, Caller::OwnerOrHost}});
}

// The damage is done by the device of the missile's player, but only this one can throw the actors that it controls.
void SeenMissile::ThrowActors(Vector3 place) {
    Shockwave wave;
    wave.center = place;
    wave.radius = Original().explosiveRadius;
    wave.force = Original().explosionForce;
    wave.by = *this;
    for (const Collider* reached : Physics().OverlapSphere(place, wave.radius, HittableLayers(), Triggers::Ignore)) {
        Hittable* actor = Hittable::Above(*reached, Hittable::Kind::Actor);
        if (actor && DecidesFor(reached->gameObject)) wave.Strike(*actor, {});
    }
}

void SeenMissile::Burst(Vector3 place) {
    if (std::exchange(hasBurst, true) || own) return;
    ThrowActors(place);
    const Pose pose{place, Quaternion::LookRotation(Vector3::Up)};
    GameObject& blast = Instantiate(*Original().explosive, nullptr, &pose);
    blast.SetActive(true);
    Destroy(blast, 10);  // the effect is over by then
}

static const ResourceMaker<GameObject> seenMissile("Network/Prefabs/Weapons/SeenMissile", [] {
    GameObject& object = GameObject::CreateTemplate("SeenMissile");
    auto& view = object.AddComponent<NetworkView>();
    view.observed.emplace_back(object.AddComponent<SeenMissile>());
    AddPlacedSound(object,
                   {.clip = MakeSound("shot.launcher", 14), .playOnWake = false, .minDistance = 8, .maxDistance = 250});
    return &object;
});

}  // namespace game::TarnwickOnline
