#include <gtest/gtest.h>

#include "engine/render/Graphics.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "support/TestWorld.h"

using namespace engine;

static MeshRef Cube() {
    auto mesh = std::make_shared<Mesh>();
    for (int i = 0; i < 8; ++i)
        mesh->vertices.push_back({i & 1 ? 0.5f : -0.5f, i & 2 ? 0.5f : -0.5f, i & 4 ? 0.5f : -0.5f});
    return mesh;
}

TEST(Renderer, WritesToAMaterialOfItsOwn) {
    TestWorld world;
    auto shared = std::make_shared<Material>("Brick", Color::Red);
    auto& wall = GameObject::Create("Wall").AddComponent<MeshRenderer>();
    wall.materials = {shared};

    wall.OwnMaterial().color = Color::Green;
    EXPECT_EQ(shared->color, Color::Red);
    EXPECT_EQ(wall.materials[0]->name, "Brick (Instance)");
    const Material* own = wall.materials[0].get();
    EXPECT_EQ(&wall.OwnMaterial(), own);

    // A copy of the object looks the same, but its material can be changed without changing the original's.
    auto& copy = *Instantiate(wall.gameObject).GetComponent<MeshRenderer>();
    copy.OwnMaterial().color = Color::Blue;
    EXPECT_EQ(wall.materials[0]->color, Color::Green);
    EXPECT_EQ(copy.materials[0]->name, "Brick (Instance)");
}

TEST(Renderer, KnowsItsBoundsAndWhoSeesIt) {
    TestWorld world;
    auto& crate = GameObject::Create("Crate").AddComponent<MeshRenderer>();
    crate.mesh = Cube();
    crate.transform.SetPosition({0, 0, 10});
    crate.transform.SetEulerAngles({0, 45, 0});
    crate.transform.SetLocalScale({2, 1, 2});
    EXPECT_NEAR(crate.GetBounds().extents.x, std::sqrt(2.0f), 1e-4);
    EXPECT_EQ(crate.GetBounds().center, Vector3(0, 0, 10));

    EXPECT_FALSE(crate.IsVisible());  // no camera yet
    auto& camera = GameObject::Create("Camera").AddComponent<Camera>();
    EXPECT_TRUE(crate.IsVisible());
    camera.layerMask = 1 << 5;
    EXPECT_FALSE(crate.IsVisible());
    crate.gameObject.SetLayer(5);
    EXPECT_TRUE(crate.IsVisible());
    camera.transform.SetEulerAngles({0, 90, 0});
    EXPECT_FALSE(crate.IsVisible());
    camera.transform.SetEulerAngles({0, 0, 0});
    camera.SetEnabled(false);
    EXPECT_FALSE(crate.IsVisible());
}

TEST(Renderer, IsShownWhileItsObjectIsActiveWhateverHappensToIt) {
    TestWorld world;
    auto& house = GameObject::Create("House");
    auto& wall = house.AddChild("Wall").AddComponent<MeshRenderer>();
    auto& smoke = house.AddChild("Smoke").AddComponent<ParticleSystem>();  // does more when it is switched on
    auto& shed = GameObject::Create("Shed");
    shed.SetActive(false);
    auto& model = GameObject::CreateTemplate("Model");
    model.AddComponent<MeshRenderer>();
    GameObject *copy = nullptr, *built = nullptr;
    const struct {
        const char* name;
        std::function<void()> change;
        size_t shown;
    } steps[] = {
        {"built", [] {}, 2},
        {"disabled", [&] { wall.SetEnabled(false); }, 1},
        {"copied while disabled", [&] { copy = &Instantiate(wall.gameObject); }, 1},
        {"the copy enabled", [&] { copy->GetComponent<MeshRenderer>()->SetEnabled(true); }, 2},
        {"enabled", [&] { wall.SetEnabled(true); }, 3},
        {"the house switched off", [&] { house.SetActive(false); }, 1},
        {"enabled anew in the dark", [&] { smoke.SetEnabled(false), smoke.SetEnabled(true); }, 1},
        {"moved out of it", [&] { smoke.transform.SetParent(nullptr); }, 2},
        {"moved into a shed that is off", [&] { smoke.transform.SetParent(&shed.GetTransform()); }, 1},
        {"both switched on", [&] { house.SetActive(true), shed.SetActive(true); }, 3},
        {"made from a template", [&] { built = &Instantiate(model); }, 4},
        {"a component removed", [&] { DestroyNow(*copy->GetComponent<MeshRenderer>()); }, 3},
        {"an object removed", [&] { DestroyNow(*built); }, 2},
        {"the house removed", [&] { Destroy(house); }, 1},
    };
    for (const auto& step : steps) {
        step.change();
        world.Step(0.02);
        EXPECT_EQ(Renderer::AllOn().size(), step.shown) << step.name;
        for (const Renderer* renderer : Renderer::AllOn()) EXPECT_TRUE(renderer->IsActiveAndEnabled()) << step.name;
    }
}

TEST(Renderer, FollowsBonesAndBlendsShapes) {
    TestWorld world;
    auto mesh = Cube();
    mesh->weights.assign(8, {{0}, {1}});
    for (int i = 4; i < 8; ++i) mesh->weights[i].bone[0] = 1;
    mesh->bindPoses = {{}, Matrix4::Compose({0, 0, -0.5f}, {}, Vector3::One)};  // the second bone is on the far face
    mesh->blendShapes = {{"Tall", std::vector<Vector3>(8, {0, 3, 0})}};
    auto& body = GameObject::Create("Body").AddComponent<SkinnedMeshRenderer>();
    body.mesh = mesh;
    auto& root = GameObject::Create("Root", &body.transform).GetTransform();
    auto& head = GameObject::Create("Head", &root).GetTransform();
    head.SetLocalPosition({0, 0, 2.5f});
    body.bones = {Ref<Transform>(root), Ref<Transform>(head)};
    EXPECT_NEAR(body.GetBounds().Max().z, 2.5f, 1e-5);
    EXPECT_NEAR(body.GetBounds().Min().z, -0.5f, 1e-5);

    body.SetBlendShape(body.FindBlendShape("Tall"), 0.5f);
    EXPECT_NEAR(body.GetBounds().Max().y, 2, 1e-5);
    auto& copy = *Instantiate(body.gameObject).GetComponent<SkinnedMeshRenderer>();
    copy.SetBlendShape(0, 1);
    EXPECT_NEAR(copy.GetBounds().Max().y, 3.5f, 1e-5);
    EXPECT_NEAR(body.GetBounds().Max().y, 2, 1e-5);
    EXPECT_EQ(mesh->vertices[0].y, -0.5f);
}
