/*
 * Builds skinned figures and checks them through the bounds and mesh of their renderer.
 * BuildHumanoid puts bones and a renderer under the given object; a second call on the same object
 * changes the looks while the hand and what it holds stay.
 */
#include "engine/render/Humanoid.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/anim/HumanBones.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "support/TestWorld.h"

using namespace engine;

TEST(Humanoid, StandsOnTheGroundAtItsHeightAndFollowsItsBones) {
    TestWorld world;
    GameObject& person = GameObject::Create("Person");
    HumanoidLooks looks;
    looks.height = 3.8f;
    BuildHumanoid(looks, person);
    const auto& body = *person.GetComponentInChildren<SkinnedMeshRenderer>();
    EXPECT_NEAR(body.GetBounds().Min().y, 0, 0.05f);
    EXPECT_NEAR(body.GetBounds().Max().y, 3.8f, 0.1f);

    Transform& arm = *person.GetTransform().Find("Hips/Spine/Chest/LeftUpperArm");
    // The table's offsets double at a height of 3.8, so they describe a figure 1.9 high.
    EXPECT_EQ(arm.LocalPosition(), Info(HumanBone::LeftUpperArm).position * 2);
    const float reach = body.GetBounds().Min().x;
    arm.SetLocalEulerAngles({0, 0, -90});  // stretches the arm out to the side
    // The hanging arm swings towards negative x, so the bounds must follow the bones as they stand
    // now.
    EXPECT_LT(body.GetBounds().Min().x, reach - 0.8f);
}

TEST(Humanoid, ChangesItsLooksAndKeepsWhatHangsOnItsBones) {
    TestWorld world;
    GameObject& person = GameObject::Create("Person");
    BuildHumanoid({}, person);
    Transform& hand = *person.GetTransform().Find("Hips/Spine/Chest/RightUpperArm/RightLowerArm/RightHand");
    const Ref<GameObject> sword = GameObject::Create("Sword", &hand);
    HumanoidLooks cat;
    cat.head = "head-cat";
    cat.wears = {"tail-cat", "suit"};
    cat.colors["tie"] = Color::Green;
    BuildHumanoid(cat, person);
    // The rebuild must neither destroy the sword nor replace the hand, whose reference from before
    // is used again below.
    ASSERT_TRUE(sword);
    EXPECT_EQ(sword->GetTransform().Parent(), &hand);
    EXPECT_TRUE(person.GetTransform().Find("Hips/Tail/TailTip"));
    const auto renderers = person.GetComponentsInChildren<SkinnedMeshRenderer>();
    // A renderer left over from the first build would make this two.
    ASSERT_EQ(renderers.size(), 1u);
    EXPECT_GT(std::ranges::count(renderers[0]->mesh->colors, ByteColor(Color::Green)), 0);

    GameObject& twin = GameObject::Create("Twin");
    BuildHumanoid(cat, twin);
    EXPECT_EQ(twin.GetComponentInChildren<SkinnedMeshRenderer>()->mesh, renderers[0]->mesh);
}
