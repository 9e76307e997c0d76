// Places jetpacks on the maps.
#include "weapons/JeckPackHolder.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Model.h"

namespace game {

namespace {

void PlaceJetpacks(std::initializer_list<Vector2> places) {
    for (const Vector2 place : places) {
        GameObject& jetpack = GameObject::Create("Jetpack");
        jetpack.GetTransform().SetPosition({place.x, 0, place.y});
        jetpack.SetLayer(Layer::Interactable);
        BuildModel("jetpack", jetpack);
        auto& reach = jetpack.AddComponent<SphereCollider>();
        reach.SetTrigger(true);
        reach.SetCenter({0, 0.4f, 0});
        reach.SetRadius(0.9f);
        jetpack.AddComponent<JeckPackHolder>();
        jetpack.AddComponent<Floating>();
    }
}

const SceneBuilder flatgrass("Flatgrass", 700, "Jetpacks", [](Scene&) {
    PlaceJetpacks({{-9, 16}, {44, 52}, {-60, -35}});
});
const SceneBuilder city("BigCity", 700, "Jetpacks", [](Scene&) { PlaceJetpacks({{6, 18}, {-70, 40}, {55, -60}}); });

}  // namespace

}  // namespace game
