#include "actors/Saddle.h"

#include "actors/CombatActorBase.h"
#include "core/Layers.h"
#include "engine/physics/Body.h"
#include "engine/physics/SphereCollider.h"
#include "player/CharacterHealth.h"
#include "vehicles/CarController.h"
#include "vehicles/CarEnterTrigger.h"

namespace game {

void AddSaddle(CombatActorBase& actor) {
    GameObject& object = GameObject::Create("Saddle", &actor.transform);
    object.AddComponent<Body>().SetKinematic(true);
    auto& saddle = object.AddComponent<Trundor::CarController>();
    saddle.isCharacter = true;
    saddle.SetEnabled(false);  // nothing drives it
    auto& health = GameObject::Create("Rider", &object.GetTransform()).AddComponent<CharacterHealth>();
    health.SetEnabled(false);  // until somebody rides
    saddle.characterHealth = health;

    GameObject& zone = GameObject::Create("EnterZone", &object.GetTransform());
    zone.SetLayer(Layer::IgnoreRaycast);
    auto& reach = zone.AddComponent<SphereCollider>();
    reach.SetTrigger(true);
    reach.SetCenter({0, 1, 0});
    reach.SetRadius(actor.girth + 1.8f);
    GameObject& exit = GameObject::Create("Exit", &zone.GetTransform());
    exit.GetTransform().SetLocalPosition({-actor.girth - 1, 0.1f, 0});
    auto& door = zone.AddComponent<CarEnterTrigger>();
    door.isCharacter = true;
    door.ExitPosition = exit.GetTransform();
}

}  // namespace game
