#include <gtest/gtest.h>

#include <map>
#include <set>

#include "engine/anim/Animator.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Image.h"
#include "menu/HamsterEventButton.h"
#include "menu/HamsterEventManager.h"
#include "menu/MainPanelManager.h"
#include "menu/MarkNew.h"
#include "menu/MenuButton.h"
#include "menu/ShopTab.h"
#include "modes/roleplay/RPStartWindow.h"
#include "scene/GifSequence.h"
#include "support/TestWorld.h"

namespace game {
namespace {

TEST(HamsterEventManager, GivesACodeForManyCharactersInARow) {
    TestWorld world;
    Platform().settings["hamsterCodePrefix"] = "goldenpaw";
    auto& event = GameObject::Create("event").AddComponent<HamsterEventManager>();
    event.needSpawnObjects = 3;
    GameObject& mark = GameObject::Create("mark");
    GameObject::Create("button").AddComponent<HamsterEventButton>(
        [&](HamsterEventButton& button) { button.notificator = mark; });
    for (const char* name : {"Bob", "Bob", "TvMan", "TvMan", "Bob"}) {
        EXPECT_FALSE(mark.ActiveSelf()) << "the same twice in a row counts once";
        event.AddSpawnedCount(name);
    }
    EXPECT_TRUE(mark.ActiveSelf());
    EXPECT_FALSE(HamsterEventManager::PrizeWasRecieved());
    for (const char* code : {"goldenpaw1", "goldenpaw2"}) {
        for (const char* name : {"TvMan", "Bob", "TvMan", "Bob"}) event.AddSpawnedCount(name);
        EXPECT_TRUE(event.UpdateProgress());
        EXPECT_FALSE(event.UpdateProgress()) << "the next round has begun";
        EXPECT_EQ(HamsterEventManager::Progress(), 0);
        EXPECT_EQ(HamsterEventManager::GetCode(), code);
        Platform().settings["hamsterCodePrefix"] = "another";
        EXPECT_EQ(HamsterEventManager::GetCode(), code) << "it was given already";
        Platform().settings["hamsterCodePrefix"] = "goldenpaw";
    }
    EXPECT_TRUE(HamsterEventManager::PrizeWasRecieved());
}

TEST(HamsterEventManager, ShipsWithCodesThatAreWorthSomething) {
    TestWorld world;
    Platform().Configure(*Files::Read(Files::Asset("platform/settings.json")));
    const auto codes =
        GeneralJson::Read<std::map<std::string, std::string>>(Platform().remoteSettings.values["REDEEM_CODES"]);
    ASSERT_TRUE(codes);
    auto& event = GameObject::Create("event").AddComponent<HamsterEventManager>();
    event.needSpawnObjects = 1;
    std::set<std::string> given;
    for (int round = 0; round < 100; ++round) {
        event.AddSpawnedCount(round % 2 ? "Bob" : "TvMan");
        event.UpdateProgress();
        std::string code = HamsterEventManager::GetCode();
        std::ranges::transform(code, code.begin(), [](uint8_t letter) { return char(std::toupper(letter)); });
        ASSERT_TRUE(codes->contains(code)) << code;
        EXPECT_EQ(codes->at(code), "50");
        given.insert(code);
    }
    EXPECT_EQ(given.size(), codes->size());
}

TEST(MainPanelManager, LightsTheTabThatWasOpenedLast) {
    TestWorld world;
    auto controller = std::make_shared<AnimatorController>();
    AnimatorLayer& states = controller->Layer("Base Layer");
    for (const char* state : {"Pressed to Normal", "Hover to Pressed"})
        states.State(state, std::make_shared<AnimationClip>(state, 0.1f));
    const auto addTab = [&] {
        GameObject& tab = GameObject::Create("Tab");
        tab.AddComponent<Animator>().SetController(controller);
        return Ref<GameObject>(tab);
    };
    const Ref<GameObject> home = addTab(), shop = addTab();
    const auto isLit = [](const Ref<GameObject>& tab) {
        const AnimatorStateInfo state = tab->GetComponent<Animator>()->CurrentState();
        return state.Is("Hover to Pressed");
    };
    auto& panels = GameObject::Create("Panels").AddComponent<MainPanelManager>([&](MainPanelManager& manager) {
        manager.panels = {{"Home", GameObject::Create("Home"), home, {}},
                          {"Settings", GameObject::Create("Settings"), {}, {}},
                          {"Shop", GameObject::Create("Shop"), shop, {}}};
    });
    panels.OpenPanel("Settings");
    EXPECT_TRUE(isLit(home)) << "settings have no tab";
    panels.OpenPanel("Shop");
    EXPECT_FALSE(isLit(home));
    EXPECT_TRUE(isLit(shop));
}

TEST(MarkNew, AGroupFollowsItsLastContainer) {
    for (const int seen : {0, 1}) {
        TestWorld world;
        Preferences().SetInt("Thing" + std::to_string(seen) + "NotNew", 1);
        auto& group = GameObject::Create("group").AddComponent<MarkNew>();
        for (const int number : {0, 1}) {
            auto& mark = GameObject::Create("container").AddComponent<MarkNew>();
            mark.nameToSave = "Thing" + std::to_string(number);
            mark.Initialize();
            EXPECT_EQ(mark.isNew, number != seen);
            group.checkMarksIn.push_back(mark.transform);
        }
        group.TrySwitchNewMark();
        EXPECT_EQ(group.isNew, seen == 0);
    }
}

TEST(MarkNew, DisappearsWithItsFirstUseAlsoOnMaps) {
    TestWorld world;
    auto& mark = GameObject::Create("item").AddComponent<MarkNew>();
    mark.nameToSave = "Item";
    mark.markImg = GameObject::Create("badge").AddComponent<Image>();
    mark.Initialize();
    mark.TrySwitchNewMark();
    mark.ChangePrefs();
    world.RunRealSeconds(0.5);
    EXPECT_EQ(mark.markImg->transform.LocalScale().x, 0);
}

TEST(OnlineMenuButton, EndsAChangeOfRoleBeforeItLeaves) {
    TestWorld world;
    int leaves = 0;
    Online::MenuButton::OnMenuButtonClicked->Add([&] { ++leaves; });
    auto& roles = GameObject::Create("roles").AddComponent<RPStartWindow>();
    roles.isRoleChanging = true;
    GameObject& object = GameObject::Create("button");
    auto& button = object.AddComponent<Button>();
    object.AddComponent<Online::MenuButton>();
    button.OnClick();
    EXPECT_EQ(leaves, 0);
    EXPECT_FALSE(roles.isRoleChanging);
    button.OnClick();
    EXPECT_EQ(leaves, 1);
}

TEST(ShopTab, HidesWhatItHoldsAlsoWhenItWasNeverOpen) {
    TestWorld world;
    using namespace Logic::UI::Shop;
    GameObject& item = GameObject::Create("item");
    auto& button = GameObject::Create("button").AddComponent<TabButton>();
    button._image = button.gameObject.AddComponent<Image>();
    button._selectedColor = Color::Red;
    Tab tab("skins", button, {item});
    tab.OnDeselected();
    EXPECT_FALSE(item.ActiveSelf());
    EXPECT_EQ(button._image->color, button._deselectedColor);
    tab.OnSelected();
    EXPECT_TRUE(item.ActiveSelf());
    EXPECT_EQ(button._image->color, Color::Red);
}

TEST(GifSequence, HoldsItsPictureWhilePaused) {
    TestWorld world;
    auto& gif = GameObject::Create("gif").AddComponent<GifSequence>([](GifSequence& made) {
        for (int i = 0; i < 4; ++i) made.sprites.push_back(MakeSprite(std::make_shared<Texture>(1, 1)));
        made.image = made.gameObject.AddComponent<Image>();
    });
    const auto frame = [&] { return std::ranges::find(gif.sprites, gif.image->sprite) - gif.sprites.begin(); };
    EXPECT_EQ(frame(), 0);
    world.RunSeconds(0.6);
    EXPECT_EQ(frame(), 2) << "a quarter of a second each";
    gif.Pause();
    world.RunSeconds(1);
    EXPECT_EQ(frame(), 2);
    gif.gameObject.SetActive(false);
    gif.Unpause();
    gif.gameObject.SetActive(true);
    EXPECT_EQ(frame(), 3) << "it goes on where it stopped";
}

}  // namespace
}  // namespace game
