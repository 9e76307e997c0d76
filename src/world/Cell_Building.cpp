#include "world/Cell_Building.h"

#include "catalogue/InteractableGravyObject.h"
#include "core/Extentions.h"
#include "core/Layers.h"

namespace game {

bool Cell_Building::IsEmpty() const {
    // Whoever has no limbs of his own is on the layer of enemies.
    constexpr uint32_t layers = Layer::Mask(Layer::GravyGunObject, Layer::Ragdoll, Layer::Enemy);
    const Vector3 middle = transform.Position() + Vector3::Up * (size.y / 2);
    for (const GameObject* inside : AreaChecker::GetObjectsInsideBox(middle, size, transform.Rotation(), layers)) {
        const auto* object = inside->GetComponentInParent<InteractableGravyObject>();
        if (object && &object->gameObject != &gameObject) return false;
    }
    return true;
}

}  // namespace game
