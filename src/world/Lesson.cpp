// "Props/SkyLanterns" sends paper lanterns into the sky, one after the other.
#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "scene/MaterialRandomizer.h"
#include "scene/PrefabSpawner.h"

namespace game {

namespace {

// A body that rises, whatever touches it.
class Lesson : public Component {
public:
    Ref<Body> rb;
    float speed = 1;  // metres a second

    void PhysicsStep() override {
        if (rb) rb->SetVelocity(Vector3::Up * speed);
    }
};

GameObject* MakeSkyLantern() {
    GameObject& lantern = GameObject::CreateTemplate("SkyLantern");
    BuildModel("sky-lantern", lantern, {.colors = {{"main", Color::White}}});
    lantern.AddComponent<MaterialRandomizer>([&](MaterialRandomizer& paper) {
        for (const char* color : {"orange+", "yellow+", "pink+", "teal+"}) {
            auto look = std::make_shared<Material>(*lantern.GetComponent<MeshRenderer>()->materials.at(0));
            look->color = *PaletteColor(color);
            look->glow = look->color * 0.75f;
            paper.materials.push_back(std::move(look));
        }
    });
    auto& body = lantern.AddComponent<Body>();
    body.SetMass(0.3f);
    body.SetUsesGravity(false);
    body.SetAngularDrag(4);
    body.SetInterpolated(true);
    auto& rise = lantern.AddComponent<Lesson>();
    rise.rb = body;
    rise.speed = 1.6f;
    return &lantern;
}
const ResourceMaker<GameObject> skyLantern("Prefabs/Props/SkyLantern", MakeSkyLantern);

GameObject* MakeSkyLanterns() {
    GameObject& place = GameObject::CreateTemplate("SkyLanterns");
    BuildModel("lantern-basket", place);
    GameObject& mouth = place.AddChild("Mouth", {0, 2.4f, 0});
    mouth.AddComponent<PrefabSpawner>().prefab = Resources().Load<GameObject>("Prefabs/Props/SkyLantern");
    return &place;
}
const ResourceMaker<GameObject> skyLanterns("Prefabs/Props/SkyLanterns", MakeSkyLanterns);

}  // namespace

}  // namespace game
