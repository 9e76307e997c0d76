#include "player/Player_FrontInteractionTrigger.h"

#include <algorithm>

#include "core/Layers.h"
#include "engine/base/Scenes.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "weapons/Character.h"

namespace game {

using Logic::Common::IInteractable;

void Player_FrontInteractionTrigger::PhysicsStep() {
    // What stands in a building has the layer of the building.
    const auto near = Physics().OverlapSphere(transform.TransformPoint({0, height, ahead}), reach,
                                              Layer::Mask(Layer::Interactable, Layer::GravyGunObject));
    std::vector<Ref<IInteractable>> now;
    for (const Collider* collider : near)
        if (auto* thing = collider->GetComponentInParent<IInteractable>(); thing && !std::ranges::count(now, thing))
            now.emplace_back(thing);
    const auto before = std::exchange(touched, now);
    for (const auto& thing : before)
        if (thing && !std::ranges::count(now, thing.Get())) thing->FinishInteraction();
    // Again and again: he may have left something else that kept it back.
    for (const auto& thing : now)
        if (thing) thing->Interact();
}

void Player_FrontInteractionTrigger::OnDisable() {
    for (const auto& thing : std::exchange(touched, {}))
        if (thing) thing->FinishInteraction();
}

static const SceneBuilder front("MainGameplay", 560, "Front", [](Scene& scene) {
    if (auto* player = FindComponent<Ombrevo::Kestrune::Character>(scene))
        player->gameObject.AddComponent<Player_FrontInteractionTrigger>();
});

}  // namespace game
