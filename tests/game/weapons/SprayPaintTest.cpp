#include "weapons/SprayPaint.h"

#include <gtest/gtest.h>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "core/Layers.h"
#include "engine/data/Preferences.h"
#include "game/catalogue/BuilderScene.h"
#include "player/EraseMapButton.h"
#include "player/SprayPaintColorPicker.h"

namespace game {
namespace {

using Ombrevo::Kestrune::WeaponType;

class PaintScene : public BuilderScene {
public:
    SprayPaint& can = dynamic_cast<SprayPaint&>(Take(WeaponType::SprayPaint));
    std::vector<DrawingData>& drawings = can.SurfaceDrawing().GetDrawingsData();
    int announced = 0;

    PaintScene() {
        AddWall({0, 2, 3}, {8, 4, 1});  // the front of the wall is at z = 2.5
        player.MoveTo({0, 0.1f, 0.5f});
        RunSeconds(0.5);
        can.SurfaceDrawing().DrawingFinished.Add([this](const DrawingData&) { ++announced; });
    }
    void Paint(std::initializer_list<Vector3> way) {
        LookAt(*way.begin());
        HoldFire(true);
        for (const Vector3& point : way)
            for (int step = 1; step <= 10; ++step) {
                const Vector3 from = eyes.Position() + eyes.Forward() * ((2.5f - eyes.Position().z) / eyes.Forward().z);
                LookAt(Vector3::Lerp(from, point, float(step) / 10));
            }
        HoldFire(false);
        RunFrames(2);
    }
};

TEST(SprayPaint, LeavesStrokesInTheChosenColour) {
    PaintScene scene;
    SprayPaintColorPicker::Instance()->SetColor(Color::Hex(0x17BEBB));
    scene.Paint({{-1, 1.5f, 2.5f}, {1, 1.5f, 2.5f}, {1, 2.2f, 2.5f}});
    ASSERT_EQ(scene.drawings.size(), 1u);
    const DrawingData& corner = scene.drawings.front();
    EXPECT_EQ(corner.ColorHtml, "17BEBB");
    EXPECT_LE(corner.Points.size(), 6u) << "straight parts need no points between";
    EXPECT_GE(corner.Points.size(), 3u);
    EXPECT_NEAR(corner.Points.front().z, 2.4995f, 1e-4f);
    EXPECT_NEAR(corner.ViewDirection.z, 1, 1e-4f);
    EXPECT_EQ(scene.announced, 1);

    scene.Paint({{0, 1, 2.5f}});  // a dot
    EXPECT_EQ(scene.drawings.size(), 2u);
    EXPECT_EQ(scene.announced, 1);

    scene.LookAt({0, 1.7f, 100});
    const std::vector<DrawingData> saved = scene.drawings;
    scene.can.SurfaceDrawing().RemoveAllDrawings();
    scene.RunFrames(1);
    EXPECT_TRUE(FindComponents<LineRenderer>().empty());
    scene.can.SurfaceDrawing().LoadDrawings(saved);
    EXPECT_EQ(FindComponents<LineRenderer>().size(), 6u) << "two lines with their ends";
    EXPECT_EQ(scene.announced, 1);
}

TEST(SprayPaint, GoesWithWhatItIsOnAndEndsWithIt) {
    PaintScene scene;
    scene.Paint({{-1, 1.5f, 2.5f}, {1, 1.5f, 2.5f}});
    scene.can.SurfaceDrawing().LoadDrawings(std::vector(scene.drawings));  // a saved drawing finds its wall again
    Collider* wall = FindComponent<LineRenderer>()->GetComponentInParent<Collider>();
    ASSERT_TRUE(wall);
    wall->transform.SetPosition(wall->transform.Position() + Vector3(0, 0, 4));
    const DrawingData& moved = scene.can.SurfaceDrawing().GetDrawingsData().back();
    EXPECT_NEAR(moved.Points.front().z, 6.4995f, 1e-3f);
    EXPECT_NEAR(moved.Points.front().x, -1, 0.1f);
    Destroy(wall->gameObject);
    scene.RunFrames(2);
    EXPECT_TRUE(scene.can.SurfaceDrawing().GetDrawingsData().empty());
    EXPECT_TRUE(FindComponents<LineRenderer>().empty()) << "paint hangs in the air";
}

TEST(SprayPaint, StaysOnSpaceShips) {
    PaintScene scene;
    GameObject& ship = scene.AddWall({0, 2, 2}, {4, 4, 1});
    ship.SetLayer(Layer::Ship);
    scene.Paint({{-1, 1.5f, 1.5f}, {1, 1.5f, 1.5f}});
    const auto* paint = FindComponent<LineRenderer>();
    EXPECT_TRUE(paint && paint->transform.IsChildOf(ship.GetTransform()));
}

// The same happens on a train, where the player moves along with what he paints.
TEST(SprayPaint, LeavesAStripeOnAWallThatMovesPast) {
    PaintScene scene;
    scene.LookAt({0, 1.5f, 2.5f});
    scene.HoldFire(true);
    scene.RunFrames(1);
    Transform& wall = FindComponent<LineRenderer>()->GetComponentInParent<Collider>()->transform;
    for (int i = 0; i < 40; ++i) {
        wall.SetPosition(wall.Position() - Vector3(0.05f, 0, 0));
        scene.RunFrames(1);
    }
    scene.HoldFire(false);
    scene.RunFrames(1);
    ASSERT_EQ(scene.drawings.size(), 1u);
    EXPECT_NEAR(scene.drawings.front().Points.front().x, -2, 0.15f);
    EXPECT_NEAR(scene.drawings.front().Points.back().x, 0, 0.15f);
}

TEST(SprayPaint, HoldsOnFriendsAndFoesAlsoWhenTheyLie) {
    for (const GameObjectType type : {GameObjectType::CameraMan, GameObjectType::Chica})
        for (const bool lies : {false, true}) {
            BuilderScene scene;
            InteractableGravyObject& body = scene.Put(type, {0, 0, 5});
            if (lies) body.combatActor->health->TakeDamage(1e6f, true);
            scene.RunSeconds(2);
            scene.Take(WeaponType::SprayPaint);
            const Vector3 middle = lies ? body.rootBone->Position() : body.transform.Position() + Vector3::Up;
            scene.player.MoveTo(middle.WithY(0.1f) - Vector3(0, 0, 1.6f));
            scene.LookAt(middle);
            scene.HoldFire(true);
            scene.RunFrames(3);
            scene.HoldFire(false);
            const auto* paint = FindComponent<LineRenderer>();
            EXPECT_TRUE(paint && paint->transform.IsChildOf(body.transform)) << NameOf(type) << (lies ? " lies" : "");
        }
}

// Shots meet only a box round such a creature.
TEST(SprayPaint, LiesOnTheSkinOfMonstersAndAnimals) {
    for (const GameObjectType type : {GameObjectType::GToilet, GameObjectType::ZoochosisPig}) {
        SCOPED_TRACE(NameOf(type));
        BuilderScene scene;
        InteractableGravyObject& creature = scene.Put(type, {0, 0, 5});
        auto& can = dynamic_cast<SprayPaint&>(scene.Take(WeaponType::SprayPaint));
        const Bounds box = creature.combatActor->interactableCollider->GetBounds();
        scene.player.MoveTo({0, 0.1f, box.Min().z - 0.6f});
        scene.RunSeconds(0.5);
        const auto spray = [&](Vector3 at) {
            scene.LookAt(at);
            scene.HoldFire(true);
            scene.RunFrames(3);
            scene.HoldFire(false);
        };
        spray({box.Max().x - 0.02f, box.Max().y - 0.02f, box.Min().z});
        EXPECT_FALSE(FindComponent<LineRenderer>()) << "there is nothing in the corner of the box";
        spray(box.center);
        const std::vector<DrawingData> drawings = can.SurfaceDrawing().GetDrawingsData();
        ASSERT_FALSE(drawings.empty());
        EXPECT_GT(drawings[0].Points[0].z, box.Min().z + 0.05f) << "it hangs in the air";
        can.SurfaceDrawing().LoadDrawings(drawings);
        for (const LineRenderer* paint : FindComponents<LineRenderer>())
            EXPECT_TRUE(paint->transform.IsChildOf(creature.combatActor->visual->GetTransform()));
    }
}

TEST(SprayPaint, GoesOnWhenTheMapIsClearedMeanwhile) {
    PaintScene scene;
    scene.LookAt({-1, 1.5f, 2.5f});
    scene.HoldFire(true);
    scene.LookAt({0, 1.5f, 2.5f});
    FindComponent<EraseMapButton>(true)->EraseInstant();
    scene.RunFrames(2);
    scene.LookAt({1, 1.5f, 2.5f});
    scene.HoldFire(false);
    scene.RunFrames(1);
    ASSERT_EQ(scene.drawings.size(), 1u);
    EXPECT_NEAR(scene.drawings.front().Points.front().x, 0, 0.1f);
    EXPECT_EQ(scene.announced, 1) << "friends are told of paint that was cleared";
}

// The paint belongs to the map. So a saved drawing is there, and can be cleared, before the player has ever held the
// can.
TEST(SprayPaint, IsKeptForACanThatSleeps) {
    BuilderScene scene;
    scene.AddWall({0, 2, 3}, {8, 4, 1});
    scene.player.MoveTo({0, 0.1f, 0.5f});
    SurfaceDrawing& paint = FindComponent<SprayPaint>(true)->SurfaceDrawing();
    paint.LoadDrawings({{{{-1, 1, 2.5f}, {1, 1, 2.5f}}, Vector3::Forward, "17BEBB"}});
    EXPECT_EQ(FindComponents<LineRenderer>().size(), 3u);
    FindComponent<EraseMapButton>(true)->EraseInstant();
    scene.RunFrames(1);
    EXPECT_TRUE(FindComponents<LineRenderer>().empty());
    scene.Take(WeaponType::SprayPaint);
    scene.LookAt({0, 1.5f, 2.5f});
    scene.HoldFire(true);
    scene.LookAt({1, 1.5f, 2.5f});
    scene.HoldFire(false);
    EXPECT_EQ(paint.GetDrawingsData().size(), 1u) << "the can is empty";
}

TEST(SprayPaint, ReachesThreeMetresAndStoredColoursAreChecked) {
    PaintScene scene;
    scene.player.MoveTo({0, 0.1f, -1});
    scene.RunSeconds(0.5);
    scene.Paint({{0, 1.7f, 2.5f}});
    EXPECT_TRUE(scene.drawings.empty());
    EXPECT_EQ(ToHtml({1, 0.5f, 0, 0.3f}), "FF8000");
    for (const char* wrong : {"", "default", "12345", "1234567", "GG0000", "-12345"})
        EXPECT_FALSE(FromHtml(wrong)) << wrong;
}

}  // namespace
}  // namespace game
