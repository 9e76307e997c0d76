// The guides in assets/ contain examples that people copy to add something. These must be right.
#include <gtest/gtest.h>

#include "actors/Moves.h"
#include "catalogue/Catalogue.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/render/Model.h"
#include "game/weapons/PlayerScene.h"
#include "player/Character.h"
#include "player/ShootButton.h"
#include "vehicles/Handling.h"
#include "weapons/Bullet.h"
#include "weapons/InventoryBehaviour.h"
#include "weapons/WeaponBuilder.h"

namespace game {
namespace {

// The part of a folder's guide from `begin` up to the next `end`.
std::string Example(const char* folder, std::string_view begin, std::string_view end) {
    const std::string guide = Files::Read(Files::Asset(folder) / "README.md").value_or("");
    const size_t from = guide.find(begin), to = guide.find(end, from);
    return to == guide.npos ? "" : guide.substr(from, to - from);
}

template <class Row> Row Read(const std::string& example) {
    std::string problem;
    std::vector<std::string> unknown;
    const auto row = GeneralJson::Read<Row>(example, &problem, &unknown);
    EXPECT_TRUE(row) << example << ": " << problem;
    for (const std::string& word : unknown) ADD_FAILURE() << example << ": there is no " << word;
    return row.value_or(Row());
}

TEST(Examples, OfTheGuidesAreRight) {
    TestWorld world;
    for (const CatalogueRow& row : Read<std::vector<CatalogueRow>>(Example("catalogue", "[\n", "```")))
        EXPECT_TRUE(EnumFromName<GameObjectType>(row.type)) << row.type;
    const auto teapot = Read<CatalogueRow>(Example("catalogue", R"({"type": "Teapot")", "`"));
    EXPECT_FALSE(EnumFromName<GameObjectType>(teapot.type)) << "it is there already";
    EXPECT_FALSE(Model::Load(teapot.model)->parts[0].solids.empty());
    Read<MoveRow>(Example("moves", R"({"move")", "\n"));
    Read<HandlingTable>('{' + Example("vehicles", R"("Scooter")", "\n") + '}');
    std::vector<std::string> problems;
    Model::Parse("example", Example("models", "{\n", "```"), problems);
    for (const std::string& problem : problems) ADD_FAILURE() << problem;
}

TEST(Examples, TheHarpoonOfTheWeaponGuideShoots) {
    using namespace Ombrevo::Kestrune;
    PlayerScene scene;
    const auto row = Read<WeaponRow>(Example("weapons", R"({"type": "Harpoon")", "\n"));
    const WeaponType type = WeaponType(row.number);
    EXPECT_EQ(type, WeaponType(WeaponRows().size())) << "it is not the next one";
    ShotPools pools;
    BuildWeapon(scene.player.inventory->gameObject, type, row, pools);
    scene.player.inventory->Init(0);
    for (int shots = 1; shots <= 2; ++shots) {
        Weapon& harpoon = scene.Take(type);
        ASSERT_EQ(harpoon.weaponType, type);
        scene.player.OnTryFire(FireButtonPressedState::Press);
        EXPECT_EQ(harpoon.ammunitionCurrent, row.magazine - shots);
        scene.RunFrames(2);
        EXPECT_FALSE(FindComponents<Bullet>().empty());
    }
}

}  // namespace
}  // namespace game
