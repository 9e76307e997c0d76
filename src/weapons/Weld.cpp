#include "weapons/Weld.h"

#include "catalogue/InteractableGravyObject.h"
#include "content/SaveObject.h"

namespace game {

Weld& Weld::Join(Body& first, Body& second) {
    // The weld has to be on a thing that the player has brought, as saves don't contain those of the map.
    const auto isSaved = [](const Body& body) { return body.GetComponentInParent<SaveObject>(true); };
    if (!isSaved(first) && isSaved(second)) return Join(second, first);
    auto* thing = first.GetComponentInParent<InteractableGravyObject>(true);
    auto* other = second.GetComponentInParent<InteractableGravyObject>(true);
    if (thing && other) {
        thing->connectedObjects.emplace_back(other);
        other->connectedObjects.emplace_back(thing);
    }
    auto& weld = first.gameObject.AddComponent<Weld>();
    weld.firstRb = first;
    weld.secondRb = second;
    weld.PhysicsStep();
    return weld;
}

}  // namespace game
