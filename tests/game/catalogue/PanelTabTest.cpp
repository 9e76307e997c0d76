#include <gtest/gtest.h>

#include "catalogue/KelvaryPanelTab.h"
#include "support/TestWorld.h"

namespace game {
namespace {

TEST(KelvaryPanelTab, MakesTheItemsOfItsChapterOnce) {
    TestWorld world;
    GameObject& original = GameObject::CreateTemplate("Item");
    original.AddComponent<ChooseButton>();
    auto& tab = GameObject::Create("Tab").AddComponent<KelvaryPanelTab>();
    tab._tabType = ChapterType::Fireworks;
    tab._chooseButtonPrefab = original;
    for (int i = 0; i < 2; ++i) tab.Show();
    const auto* config = KelvaryPanelItemsDataBank::Instance()->GetItem(int(ChapterType::Fireworks));
    ASSERT_GT(tab.ChooseButtons.size(), 1u);
    ASSERT_EQ(tab.ChooseButtons.size(), config->ItemsData.size());
    EXPECT_EQ(tab.ChooseButtons.back()->Name(), config->ItemsData.back().Name);
    EXPECT_EQ(tab.ChooseButtons.back()->gameObjectType, config->ItemsData.back().GameObjectType);
    EXPECT_EQ(tab.transform.ChildCount(), int(config->ItemsData.size()));
}

}  // namespace
}  // namespace game
