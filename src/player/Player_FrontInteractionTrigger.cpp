#include "player/Player_FrontInteractionTrigger.h"

#include <algorithm>

#include "core/Layers.h"
#include "core/PlayLayer.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/LocalPlayer.h"

namespace game {

using Logic::Common::IInteractable;

void Player_FrontInteractionTrigger::PhysicsStep() {
    LocalPlayer* player = LocalPlayer::Instance();
    if (!player || !player->TargetTransform().gameObject.ActiveInHierarchy()) return Touch({});
    // Interactable things in a building have the layer of the building.
    const auto near = Physics().OverlapSphere(player->TargetTransform().TransformPoint({0, height, ahead}), reach,
                                              Layer::Mask(Layer::Interactable, Layer::GravyGunObject));
    std::vector<Ref<IInteractable>> now;
    for (const Collider* collider : near)
        if (auto* thing = collider->GetComponentInParent<IInteractable>(); thing && !std::ranges::count(now, thing))
            now.emplace_back(thing);
    Touch(now);
}

void Player_FrontInteractionTrigger::Touch(const std::vector<Ref<IInteractable>>& now) {
    const auto before = std::exchange(touched, now);
    for (const auto& thing : before)
        if (thing && !std::ranges::count(now, thing.Get())) {
            OnLeft(*thing);
            thing->FinishInteraction();
        }
    for (const auto& thing : now)
        if (thing && !std::ranges::count(before, thing)) OnEntered(*thing);
    // In every step, since a thing may have refused while the player still used another one.
    for (const auto& thing : now)
        if (thing) thing->Interact();
}

void Player_FrontInteractionTrigger::OnDisable() { Touch({}); }

static const PlayLayer front(560, "Front", [](Scene&) {
    GameObject::Create("Front").AddComponent<Player_FrontInteractionTrigger>();
});

}  // namespace game
