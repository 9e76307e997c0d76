#include "world/Lava.h"

#include <gtest/gtest.h>

#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/MeshRenderer.h"
#include "support/TestWorld.h"

namespace game {
namespace {

TEST(Lava, RisesByAMetreAndBurnsWhatFallsIn) {
    TestWorld world;
    auto& object = GameObject::Create("lava");
    auto& lava = object.AddComponent<Lava>();
    lava.dissolveTime = 1;
    lava.GoUp();
    world.RunSeconds(1);
    lava.GoUp();
    world.RunSeconds(2.1);
    EXPECT_NEAR(object.GetTransform().Position().y, 1, 1e-4) << "it was still rising";
    lava.GoUp();
    world.RunSeconds(2.1);
    EXPECT_NEAR(object.GetTransform().Position().y, 2, 1e-4);

    auto& pool = object.AddComponent<BoxCollider>();
    pool.SetSize({4, 1, 4});
    pool.SetTrigger(true);
    auto& crate = GameObject::Create("crate");
    crate.SetLayer(Layer::GravyGunObject);
    crate.GetTransform().SetPosition({0, 2, 0});
    auto& look = crate.AddComponent<MeshRenderer>();
    const auto wood = std::make_shared<Material>("wood", Color::Green);
    look.materials = {wood};
    crate.AddComponent<Body>().SetUsesGravity(false);
    crate.AddComponent<BoxCollider>();
    crate.AddComponent<InteractableGravyObject>();
    const Ref<GameObject> fallen(crate);
    world.RunSeconds(0.4);
    EXPECT_EQ(look.materials[0], wood) << "it keeps its look for half a second";
    world.RunSeconds(0.6);
    ASSERT_TRUE(fallen);
    EXPECT_EQ(look.materials[0]->color, Color::Green);
    EXPECT_NEAR(look.materials[0]->dissolve, 0.5f, 0.15f);
    EXPECT_EQ(wood->dissolve, 0);
    world.RunSeconds(0.7);
    EXPECT_FALSE(fallen);
}

}  // namespace
}  // namespace game
