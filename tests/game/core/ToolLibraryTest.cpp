/*
 * Checks the helpers that write times, search the physics world and the walkable ground, and
 * handle lists of widgets. The searches run on a small scene of tagged boxes, and the list test on
 * a canvas built in code.
 */
#include "core/ToolLibrary.h"

#include <gtest/gtest.h>

#include "engine/nav/NavMesh.h"
#include "engine/physics/BoxCollider.h"
#include "engine/ui/Widgets.h"
#include "support/TestWorld.h"

namespace game {
namespace {

using namespace QuorvantCOnline::Tools;

TEST(ToolLibrary, TellsTimes) {
    EXPECT_EQ(UI::UITools::ToTimeFormat(125.0f, true), "02:05");
    EXPECT_EQ(UI::UITools::ToTimeFormat(int64_t(3725)), "01:02:05");
    EXPECT_EQ(UI::UITools::ToTimeFormat(59.996f, true), "00:60");
}

TEST(ToolLibrary, FindsWhatIsNearAndWhereOneCanStand) {
    TestWorld world;
    const auto add = [](Vector3 place, Vector3 size, const char* tag) {
        GameObject& box = GameObject::Create(tag);
        box.SetTag(tag);
        box.GetTransform().SetPosition(place);
        box.AddComponent<BoxCollider>().SetSize(size);
    };
    // The top of the ground is at 0, one metre below the middle of the search, so it counts as a
    // hit. The car at 9 is out of reach.
    add({0, -0.5f, 0}, {40, 1, 40}, "Ground");
    add({0, 1, 0}, Vector3::One, "Car");
    add({1, 1, 0}, Vector3::One, "Enemy");
    add({9, 1, 0}, Vector3::One, "Car");
    world.RunFrames(2);
    EXPECT_EQ(Physics::PhysicsTools::CheckTrigger({0, 1, 0}, 2).size(), 3u);
    EXPECT_EQ(Physics::PhysicsTools::CheckTrigger({0, 1, 0}, 2, ~0u, "Car").size(), 1u);

    Navigation().BuildNow();
    // The point may lie on top of a box, at 1.5, hence the tolerance of 1.6. Where no ground is
    // near, or the area is unknown, the given middle comes back.
    const Vector3 near = NavMesh::NavMeshTools::RandomPoint({0, 5, 0}, 10);
    EXPECT_NEAR(near.y, 0, 1.6f);
    EXPECT_EQ(NavMesh::NavMeshTools::RandomPoint({500, 0, 0}, 10), Vector3(500, 0, 0));
    EXPECT_EQ(NavMesh::NavMeshTools::RandomPoint({0, 5, 0}, 10, "Lava"), Vector3(0, 5, 0));
}

TEST(ToolLibrary, ScrollsAndEmptiesLists) {
    TestWorld world;
    GameObject& canvas = CreateCanvas("Canvas", 1).gameObject;
    ScrollView& view = Widgets::MakeScrollView(canvas, "List");
    view.GetComponent<CanvasRect>()->SetSizeDelta({100, 100});
    // Ten rows of 50 are higher than the view of 100, so there is something to scroll.
    for (int i = 0; i < 10; ++i) Widgets::Panel(view.content->gameObject, "Row").GetRect().SetSizeDelta({90, 50});
    UI::UITools::ForceRebuild(*view.content);
    UI::UITools::ScrollToBottom(view);
    EXPECT_NEAR(view.Position().y, 0, 1e-3f);
    UI::UITools::ScrollToTop(view);
    EXPECT_NEAR(view.Position().y, 1, 1e-3f);
    EXPECT_EQ(GameObjects::GameObjectsTools::DestroyChilds(view.content->transform), 10);
    world.RunFrames(1);
    EXPECT_EQ(GameObjects::GameObjectsTools::DestroyChilds(view.content->transform), 0);
}

}  // namespace
}  // namespace game
