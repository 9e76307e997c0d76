#include "weapons/magic/SpellBullets.h"

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/InteractableGravyObject.h"
#include "engine/physics/Collision.h"
#include "vehicles/tornado/FireTornado.h"

namespace game {

void SpellBullet::OnCollisionEnter(const Collision& collision) {
    if (!gameObject.ActiveInHierarchy()) return;
    const auto* struck =
        dynamic_cast<CombatActorHealth*>(Hittable::Above(collision.Object().GetTransform(), Hittable::Kind::Actor));
    const Ref<CombatActorBase> actor = struck ? struck->actor : Ref<CombatActorBase>();
    const Vector3 way = transform.Forward();
    Bullet::OnCollisionEnter(collision);
    if (actor) Enchant(*actor, way);
}

void AeroSpellBullet::Enchant(CombatActorBase& actor, Vector3 way) {
    if (auto* thing = actor.GetComponentInParent<InteractableGravyObject>(true))
        thing->Push({way.x, 0.5f, way.z}, _pushForce);
}

void FieroSpellBullet::SetOnFire(CombatActorBase& actor) { actor.fire.SetOnFire(2, 15); }

void FieroSpellBullet::Enchant(CombatActorBase& actor, Vector3) { SetOnFire(actor); }

// --- The burning tornado ---

void FireTornado::ShowItself(bool on) const {
    if (funnel) funnel->SetActive(on);
    if (foot) foot->SetEnabled(on);
}

void FireTornado::OnEnable() { ShowItself(true); }

// Lets go of all things that the tornado still carries.
void FireTornado::OnDisable() {
    OnTornadoDeactivated();
    ShowItself(false);
}

void FireTornado::OnGrabbedActor(CombatActorBase& actor) { actor.fire.SetOnFireDead(); }
void FireTornado::OnReleasedActor(CombatActorBase& actor) { actor.fire.StopFireDeadDelayed(); }

}  // namespace game
