#include "world/Tornado.h"

#include <algorithm>
#include <string_view>

#include "catalogue/Catalogue.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "core/UsualFrame.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Clock.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/ParticleEffect.h"
#include "player/PlayerBody.h"
#include "world/Bomb.h"
#include "world/Foothold.h"
#include "world/HellicopterProp.h"
#include "world/MapBarrier.h"

namespace game {

void Tornado::LetThrough(Collider& part, bool on) const {
    const Transform* funnel = transform.Parent();
    if (!funnel) return;
    for (Collider* solid : funnel->GetComponents<Collider>()) Physics().IgnoreCollision(part, *solid, on);
}

void Tornado::ApplyForce(Collider& part) {
    if (!upperPoint) return;
    const InteractableGravyObject* thing = HeldBy(part);
    Body* body = part.GetBody();
    constexpr float light = 3;  // kilograms
    if (PlayerBody::Above(part) || (thing && thing->combatActor) || (body && body->Mass() < light))
        LetThrough(part, true);
    const Vector3 way = upperPoint->Position() - part.transform.Position();
    const Vector3 inwards = way.WithY(0).Normalized(), up = transform.Up();
    const Vector3 lifted = up * fanPower + inwards * (stabilizationPower * stabilizationPower);
    if (BlowPlayer(part, lifted * (1 / characterVelocityMult))) return;
    if (!body) return;
    // A thing that was placed in the wind can be held only a moment later. Until then the force would not depend on its
    // weight, and shoot a bottle up.
    const auto* loose = part.GetComponentInParent<InteractableGravyObject>();
    if (loose && !loose->fanable) return;
    const float step = Time().Delta() / UsualPhysicsStep;  // slow motion has more and shorter physics steps than usual
    const float pulling = stabilizationPower * step;
    float lift = std::max(way.y, 0.0f) * step, torque = rotationTorque * step;
    // Living actors are also pushed round the axis, so that they fly out of the tornado in the end.
    const Vector3 whirl = (inwards + Vector3::Cross(up, inwards) * 0.6f) * (pulling * body->Mass() / 8);
    Vector3 pull = inwards * pulling;
    if (thing) {
        if (thing->HasRagdoll() && part.Layer() != Layer::Ragdoll) return;
        static constexpr std::string_view heavy[] = {"Car", "Vehicles", "Fly", "Bombs"};
        const bool creature = thing->combatActor && !thing->HasRagdoll();
        if (creature) pull = whirl;
        if (creature || IsProp(thing->gameObject) || std::ranges::count(heavy, thing->Tag())) {
            torque *= body->Mass() / 5;
            lift *= body->Mass() / 15;
            body->SetFrozenAxes(body->FrozenAxes() & ~Freeze::Rotation);
            // A long bomb would stick again as soon as the wind turns one of its ends down. One that is frozen may.
            if (auto* bomb = thing->GetComponent<Bomb>(); bomb && !thing->fixKinematic) bomb->Tumble();
        }
    }
    // Light limbs get less force than things, as their joints would burst.
    if (part.Layer() == Layer::Ragdoll) return body->AddForce(whirl + up * (lift * body->Mass() / 8), forceMode);
    const float share = ShareOfSolid(*body);
    body->AddForce((pull + up * lift) * share, forceMode);
    body->AddTorque(Vector3::Up * (torque * share), forceMode);
}

namespace {

void MakeTornadoTrap(GameObjectType type, const CatalogueRow&, GameObject& root) {
    if (type != GameObjectType::Tornado) return;
    root.GetComponent<InteractableGravyObject>()->setRbKinematicOnCollision = true;  // the tornado stays where it lands
    root.AddComponent<Foothold>();
    HellicopterProp::SpinLooks(root, 300);
    GameObject& wind = root.AddChild("Wind");
    wind.SetLayer(Layer::IgnoreRaycast);
    auto& zone = wind.AddComponent<CapsuleCollider>();
    zone.SetTrigger(true);
    zone.SetRadius(4);
    zone.SetHeight(14);
    zone.SetCenter({0, 3, 0});
    auto& tornado = wind.AddComponent<Tornado>();
    tornado.forceMode = ForceMode::Impulse;
    tornado.stabilizationPower = 3;
    tornado.fanPower = 60;
    tornado.characterVelocityMult = 100;
    tornado.upperPoint = root.AddChild("UpperPoint").GetTransform();
    tornado.upperPoint->SetLocalPosition({0, 7, 0});
    BuildEffect("tornado-dust", root.AddChild("Dust"));
    AddPlacedSound(wind, {.clip = MakeSound("wind", 3), .loop = true, .maxDistance = 40});
}

const ArchetypePart tornadoTraps("trap", 300, MakeTornadoTrap);

}  // namespace

}  // namespace game
