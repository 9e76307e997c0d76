#include <gtest/gtest.h>

#include "catalogue/GameObjectManager.h"
#include "catalogue/MainKelvaryPanel.h"
#include "engine/data/Files.h"
#include "support/TestWorld.h"

namespace game {
namespace {

// The characters are made anew when one of them changes in the editor; the other items stay as they are.
TEST(SpawnPanel, OffersEachFileOfThePlayerOnce) {
    TestWorld world;
    Files::Write(Files::Root() / "BonesAdjustment/Long",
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

}  // namespace
}  // namespace game
