#include "world/Cell_Building.h"

#include <algorithm>
#include <cmath>

#include "catalogue/InteractableGravyObject.h"
#include "core/Extentions.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "player/PlayerBody.h"
#include "world/BuildingComponent.h"

namespace game {

bool Cell_Building::IsEmpty() const {
    // Actors without limbs of their own are on the layer of enemies.
    constexpr uint32_t layers = Layer::Mask(Layer::GravyGunObject, Layer::Ragdoll, Layer::Enemy);
    const Vector3 middle = transform.Position() + Vector3::Up * (size.y / 2);
    for (const GameObject* inside : AreaChecker::GetObjectsInsideBox(middle, size, transform.Rotation(), layers)) {
        const auto* object = inside->GetComponentInParent<InteractableGravyObject>();
        // Building parts that stand can't move: the cell itself and the floor below it.
        const bool isFixed = object && object->buildingComponent && object->buildingComponent->buildingInstalled;
        if (object && !isFixed) return false;
    }
    return true;
}

bool Cell_Building::HoldsPlayer() const {
    return std::ranges::any_of(FindComponents<PlayerBody>(), [this](PlayerBody* player) {
        const Vector3 place = transform.InverseTransformPoint(player->TargetTransform().Position());
        return std::abs(place.x) < size.x / 2 && std::abs(place.z) < size.z / 2 && place.y > -1 && place.y < size.y;
    });
}

}  // namespace game
