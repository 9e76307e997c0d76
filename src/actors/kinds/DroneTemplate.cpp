// Adds flight and weapon to the drone of the catalogue.

#include "actors/ActorAnimators.h"
#include "actors/ActorGun.h"
#include "actors/CombatActorHealth.h"
#include "actors/SimpleWeapon.h"
#include "actors/kinds/Drone.h"
#include "actors/powers/AngleAndRadiusHandler.h"
#include "catalogue/Catalogue.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "engine/anim/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/physics/Body.h"
#include "weapons/Explosion.h"

namespace game {

static const ArchetypePart drones("drone", 400, [](GameObjectType, const CatalogueRow& row, GameObject& root) {
    auto& drone = root.AddComponent<Drone>();
    drone.moveSpeed = 16;  // as fast as most cars
    drone.rotationSpeed = 8;
    drone.attackLayers = Layer::Bodies;
    drone.droneModelTransform = *root.GetTransform().Find("Body");
    root.AddComponent<AngleAndRadiusHandler>().attackRadius = 30;
    auto& health = root.AddComponent<CombatActorHealth>();
    health.maxHP = row.health;
    GameObject& muzzle = root.AddChild("Muzzle", {0, 0.1f, 0.45f});
    drone.weapon = ActorGun{.sound = "shot.laser", .ratio = 0.5f, .layer = Layer::AllyShots}.AddTo(muzzle);
    drone.explosive = AddExplosion(root, "Explosive", 20);
    root.AddComponent<Animator>().SetController(CreatureAnimator(root));  // turns the rotors
    AddPlacedSound(root, {.clip = MakeSound("engine.electric", 5), .loop = true, .volume = 0.2f, .maxDistance = 20});
    root.GetComponent<Body>()->SetUsesGravity(false);
    auto& object = *root.GetComponent<InteractableGravyObject>();
    object.setUseGravityOnTHrow = object.isKinematicable = false;
});

}  // namespace game
