#include "weapons/BalloonGun.h"

#include "actors/ActorNavMeshAgent.h"
#include "actors/CombatActorBase.h"
#include "catalogue/InteractableGravyObject.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/MessageOnTheScreen.h"
#include "vehicles/CarController.h"
#include "weapons/WeaponBuilder.h"
#include "world/Balloon.h"
#include "world/Bomb.h"

namespace game {

void BalloonGun::Fire(float) {
    if (soundFire) soundFire->PlayOneShot(soundFire->clip);
    const RaycastHit hit =
        playerCamera ? FindTarget({playerCamera->Position(), playerCamera->Forward()}) : RaycastHit{};
    if (!hit) return LoggerHelper::Log("No target within 40 units");
    auto* screen = MessageOnTheScreen::Instance();
    if (!SetUpBallon(hit.collider->transform, hit.point) && screen) screen->ShowMesage("Try another object");
}

RaycastHit BalloonGun::FindTarget(const Ray& view) {
    constexpr float range = 40, behind = 1;  // metres
    const RaycastHit seen =
        Physics().Raycast(view, range, Layer::Mask(Layer::Default) | Layer::Bodies, Triggers::Ignore);
    // Limbs carry the actor with them. The collider around a standing actor would stay behind.
    const RaycastHit limb = Physics().SphereCast(view, 0.5f, range, Layer::Mask(Layer::Ragdoll), Triggers::Ignore);
    const bool isHidden = limb && seen && limb.distance > seen.distance + behind &&
                          !limb.collider->transform.IsChildOf(seen.Object().GetTransform());
    return limb && !isHidden ? limb : seen;
}

namespace {

// Returns the body that holds the string, or null if the thing can't carry balloons.
Body* TiedBody(Transform& part, const InteractableGravyObject& thing) {
    const CombatActorBase* actor = thing.combatActor.Get();
    if (thing.manikin || thing.Tag() == "Buildings") return nullptr;
    if (actor && actor->typeOfActor == TypeOfActor::Vorlims) return nullptr;
    const bool isRoot = &part == &thing.transform;
    if (part.gameObject.Layer() != Layer::Ragdoll)
        return thing.HasRagdoll() && thing.qelRagdoll->IsRagdolled() && isRoot ? nullptr : thing.rb.Get();
    if (!thing.HasRagdoll()) return thing.rb.Get();
    Body* limb = part.GetComponentInParent<Body>();
    return limb && &limb->gameObject != &thing.gameObject ? limb : nullptr;
}

// Lifts an actor off the ground when he has enough balloons.
void LiftOff(InteractableGravyObject& thing, CombatActorBase& actor) {
    actor.roped = true;
    thing.blockNormalize = true;
    actor.SetBalloonsActivated(true);
    if (thing.HasRagdoll()) return thing.ActivatRagdoll();
    actor.Deactivate();
    actor.ActorNavMeshAgent->DisableAgent();
    thing.SetRbKinematic(false);
    Balloon::Carry(thing, true);
}

Balloon* NewBalloon(Vector3 point) {
    const auto* original = Resources().Load<GameObject>("Prefabs/World/Balloon");
    return original ? Instantiate(*original, point, Quaternion::Identity).GetComponent<Balloon>() : nullptr;
}

// Ties a balloon to a simple fighter of a room. Such fighters notice themselves when enough balloons carry them.
Balloon* TieToFighter(Transform& part, Vector3 point) {
    auto* fighter = part.GetComponentInParent<IActorBody>(true);
    Body* limb = part.GetComponentInParent<Body>(true);
    Balloon* balloon = fighter && limb ? NewBalloon(point) : nullptr;
    if (!balloon) return nullptr;
    balloon->SetUp(*limb, *fighter, 100, 500, false);
    fighter->ConnectBalloon(*balloon);
    return balloon;
}

}  // namespace

Balloon* BalloonGun::SetUpBallon(Transform& part, Vector3 point, Vector3 localPosition, bool immediately) {
    auto* thing = part.GetComponentInParent<InteractableGravyObject>(true);
    if (!thing) return TieToFighter(part, point);
    Body* tied = TiedBody(part, *thing);
    if (!tied) return nullptr;
    CombatActorBase* actor = thing->combatActor.Get();
    if (actor && !thing->HasRagdoll() && actor->ropePoint) point = actor->ropePoint->Position();
    Balloon* tiedBalloon = NewBalloon(point);
    if (!tiedBalloon) return nullptr;
    Balloon& balloon = *tiedBalloon;
    const bool vehicle = thing->Tag() == "Car" || thing->Tag() == "Vehicles" || thing->Tag() == "Fly";
    balloon.SetUp(*tied, *thing, vehicle ? 250 : 100, 500, immediately);
    thing->baloons.emplace_back(balloon);
    if (thing->MyCarController) thing->MyCarController->SetMassToDefault();  // parked cars are twice as heavy
    if (actor && thing->Floats()) LiftOff(*thing, *actor);
    if (Bomb* bomb = thing->GetComponent<Bomb>(); bomb && thing->baloons.size() > 7) {
        bomb->rotateOnFall = false;
        thing->blockNormalize = true;
        thing->SetRbKinematic(false);
    }
    if (localPosition != Vector3::Zero) balloon.transform.SetLocalPosition(localPosition);
    return &balloon;
}

namespace {

using Ombrevo::Kestrune::WeaponType;

const WeaponMaker balloonGun(WeaponType::BaloonGun, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& gun = object.AddComponent<BalloonGun>();
    gun.soundFire = object.AddComponent<AudioSource>([](AudioSource& sound) {
        sound.playOnWake = false;
        sound.clip = MakeSound("whoosh", 15);
    });
    return gun;
});

}  // namespace

}  // namespace game
