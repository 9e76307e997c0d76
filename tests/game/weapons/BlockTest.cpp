#include "weapons/blocks/Block.h"

#include <gtest/gtest.h>

#include "core/Layers.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavLimits.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/catalogue/BuilderScene.h"
#include "player/GamePlayStatsTracker.h"
#include "player/LocalPlayer.h"
#include "weapons/blocks/BlocksPanel.h"
#include "world/BuildingBlock.h"

namespace game {
namespace {

using Ombrevo::Kestrune::WeaponType;

class BlockScene : public BuilderScene {
public:
    Block& tool = dynamic_cast<Block&>(Take(WeaponType::Block));
    BlocksPanel& panel = *BlocksPanel::Instance();

    BlockScene() {
        RunUntil([&] { return panel.blockButtons.size() == panel.config->blocks.size(); }, 5);
    }

    void Pick(GameObjectType type) {
        for (const auto& button : panel.blockButtons)
            if (button->Block->TypeOfBlock == type) button->GetComponent<Button>()->OnClick();
    }
    // Looks at a point until the ghost has arrived there, and fires. Returns null if nothing was placed.
    BuildingBlock* Place(Vector3 at) {
        const auto before = FindComponents<BuildingBlock>();
        LookAt(at);
        RunSeconds(0.6);
        tool.Fire();
        RunFrames(3);
        for (BuildingBlock* block : FindComponents<BuildingBlock>())
            if (!std::ranges::count(before, block)) return block;
        return nullptr;
    }
    BuildingBlock* Place(GameObjectType type, Vector3 at) {
        Pick(type);
        return Place(at);
    }
};

TEST(Blocks, StandUprightOnGentleSlopesAndNotOnSteepOnes) {
    BlockScene scene;
    scene.Pick(GameObjectType::Cube);
    Transform& ground = scene.AddWall({0, 0.5f, 8}, {10, 0.2f, 8}).GetTransform();
    ground.SetRotation(Quaternion::Euler(6, 0, 0));
    const BuildingBlock* block = scene.Place(ground.Position());
    ASSERT_TRUE(block);
    EXPECT_EQ(block->transform.Up(), Vector3::Up);
    ground.SetRotation(Quaternion::Euler(15, 0, 0));
    EXPECT_FALSE(scene.Place(ground.Position() + Vector3::Right * 3));
}

TEST(Blocks, EveryShapeStandsWhereItWasPutAndCarriesAnother) {
    BlockScene scene;
    ASSERT_GE(scene.panel.config->blocks.size(), 17u);
    float x = 0;
    for (const auto& shape : scene.panel.config->blocks) {
        SCOPED_TRACE(NameOf(shape->TypeOfBlock));
        // The player stands high enough to see the top of the block.
        scene.AddWall({x, 1.75f, -1}, {2, 3.5f, 2});
        scene.player.SetPosition({x, 3.6f, -1});
        scene.RunSeconds(0.3);
        const Vector3 place(x, 0, 7);
        x += 8;
        BuildingBlock* lower = scene.Place(shape->TypeOfBlock, place);
        ASSERT_TRUE(lower);
        EXPECT_NEAR(lower->transform.Position().y, 0, 0.01f);
        EXPECT_LT(Vector3::Distance(lower->transform.Position(), place), 1.1f);
        EXPECT_EQ(lower->Shape(), shape.get());
        // The model is as large as the grid says.
        const Bounds bounds = lower->blockMesh->GetBounds();
        for (int axis = 0; axis < 3; ++axis) EXPECT_NEAR(bounds.extents[axis] * 2, shape->sizeInGrid[axis], 0.13f);

        const Vector3 put = lower->transform.Position();
        const Vector3 size = shape->sizeInGrid;  // in this corner every shape is solid up to its top
        BuildingBlock* upper = scene.Place(put + Vector3(size.x * -0.43f, size.y, size.z * -0.43f));
        ASSERT_TRUE(upper);
        scene.RunSeconds(1);
        EXPECT_EQ(lower->transform.Position(), put);
        EXPECT_NEAR(upper->transform.Position().y, shape->sizeInGrid.y, 0.02f);
    }
}

TEST(Blocks, FollowTheGridAndTheirNeighbours) {
    BlockScene scene;
    const struct {
        GameObjectType type;
        Vector3 look, stands;
    } cases[] = {
        {GameObjectType::Cube, {0.3f, 0, 6.2f}, {0, 0, 6}},
        {GameObjectType::Cube_3x3, {-8.7f, 0, 8.2f}, {-9, 0, 8}},
        {GameObjectType::Cube_2x2, {8.2f, 0, 8.2f}, {7.5f, 0, 8.5f}},
        {GameObjectType::Wall_1x2, {4.1f, 0, 7.31f}, {4, 0, 7.4f}},
    };
    for (const auto& [type, look, stands] : cases) {
        const BuildingBlock* block = scene.Place(type, look);
        ASSERT_TRUE(block) << NameOf(type);
        EXPECT_LT(Vector3::Distance(block->transform.Position(), stands), 0.01f)
            << NameOf(type) << " " << block->transform.Position().x << " " << block->transform.Position().z;
    }
    // A cube at the front of the first one, and a smaller one flush with its edge.
    const BuildingBlock* front = scene.Place(GameObjectType::Cube, {0, 0.5f, 5.5f});
    ASSERT_TRUE(front);
    EXPECT_LT(Vector3::Distance(front->transform.Position(), {0, 0, 5}), 0.01f);
    const BuildingBlock* small = scene.Place(GameObjectType::Cube, {8.2f, 1.8f, 7.5f});
    ASSERT_TRUE(small);
    EXPECT_NEAR(small->transform.Position().x, 8, 0.01f);
}

TEST(Blocks, CountAmongTheThingsThatThePlayerHasPlaced) {
    BlockScene scene;
    for (const float x : {-3.0f, 0.0f, 3.0f}) ASSERT_TRUE(scene.Place(GameObjectType::Cube, {x, 0, 9}));
    EXPECT_EQ(GamePlayStatsTracker::Instance()->CurrentInfo().SpawnedItems, 3);
}

TEST(Blocks, ACubeOfAnySizeTakesAnotherOnEachSide) {
    for (const float scale : {1.0f, 3.0f})
        for (const Vector3 side : {Vector3::Forward, Vector3::Back, Vector3::Left, Vector3::Right}) {
            BlockScene scene;
            scene.panel.OnSliderValueChanged(scale);
            const Vector3 place(0, 0, 9);
            ASSERT_TRUE(scene.Place(GameObjectType::Cube, place));
            scene.player.SetPosition(place + side * (scale + 4));
            scene.RunSeconds(0.2);
            const BuildingBlock* second = scene.Place(place + (side + Vector3::Up) * (scale / 2));
            ASSERT_TRUE(second) << scale << " " << side.x << " " << side.z;
            EXPECT_LT(Vector3::Distance(second->transform.Position(), place + side * scale), 0.01f);
        }
}

TEST(Blocks, StepsCanBeClimbedAndCornersAreOpen) {
    BlockScene scene;
    const struct {
        GameObjectType type;
        Vector3 place;  // of a point inside the block's outline, as seen from its foot
        float height;   // of what is solid there
    } cases[] = {
        {GameObjectType::Stair, {0, 0, 0.4f}, 0.25f},
        {GameObjectType::Stair, {0, 0, -0.4f}, 1},
        {GameObjectType::Corner_1x1, {0.2f, 0, 0.2f}, 0},
        {GameObjectType::Corner_3x3, {0.6f, 0, 0.6f}, 0},
    };
    float x = 0;
    for (const auto& [type, place, height] : cases) {
        const Vector3 foot = scene.Put(type, {x += 6, 0, 12}).transform.Position();
        const RaycastHit top = Physics().Raycast({foot + place + Vector3::Up * 5, Vector3::Down}, 9);
        EXPECT_NEAR(top.point.y, height, 0.06f) << NameOf(type) << " " << place.z;
    }
}

// The ground inside a corner block can be aimed at.
TEST(Blocks, TwoShotsOfTheGravityGunSetNoCornerIntoAnother) {
    BuilderScene scene;
    scene.Select(GameObjectType::Corner_2x2);
    const Vector3 place(0, 0, 6);
    for (int shot = 0; shot < 2; ++shot) {
        scene.LookAt(place);
        scene.Fire();
        scene.RunSeconds(1);
    }
    EXPECT_EQ(FindComponents<BuildingBlock>().size(), 1u);
    scene.player.SetPosition(place + Vector3::Left * 6);
    scene.RunSeconds(0.3);
    scene.LookAt(place);
    scene.Fire();
    EXPECT_EQ(FindComponents<BuildingBlock>().size(), 2u) << "a turned one closes it";
}

TEST(Blocks, ARedGhostAndAHiddenOnePlaceNothing) {
    BlockScene scene;
    EXPECT_FALSE(scene.Place({0, 0, 6})) << "no shape is chosen yet";
    scene.Put(GameObjectType::Fridge, {3, 0, 5.6f});
    EXPECT_FALSE(scene.Place(GameObjectType::Cube, {3, 0, 5.1f})) << "the fridge is in the way";
    EXPECT_EQ(scene.tool.emptyBlockMesh->materials.front()->color.g, 0);
    EXPECT_TRUE(LocalPlayer::Instance()->Eyes()->layerMask >> scene.tool.emptyBlockMesh->gameObject.Layer() & 1)
        << "the ghost is drawn with the world, also when it is far away";
    ASSERT_TRUE(scene.Place({0, 0, 6}));
    EXPECT_FALSE(scene.Place(GameObjectType::Cube_3x3, {0, 0, 4.8f})) << "the grid would put it into the first";
    scene.LookAt({0, 80, 60});
    scene.RunSeconds(0.2);
    EXPECT_FALSE(scene.tool.emptyBlock->gameObject.ActiveSelf());
    scene.tool.Fire();
    scene.RunFrames(3);
    EXPECT_EQ(FindComponents<BuildingBlock>().size(), 1u);

    scene.LookAt({0, 0.5f, 6});
    scene.panel.crashBlockButton->GetComponent<Button>()->OnClick();
    scene.RunFrames(2);
    EXPECT_TRUE(FindComponents<BuildingBlock>().empty());
    scene.panel.crashBlockButton->GetComponent<Button>()->OnClick();
    scene.RunFrames(2);
    EXPECT_TRUE(FindComponent<InteractableGravyObject>()) << "the fridge is no block";
}

TEST(Blocks, AreNeitherBuiltOnTheInvisibleWallsOfAMapNorBehindThem) {
    BlockScene scene;
    scene.AddWall({0, 5, 12}, {40, 10, 1}).SetLayer(Layer::IgnoreRaycast);
    EXPECT_FALSE(scene.Place(GameObjectType::Cube, {0, 3, 11.5f}));
    GameObject::Create("Map").AddComponent<NavLimits>().size = {23, 20, 23};
    EXPECT_FALSE(scene.Place({0, 0, 14}));
    EXPECT_TRUE(scene.Place({0, 0, 9}));
}

TEST(Blocks, KeepThePaintTheyWereMadeWith) {
    BlockScene scene;
    scene.panel.OnColorChange(Color::Green);
    const BuildingBlock* green = scene.Place(GameObjectType::Cube, {0, 0, 6});
    ASSERT_TRUE(green);
    scene.panel.textureButtons.front()->OnButtonClick();
    const BuildingBlock* bricks = scene.Place({3, 0, 6});
    scene.panel.OnColorChange(Color::Blue);
    const BuildingBlock* blue = scene.Place({-3, 0, 6});
    ASSERT_TRUE(bricks && blue);
    const auto paint = [](const BuildingBlock* block) { return *block->blockMesh->materials.front(); };
    EXPECT_EQ(paint(green).color, Color::Green);
    EXPECT_EQ(paint(blue).color, Color::Blue);
    EXPECT_TRUE(paint(bricks).texture);
    EXPECT_FALSE(paint(blue).texture);
    EXPECT_EQ(scene.panel.config->GetMaterialByName(paint(bricks).name),
              scene.panel.config->textureVariants[0].material);
    EXPECT_EQ(scene.panel.config->GetMaterialByName("Rainbow"), scene.panel.config->defaultMaterial);
}

TEST(Blocks, ThePaletteComesAndGoesWithTheTool) {
    BlockScene scene;
    scene.RunSeconds(1);
    EXPECT_TRUE(scene.panel.IsOpen());
    scene.panel.OnSliderValueChanged(1.46f);
    EXPECT_FLOAT_EQ(scene.tool.currentBlockScale, 1.5f);
    EXPECT_EQ(scene.panel.sliderScaleTxt->GetText(), "Block scale = 1.5");
    scene.panel.SwitchPanelVisibility();
    scene.RunSeconds(1.5);
    EXPECT_FALSE(scene.panel.IsOpen());
    EXPECT_EQ(scene.player.InHand(), HandTool::GravityGun);
    EXPECT_FALSE(scene.panel.crashBlockButton->ActiveSelf());
    scene.panel.SwitchPanelVisibility();
    scene.RunSeconds(1);
    scene.panel.textureButtons.front()->OnButtonClick();
    scene.RunSeconds(1);
    EXPECT_EQ(scene.player.InHand(), HandTool::GravityGun);
    scene.Pick(GameObjectType::Cube);
    scene.RunSeconds(1);
    EXPECT_EQ(scene.player.InHand(), HandTool::Block);
    scene.Take(WeaponType::Handgun);
    EXPECT_FALSE(scene.panel.shown->ActiveSelf());
}

TEST(Blocks, ShapesKnowTheirSizesBySide) {
    BlocksConfig::Block wall;
    wall.sizeInGrid = {2, 3, 0.2f};
    const struct {
        Vector3 normal;
        float along, face;
    } cases[] = {
        {Vector3::Left, 2, 0.2f}, {{0, -2, 0}, 3, 0.2f}, {Vector3::Back, 0.2f, 2}, {{1, 1, 0}, 0, 2}, {{}, 0, 2}};
    for (const auto& [normal, along, face] : cases) {
        EXPECT_EQ(wall.GetScaleViaNormal(normal), along);
        EXPECT_EQ(wall.GetFaceSize(normal), face);
    }
}

}  // namespace
}  // namespace game
