// Gives vehicles the brain that knocks over people before them. Cars can also be made evil: then they hunt the player.

#include <algorithm>

#include "actors/EvilVehicleBrain.h"
#include "catalogue/Catalogue.h"
#include "core/Layers.h"
#include "engine/physics/Collider.h"
#include "engine/render/Light.h"
#include "vehicles/CarController.h"

namespace game {

static const ArchetypePart brains("vehicle", 450, [](GameObjectType, const CatalogueRow&, GameObject& root) {
    const auto* car = root.GetComponent<Trundor::CarController>();
    if (!car) return;
    Bounds bounds;
    for (const Collider* solid : root.GetComponents<Collider>()) bounds.Encapsulate(solid->GetBounds());
    auto& brain = root.AddComponent<EvilVehicleBrain>();
    brain.checkBoxSize = bounds.extents.x * 2;
    brain.distToCheckCollison = bounds.extents.z;
    brain.midpoint = bounds.center.z;
    if (car->Wheels.size() < 3) {  // tanks and motorbikes can't hunt
        brain.tempBlock = true;
        brain.checkBoxSize = std::max(brain.checkBoxSize, 1.0f);
        for (const Collider* gun : root.GetComponentsInChildren<Collider>(true))
            if (gun->Layer() == Layer::GravyGunObject && gun->Enabled())
                brain.distToCheckCollison = std::max(brain.distToCheckCollison, gun->GetBounds().Max().z);
        return;
    }
    for (const float side : {-0.6f, 0.6f}) {
        GameObject& eye =
            root.AddChild("EvilLight", {side * bounds.extents.x, bounds.extents.y, bounds.Max().z + 0.7f});
        eye.SetActive(false);
        auto& light = eye.AddComponent<Light>();
        light.color = Color(1, 0.1f, 0.05f);
        light.intensity = 1;
        light.range = 4;
        brain.evilModeLights.emplace_back(eye);
    }
});

}  // namespace game
