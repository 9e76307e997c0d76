#include "world/Fan.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "catalogue/Catalogue.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "core/UsualFrame.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Clock.h"
#include "engine/base/Static.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/ParticleEffect.h"
#include "player/LocalPlayer.h"
#include "world/Foothold.h"
#include "world/HellicopterProp.h"

namespace game {

void Fan::OnTriggerStay(Collider& other) {
    const int layer = other.Layer();
    if (other.IsTrigger() || StandsOn(other.GetBody())) return;
    if (!PlayerBody::Above(other)) {
        if (layer != Layer::GravyGunObject && layer != Layer::Enemy && layer != Layer::Ragdoll) return;
        if (blades && other.transform.Position().y < blades->Position().y) return;
        if (!HeldBy(other)) TakeHold(other);
    }
    ApplyForce(other);
}

// Whether this body carries the fan, which must not drive a vehicle by standing on it. On the ground a fan is
// kinematic.
bool Fan::StandsOn(const Body* body) const {
    const Body* own = GetComponentInParent<Body>();
    if (!body || !own || own->IsKinematic()) return false;
    const auto near = Physics().OverlapSphere(own->Position(), 0.2f, Layer::Mask(Layer::GravyGunObject));
    return std::ranges::any_of(near, [&](const Collider* below) { return below->GetBody() == body; });
}

InteractableGravyObject* Fan::HeldBy(const Collider& part) const {
    const auto held = collidersAndIgos.find(Ref(const_cast<Collider&>(part)));
    return held == collidersAndIgos.end() ? nullptr : held->second.Get();
}

// Knocks a thing loose; a character loses his footing. Fans, tornadoes and puddles stay where they stand.
void Fan::TakeHold(Collider& part) {
    auto* thing = part.GetComponentInParent<InteractableGravyObject>();
    if (!thing || !thing->fanable || thing->buildingComponent || thing->setRbKinematicOnCollision) return;
    if (thing->combatActor && thing->combatActor->posses) return;  // a mount would never stand up again
    std::erase_if(collidersAndIgos, [](const auto& held) { return !held.first || !held.second; });
    collidersAndIgos[Ref(part)] = *thing;
    thing->Grab(false);
    thing->ActivatRagdoll();
    thing->Throw();
    thing->slung = thing->HasRagdoll();  // the character flies, see RootBoneRagdoll
}

void Fan::OnTriggerExit(Collider& other) {
    if (other.IsTrigger()) return;
    if (InteractableGravyObject* thing = HeldBy(other)) thing->Throw();
    collidersAndIgos.erase(Ref(other));
    FinishInteraction(other);
}

// Pushes on the player in the current frame. His own speed shows a push only once he has moved, and a frame may have
// several physics steps.
struct Gust {
    int64_t frame = -1;
    Vector3 velocity;  // the player's speed with all pushes of the frame
};
static const Static<Gust> lastGust;

bool Fan::BlowPlayer(const Collider& part, Vector3 velocity) {
    const PlayerBody* player = PlayerBody::Above(part);
    if (LocalPlayer* own = LocalPlayer::Instance(); own && own == player) {
        const int64_t frame = Time().Frame();
        const Vector3 push = velocity * (Time().Delta() / UsualPhysicsStep);
        *lastGust = {frame, (lastGust->frame == frame ? lastGust->velocity : own->Velocity()) + push};
        own->ApplyVelocity(lastGust->velocity);
    }
    return player;
}

float Fan::ShareOfSolid(const Body& thing) {
    const auto solids = std::ranges::count_if(thing.GetComponentsInChildren<Collider>(), [&](const Collider* part) {
        return part->Enabled() && !part->IsTrigger() && part->GetBody() == &thing;
    });
    return 1 / float(std::max<long>(solids, 1));
}

void Fan::ApplyForce(Collider& part) {
    const Vector3 up = transform.Up();
    if (BlowPlayer(part, up * (fanPower / characterVelocityMult))) return;
    Body* body = part.GetBody();
    if (!body) return;
    if (centrilizeObject) {
        const Vector3 place = transform.InverseTransformPoint(part.transform.Position()) * stabilizationPower;
        return body->AddForce(transform.Rotation() * Vector3(-place.x, 0, -place.z) + up * fanPower, forceMode);
    }
    const InteractableGravyObject* thing = HeldBy(part);
    if (!thing || (thing->HasRagdoll() && part.Layer() != Layer::Ragdoll)) return;
    const float ofThing = body->Mass() * nonHumanoidsForceMult * ShareOfSolid(*body);
    body->AddForce(up * (thing->HasRagdoll() ? fanPower : fanPower * ofThing), forceMode);
}

namespace {

// Makes the catalogue's fan. It blows to the front and a little upwards.
void MakeFan(GameObjectType type, const CatalogueRow&, GameObject& root) {
    if (type != GameObjectType::Fan) return;
    if (Transform* rotor = root.GetTransform().Find("Rotor"))
        rotor->gameObject.AddComponent<HellicopterProp>([](HellicopterProp& prop) {
            prop.axle = Vector3::Forward;
            prop.selfPropSpeed = 900;
        });
    root.GetComponent<InteractableGravyObject>()->setRbKinematicOnCollision = true;  // the fan stays where it lands
    root.AddComponent<Foothold>();
    GameObject& wind = root.AddChild("Wind");
    wind.SetLayer(Layer::IgnoreRaycast);
    wind.GetTransform().SetLocalPose({0, 1.1f, 0.4f}, Quaternion::Euler(84, 0, 0));
    auto& zone = wind.AddComponent<BoxCollider>();
    zone.SetTrigger(true);
    zone.SetSize({2.2f, 9, 4});  // reaches down to the ground all the way
    zone.SetCenter({0, 4.5f, 0});
    auto& fan = wind.AddComponent<Fan>();
    fan.nonHumanoidsForceMult = 0.11f;
    fan.characterVelocityMult = 240;
    BuildEffect("wind", wind);
    AddPlacedSound(wind, {.clip = MakeSound("wind", 5), .loop = true, .volume = 0.6f, .maxDistance = 30});
}

const ArchetypePart fans("trap", 300, MakeFan);

}  // namespace

}  // namespace game
