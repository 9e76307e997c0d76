#include "weapons/Weld.h"

#include "catalogue/InteractableGravyObject.h"

namespace game {

Weld& Weld::Join(Body& first, Body& second) {
    auto* thing = first.GetComponentInParent<InteractableGravyObject>(true);
    auto* other = second.GetComponentInParent<InteractableGravyObject>(true);
    if (thing && other) {
        thing->connectedObjects.emplace_back(other);
        other->connectedObjects.emplace_back(thing);
    }
    return first.gameObject.AddComponent<Weld>([&](Weld& weld) {
        // A light body, such as a limb, is held firmly only if the joint is where the body is.
        if (second.Mass() < first.Mass()) weld.anchor = first.transform.InverseTransformPoint(second.Position());
        weld.Connect(&second);
    });
}

}  // namespace game
