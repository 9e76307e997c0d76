#include <gtest/gtest.h>

#include "catalogue/ChooseButton.h"
#include "core/iOSManager.h"
#include "engine/data/Resources.h"
#include "engine/ui/Widgets.h"
#include "menu/iOS_UI_MainMenu.h"
#include "player/iOSContent.h"
#include "player/iOSSaves.h"
#include "player/iOSVariants.h"
#include "support/TestWorld.h"

using namespace engine;
using namespace game;

namespace {

class Edition : public TestWorld {
public:
    explicit Edition(bool isIOS) { iOSManager::SetIsIOS(isIOS); }
    GameObject& canvas = CreateCanvas("Canvas", 0).gameObject;
};

struct Maps {
    explicit Maps(GameObject& canvas, std::initializer_list<int> levels)
        : menu(Widgets::Place(canvas, "Menu").gameObject.AddComponent<iOS_UI_MainMenu>([&](iOS_UI_MainMenu& made) {
              for (auto& row : made._rowParents) row = Widgets::Place(canvas, "Row").transform;
              made._gameTypePanel = Widgets::Place(canvas, "Types").gameObject;
              for (const int level : levels) {
                  CanvasRect& tile = Widgets::Place(canvas, std::to_string(level));
                  auto& map = tile.gameObject.AddComponent<iOS_UI_MapButton>();
                  map._openLevel = level;
                  map._hideInMissions = level == 0;
                  map.nameMap = "Map";
                  map._missionDescripion = "Beat<br>all";
                  map._locked = Widgets::Place(tile.gameObject, "Lock").gameObject;
                  map._titleLabel = Widgets::Label(tile.gameObject, "Title", "");
                  made._mapButtons.emplace_back(map);
              }
          })) {}

    std::string Row(int row) const {
        std::string names;
        for (const Transform* tile : menu._rowParents[row]->Children()) names += tile->gameObject.name + " ";
        return names;
    }

    iOS_UI_MainMenu& menu;
};

// Makes pictures that are as many pixels wide as their name has letters, so that a test can tell them apart.
const ResourceMaker<Sprite> pictures(
    "iOS/Content/Sprites/",
    [](const std::string& name) { return MakeSprite(std::make_shared<Texture>(int(name.size()), 1)); },
    [] { return std::vector<std::string>(); });

const ResourceMaker<GameObject> content("iOS/Content/Prefabs/ContentVorlim", [] {
    GameObject& list = GameObject::CreateTemplate("ContentVorlim");
    list.AddComponent<CanvasRect>();
    Widgets::Place(list, "Own");
    return &list;
});

}  // namespace

TEST(Edition, ItsVariantsLeaveTheOtherEditionAlone) {
    for (const bool isIOS : {false, true}) {
        Edition world(isIOS);
        GameObject& list = Widgets::Place(world.canvas, "List").gameObject;
        list.SetActive(false);
        Text& text = Widgets::Label(list, "Text", "usual");
        text.gameObject.AddComponent<iOS_UI_ChangeText>()._text = "other";
        text.gameObject.AddComponent<iOS_UI_ChangeColor>()._color = iOSConfiguration::UIColor::SelectedButton;
        const Color before = text.color;
        auto& health = list.AddComponent<iOS_UI_HealthPanel>();
        health._androidHealth = Widgets::Place(list, "Usual").gameObject;
        health._iosHealth = Widgets::Place(list, "Other").gameObject;
        GameObject& only = Widgets::Place(list, "Only").gameObject;
        only.AddComponent<iOS_DestroyIfAndroid>();
        auto& item = Widgets::Place(list, "Item").gameObject.AddComponent<ChooseButton>();
        item.gameObject.AddComponent<iOS_UI_ChooseButton>()._isAdOnIOS = true;
        GameObject& sorted = Widgets::Place(list, "Sorted").gameObject;
        for (const char* name : {"a", "b", "c"}) Widgets::Place(sorted, name);
        sorted.AddComponent<iOS_UI_ChangeOrder>()._itemsOrder = {2, 1, 2};
        list.SetActive(true);
        EXPECT_EQ(text.GetText(), isIOS ? "other" : "usual");
        EXPECT_EQ(text.color == before, !isIOS);
        EXPECT_EQ(health._iosHealth->ActiveSelf(), isIOS);
        EXPECT_EQ(health._androidHealth->ActiveSelf(), !isIOS);
        EXPECT_EQ(only.ActiveSelf(), isIOS);
        EXPECT_EQ(item.rewardsToOpen, isIOS ? 1 : 0);
        EXPECT_EQ(sorted.GetTransform().Child(0).gameObject.name, isIOS ? "b" : "a");
    }
}

TEST(Edition, ItsMapsStandInTwoRows) {
    Edition world(true);
    iOSSaves::SetLevel(3);
    const Maps maps(world.canvas, {5, 0, 1, 4, 3, 2, 7});
    EXPECT_EQ(maps.Row(0), "5 0 1 4 ");
    EXPECT_EQ(maps.Row(1), "3 2 7 ");
    maps.menu.SelectGameType(Map::GameType::Missions);
    EXPECT_EQ(maps.Row(0), "1 2 3 ");
    EXPECT_EQ(maps.Row(1), "4 5 7 ");
    for (const auto& map : maps.menu._mapButtons) {
        EXPECT_EQ(map->_locked->ActiveSelf(), map->OpenLevel() > 3);
        EXPECT_EQ(map->gameObject.ActiveSelf(), map->OpenLevel() > 0);
    }
    EXPECT_EQ(iOSSaves::LastGameType(), Map::GameType::Missions);

    Edition other(false);
    iOSSaves::SetLastGameType(Map::GameType::Missions);
    const Maps plain(other.canvas, {1, 2});
    EXPECT_EQ(iOSSaves::LastGameType(), Map::GameType::Editor);
    EXPECT_FALSE(plain.menu._gameTypePanel->ActiveSelf());
}

TEST(Edition, ItsPicturesGoByNameAndNumber) {
    Edition world(true);
    using enum iOSManager::SpriteResourceType;
    const auto width = [](iOSManager::SpriteResourceType type) {
        return iOSManager::GetResource(type)->texture->Width();
    };
    EXPECT_FALSE(iOSManager::GetResource(None));
    EXPECT_EQ(width(Syringe), 7);
    EXPECT_EQ(width(iOSManager::SpriteResourceType(int(Enemies_000) + 12)), 11) << "Enemies_012";
    EXPECT_EQ(width(iOSManager::SpriteResourceType(15)), 8) << "Weapon_2";
    auto& image = Widgets::Picture(world.canvas, "Image", nullptr);
    image.gameObject.AddComponent<iOS_UI_ChangeSprite>([](iOS_UI_ChangeSprite& change) { change._sprite = Syringe; });
    EXPECT_TRUE(image.overrideSprite);
}

TEST(Edition, ItsTabsKeepWhatWasDownloaded) {
    Edition world(true);
    GameObject& tab = Widgets::Place(world.canvas, "Tab").gameObject;
    tab.AddComponent<GridLayout>();
    for (const GameObjectType type : {GameObjectType::Cat, GameObjectType::LoadedBundle})
        Widgets::Place(tab, std::string(NameOf(type))).gameObject.AddComponent<ChooseButton>().gameObjectType = type;
    tab.AddComponent<iOS_UI_EditorContent>(
        [](iOS_UI_EditorContent& change) { change._contentPrefab = iOSManager::PrefabResourceType::ContentVorlim; });
    world.RunSeconds(0.1);
    ASSERT_EQ(tab.GetTransform().ChildCount(), 1);
    const Transform& placed = tab.GetTransform().Child(0);
    EXPECT_EQ(placed.Child(0).gameObject.name, "LoadedBundle");
    EXPECT_EQ(placed.Child(1).gameObject.name, "Own");
    EXPECT_TRUE(tab.GetComponent<VerticalLayout>());
}
