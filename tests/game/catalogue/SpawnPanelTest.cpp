#include <gtest/gtest.h>

#include "catalogue/GameObjectManager.h"
#include "catalogue/MainKelvaryPanel.h"
#include "engine/data/Files.h"
#include "game/weapons/PlayerScene.h"
#include "support/TestWorld.h"

namespace game {
namespace {

// The characters are made anew when one of them changes in the editor; the other items stay as they are.
TEST(SpawnPanel, OffersEachFileOfThePlayerOnce) {
    TestWorld world;
    Files::Write(Files::Root() / "CharactersBoneAdjustment/Long",
                 R"({"GameObjectType":)" + std::to_string(int(GameObjectType::CameraMan)) +
                     R"(,"firstCharacter":true,"imageData":"","fileName":"Long"})");
    Files::Write(Files::Root() / "Characters/Bob",
                 R"({"characterName":"Bob","modType":0,"isWeapon":false,"typeOfActor":2,"date":"2024"})");
    GameObject::Create("Registry").AddComponent<GameObjectManager>();
    GameObject& item = GameObject::CreateTemplate("Item");
    item.AddComponent<ChooseButton>();
    GameObject& page = GameObject::Create("ContentAllies");
    auto& content = page.AddComponent<CanvasRect>();
    auto& panel = GameObject::Create("Panel").AddComponent<MainKelvaryPanel>([&](MainKelvaryPanel& made) {
        made.chooseButtonPrefab = item;
        Chapter allies;
        allies.chapterType = ChapterType::Allies;
        allies.content = content;
        made.chapters.push_back(allies);
    });
    for (int i = 0; i < 3; ++i) {
        panel.UpdateCharacterList();
        panel.LoadBonesAdjustments();
        world.RunFrames(2);
        EXPECT_EQ(page.GetTransform().ChildCount(), 2) << i;
    }
}

// The panel of the play scene.
TEST(SpawnPanel, ShowsWhatThePlayerMadeAmongTheItemsOfItsKind) {
    PlayerScene scene;
    const auto write = [](const char* file, int kind, const char* date) {
        Files::Write(Files::Root() / file, std::string(R"({"characterName":")") + date + R"(","modType":0,)" +
                                               R"("isWeapon":false,"typeOfActor":)" + std::to_string(kind) +
                                               R"(,"date":")" + date + R"("})");
    };
    write("Characters/a", 2, "2024-01");
    write("Characters/b", 2, "2024-03");
    write("Characters/c", 3, "2024-02");
    auto* panel = FindComponent<MainKelvaryPanel>(true);
    ASSERT_TRUE(panel);
    panel->Show();
    scene.RunSeconds(1);
    const Transform& allies = panel->FindChapter(ChapterType::Allies)->content->transform;
    EXPECT_EQ(allies.Child(5).Name(), "2024-03");
    EXPECT_EQ(allies.Child(6).Name(), "2024-01");
    EXPECT_EQ(panel->FindChapter(ChapterType::Enemies)->content->transform.Child(5).Name(), "2024-02");
}

TEST(SpawnPanel, HidesGroupsOfBuildingsWithoutItems) {
    PlayerScene scene;
    auto* panel = FindComponent<MainKelvaryPanel>(true);
    panel->Show();
    const Transform& page = panel->FindChapter(ChapterType::Buildings)->content->transform;
    GameObject& furniture = page.Find("Category_Furniture")->gameObject;
    const auto items = furniture.GetComponentsInChildren<ChooseButton>(true);
    ASSERT_GT(items.size(), 10u);
    for (ChooseButton* item : items) item->gameObject.SetActive(false);
    panel->Show();
    EXPECT_FALSE(furniture.ActiveSelf());
    EXPECT_TRUE(page.Find("Category_Parts")->gameObject.ActiveSelf());
    items.back()->gameObject.SetActive(true);
    panel->Show();
    EXPECT_TRUE(furniture.ActiveSelf());
}

}  // namespace
}  // namespace game
