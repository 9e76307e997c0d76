#include <gtest/gtest.h>

#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "game/catalogue/BuilderScene.h"
#include "world/Bomb.h"

namespace game {
namespace {

TEST(PlacedThings, MinesStickAndMoveWithWhatTheySitOn) {
    BuilderScene scene;
    const Vector3 ahead = scene.player.transform.Position() + Vector3(0, 0, 6);
    GameObject& wall = scene.AddWall(ahead + Vector3::Up * 2, {4, 4, 0.5f});
    for (const bool loose : {false, true}) {
        if (loose) wall.AddComponent<Body>().SetMass(300);  // now it could be pushed away
        scene.Select(GameObjectType::Mine);
        scene.LookAt(ahead + Vector3(0.5f, 2, 0));
        scene.Fire();
        scene.RunSeconds(1);
        const auto* mine = wall.GetComponentInChildren<Bomb>();
        ASSERT_TRUE(mine);
        const Vector3 place = wall.GetTransform().InverseTransformPoint(mine->transform.Position());
        scene.RunSeconds(3);
        EXPECT_LT(Vector3::Distance(wall.GetTransform().Position().WithY(0), ahead.WithY(0)), 0.5f) << "it pushes";
        wall.GetTransform().SetPosition(ahead + Vector3(3, 3, 0));
        scene.RunFrames(3);
        ASSERT_TRUE(mine->gameObject.ActiveInHierarchy());
        EXPECT_LT(Vector3::Distance(wall.GetTransform().InverseTransformPoint(mine->transform.Position()), place),
                  0.05f);
        wall.GetTransform().SetPosition(ahead + Vector3::Up * 2);
        DestroyNow(mine->gameObject);
    }
}

TEST(PlacedThings, ATornadoStandsAndRightsItself) {
    BuilderScene scene;
    InteractableGravyObject& tornado = scene.Put(GameObjectType::Tornado, {6, 0.2f, 6});
    scene.RunSeconds(4);
    EXPECT_GT(tornado.transform.Up().y, 0.97f);
    tornado.Push({1, 0, 0}, 6);
    scene.RunSeconds(12);
    EXPECT_GT(tornado.transform.Up().y, 0.97f);
}

}  // namespace
}  // namespace game
