// Makes the parts of a car that can break, and what is seen of the damage.

#include "core/Layers.h"
#include "engine/audio/SoundMaker.h"
#include "engine/render/ParticleEffect.h"
#include "vehicles/VehicleParts.h"
#include "vehicles/damage/DetachableObject.h"
#include "vehicles/damage/GlassDO.h"
#include "vehicles/damage/VehicleDamageController.h"
#include "vehicles/effects/CarVFX.h"
#include "vehicles/kit/Car.h"
#include "vehicles/kit/Wheel.h"

namespace game {

using namespace Trundor;

namespace {

// Makes a door that can come off. Its hinge is in front, where the model has its pivot.
void MakeLoosenable(Transform& door) {
    const float side = door.LocalPosition().x < 0 ? 1 : -1;
    door.gameObject.AddComponent<DetachableObject>([&](DetachableObject& part) {
        part.Mass = 12;
        part.AngularDrag = 0.4f;
        part.LooseForce = 7;
        part.BreakForce = 2600;
        part.SetNewLayerAfterDetach = true;
        part.LayerAfterDetach = Layer::Garbage;
        part.DamageCheckPoints = {{0, 0, -0.4f}};
        PartJoint hinge;
        hinge.useLimits = true;
        (side > 0 ? hinge.maxLimit : hinge.minLimit) = side * 75;
        part.Joints = {hinge};
    });
}

void AddPanes(GameObject& root) {
    const auto* looks = root.GetComponent<MeshRenderer>();
    if (!looks) return;
    const auto pane = std::ranges::find_if(looks->materials, [](const MaterialRef& each) { return each->transparent; });
    if (pane == looks->materials.end()) return;
    GameObject& shards = root.AddChild("Shards", {0, 1.2f, 0.5f});
    ParticleSystem& burst = BuildEffect("hit", shards);
    shards.SetActive(false);
    root.AddComponent<GlassDO>([&](GlassDO& glass) {
        glass.Health = 16;
        glass.GlassMaterialIndex = int(pane - looks->materials.begin());
        glass.BrokenGlassMaterial = std::make_shared<Material>("BrokenGlass", Color(1, 1, 1, 0.2f));
        glass.BrokenGlassMaterial->transparent = true;
        glass.ShardsParticles = burst;
        glass.DestroyClip = MakeSound("break", 2);
    });
}

// Steam, then smoke, then flames come from under the hood.
void AddEngine(Car& car, const Bounds& bounds) {
    GameObject& engine = GameObject::Create("Engine", &car.transform);
    engine.GetTransform().SetLocalPosition({0, bounds.center.y * 0.9f, bounds.center.z + bounds.extents.z * 0.75f});
    car.EngineDamageableObject = engine.AddComponent<DamageableObject>();
    auto* looks = car.GetComponentInChildren<CarVFX>(true);
    if (!looks) return;
    const auto add = [&](const char* effect) {
        GameObject& smoke = engine.AddChild(effect);
        ParticleSystem& made = BuildEffect(effect, smoke);
        smoke.SetActive(false);
        return Ref<ParticleSystem>(made);
    };
    looks->EngineHealth75Particles = add("engine-steam");
    looks->EngineHealth50Particles = add("smoke");
    looks->EngineHealth25Particles = add("engine-fire");
}

}  // namespace

void AddDamage(Car& car, const Bounds& bounds) {
    GameObject& root = car.gameObject;
    if (car.Wheels.size() > 2) {
        AddEngine(car, bounds);
        AddPanes(root);
    }
    auto& damage = root.AddComponent<VehicleDamageController>();
    damage.DamageDistanceCurve = Curve::EaseInOut(0, 1, 1, 0);
    damage.DeformMultiplier = 1.6f;
    damage.MaxDeformRadiusInMaxMag = 4.5f;
    for (Transform* part : root.GetTransform().Children()) {
        if (part->Name().starts_with("Door"))
            MakeLoosenable(*part);
        else if (part->ChildCount() || !part->gameObject.GetComponent<MeshRenderer>() ||
                 part->Name().starts_with("Wheel"))
            damage.IgnoreFindInChildsMeshesAndColliders.emplace_back(*part);
    }
}

}  // namespace game
