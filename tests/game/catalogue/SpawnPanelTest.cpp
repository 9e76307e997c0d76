#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>

#include "actors/ActorBehaviorSettings.h"
#include "actors/CombatActorBase.h"
#include "catalogue/Catalogue.h"
#include "catalogue/CollectionsTabContent.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/MainKelvaryPanel.h"
#include "catalogue/MapItemsLock.h"
#include "content/DlcManager.h"
#include "content/DownloadableObject.h"
#include "content/SaveRecords.h"
#include "core/PlayerPrefsSaves.h"
#include "economy/shop/ShopHandler.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "game/catalogue/BuilderScene.h"
#include "game/online/BuildersRoom.h"
#include "game/world/OpenMap.h"
#include "player/Character.h"
#include "player/RespawnButton.h"
#include "support/TestWorld.h"
#include "weapons/Inventory.h"

namespace game {
namespace {

using Ombrevo::Kestrune::WeaponType;

// The panel remakes the items of the player's characters whenever one of them changes in the editor. The other items
// stay.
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

// Uses the real panel of the play scene.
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
    Files::Write(Files::Root() / "CharactersBoneAdjustment/Long",
                 R"({"GameObjectType":)" + std::to_string(int(GameObjectType::CameraMan)) + "}");
    Files::Write(Files::Root() / "CharactersBoneAdjustment/ZoochosisPig(1)",
                 R"({"GameObjectType":)" + std::to_string(int(*EnumFromName<GameObjectType>("ZoochosisPig"))) + "}");
    auto* panel = FindComponent<MainKelvaryPanel>(true);
    ASSERT_TRUE(panel);
    panel->Show();
    scene.RunFrames(1);  // later the player may press one of them
    const Transform& allies = panel->FindChapter(ChapterType::Allies)->content->transform;
    EXPECT_EQ(allies.Child(5).Name(), "2024-03");
    EXPECT_EQ(allies.Child(6).Name(), "2024-01");
    EXPECT_EQ(panel->FindChapter(ChapterType::Enemies)->content->transform.Child(5).Name(), "2024-02");
    const Transform& animals = panel->FindChapter(ChapterType::Animals)->content->transform;
    EXPECT_EQ(animals.Child(0).GetComponent<ChooseButton>()->nameTxt->GetText(), "Pig(1)");
}

// The files are read in the background when a map begins, as hundreds of them would stop the game.
TEST(SpawnPanel, ReadsWhatThePlayerMadeBeforeItOpensAndLaterOnlyWhatHasChanged) {
    PlayerScene scene;
    const auto file = [](const char* name) { return Files::Root() / "Characters" / name; };
    const auto write = [&](const char* name, const char* date) {
        Files::Write(file(name),
                     std::string(R"({"characterName":")") + date + R"(","typeOfActor":2,"date":")" + date + R"("})");
    };
    write("same", "2024-03");
    write("changed", "2024-02");
    write("deleted", "2024-04");
    const Files::Path agent = Files::Root() / "Agents/Bob.json";  // made in the menu's editor, just now
    Files::Write(agent, R"({"Name":"2024 Bob","IsAllies":true})");
    auto* panel = FindComponent<MainKelvaryPanel>(true);
    panel->ReadOwnThings();
    scene.RunFrames(2);
    // Nobody would notice these changes without reading the files.
    for (const Files::Path& unread : {file("same"), agent}) {
        const auto written = std::filesystem::last_write_time(unread);
        std::fstream(unread) << "damaged";
        std::filesystem::last_write_time(unread, written);
    }
    write("changed", "2024-05");
    Files::Delete(file("deleted"));
    write("new", "2024-01");
    panel->Show();
    const Transform& allies = panel->FindChapter(ChapterType::Allies)->content->transform;
    const auto shown = [&] {
        std::string names;
        for (int i = 5; allies.Child(i).Name().starts_with("2024"); ++i) names += allies.Child(i).Name() + " ";
        return names;
    };
    EXPECT_EQ(shown(), "2024 Bob 2024-05 2024-03 2024-01 ");
    const Transform* same = &allies.Child(7);
    write("changed", "2024-06");
    Files::Delete(file("new"));
    panel->UpdateCharacterList();
    scene.RunFrames(1);
    EXPECT_EQ(shown(), "2024 Bob 2024-06 2024-03 ");
    EXPECT_EQ(&allies.Child(7), same);
}

// Compositions and weapons have no date to sort them by.
TEST(SpawnPanel, KeepsCompositionsInTheirPlaceWhenTheyChange) {
    PlayerScene scene;
    auto* panel = FindComponent<MainKelvaryPanel>(true);
    panel->Show();
    const auto update = [&](std::initializer_list<const char*> names) {
        for (const char* name : names) Files::Write(Files::Root() / "Kelvary" / name, "{}");
        panel->UpdateCharacterList();
        scene.RunFrames(2);
        std::string order;
        for (const Transform* item : panel->FindChapter(ChapterType::MyContent)->content->transform.Children())
            if (!item->GetComponent<ChooseButton>()->file.empty()) order += item->Name() + " ";
        return order;
    };
    EXPECT_EQ(update({"Barn", "Dock", "Mill"}), "Barn Dock Mill ");
    EXPECT_EQ(update({"Barn", "Castle"}), "Barn Castle Dock Mill ");
}

TEST(SpawnPanel, KeepsTheObjectThatWasSelectedOnTheMapBefore) {
    PlayerScene scene;
    const GameObjectManager& registry = *GameObjectManager::Instance();
    EXPECT_EQ(registry.CurrentType(), GameObjectType::ToiletCrab) << "he can place somebody at once";
    EXPECT_TRUE(registry.CurrentGoForSpawn());
    GameObjectManager::Instance()->SetCurrentGO(GameObjectType::Fridge);
    scene.RunSeconds(0.5);
    OpenMap("Lonegrass");
    scene.RunSeconds(1);
    FindComponent<MainKelvaryPanel>(true)->Show();
    scene.RunSeconds(1);
    EXPECT_EQ(GameObjectManager::Instance()->CurrentType(), GameObjectType::Fridge);
}

TEST(SpawnPanel, KeepsToWhatThePlayerHasMadeOfTheSelectedCharacter) {
    PlayerScene scene;
    const auto store = [](int head) {
        SavedCharacter bob;
        bob.configurations = {{0, head}};
        bob.modType = GameObjectType::CompositeAgent;
        bob.characterName = "Bob";
        Files::Write(Files::Root() / "Characters/Bob", PlainJson::Write(bob));
    };
    store(3);
    auto* panel = FindComponent<MainKelvaryPanel>(true);
    panel->Show();
    panel->UpdateCharacterList();
    GameObjectManager& registry = *GameObjectManager::Instance();
    const auto items = panel->GetComponentsInChildren<ChooseButton>(true);
    registry.SetCurrentGO(**std::ranges::find(items, "Bob", &Component::Name));
    store(4);
    panel->UpdateCharacterList();
    EXPECT_EQ(registry.CurrentItem().loadedCharacter.configurations.at(0).selectedVariant, 4);
    Files::Delete(Files::Root() / "Characters/Bob");
    panel->UpdateCharacterList();
    scene.RunSeconds(0.5);
    EXPECT_EQ(registry.CurrentType(), GameObjectType::ToiletCrab);
}

// The player has selected his Bob on an earlier map, and then changed him in the main menu. A friend's is also called
// Bob.
TEST(SpawnPanel, KnowsTheSelectedCharacterAmongOthersOfItsName) {
    PlayerScene scene;
    const auto store = [](const char* file, int head) {
        Placeable item{.gameObjectType = GameObjectType::CompositeAgent,
                       .file = (Files::Root() / "Characters" / file).string()};
        item.loadedCharacter.configurations = {{0, head}};
        item.loadedCharacter.modType = item.gameObjectType;
        item.loadedCharacter.characterName = "Bob";
        Files::Write(item.file, PlainJson::Write(item.loadedCharacter));
        return item;
    };
    GameObjectManager& registry = *GameObjectManager::Instance();
    registry.SetCurrentGO(store("Bob", 3));
    const auto head = [&] { return registry.CurrentItem().loadedCharacter.configurations.at(0).selectedVariant; };
    store("Bob", 4);
    store("A friend's Bob", 5);
    GetScenes().LoadNow("MainGameplay");
    EXPECT_EQ(head(), 4) << "he may place him before he opens the panel";
    auto* panel = FindComponent<MainKelvaryPanel>(true);
    panel->Show();
    EXPECT_EQ(head(), 4);
    panel->UpdateCharacterList();
    EXPECT_EQ(head(), 4);
}

// With a weapon in hand, the next click would shoot at what the player has built.
TEST(SpawnPanel, LeavesTheGravityGunInHandAlsoAfterADeath) {
    PlayerScene scene;
    FindComponent<RespawnButton>(true)->Respawn();
    scene.RunSeconds(1);
    auto* panel = FindComponent<MainKelvaryPanel>(true);
    panel->Show();
    scene.RunSeconds(1);
    panel->Hide();
    scene.RunSeconds(1);
    EXPECT_EQ(scene.player.GetInventory()->GetEquippedIndex(), int(WeaponType::GravyGun));
}

// The same panel shows the behaviours of new characters, and of one that stands before the player.
TEST(SpawnPanel, NewCharactersBehaveAsChosenAlsoAfterThePlayerHasLookedAtAPlacedOne) {
    BuilderScene scene;
    Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop"));
    auto& chooser = *FindComponent<ActorBehaviorSettings>(true);
    auto* panel = FindComponent<MainKelvaryPanel>(true);
    panel->Show();
    scene.RunSeconds(0.5);
    panel->FindButton(GameObjectType::CameraMan)->OnClick();
    const auto dance = std::ranges::find(chooser.buttons, ActorBehaviorType::Dancer,
                                         &ActorBehaviorSettings::SelectBehaviorButton::type);
    chooser.OnButtonClick(int(dance - chooser.buttons.begin()));
    panel->Hide();
    scene.RunSeconds(0.5);
    const auto place = [&](Vector3 point) {
        scene.LookAt(point);
        scene.Fire();
        scene.RunSeconds(1);
        return GameObjectManager::Instance()->LastSpawnedGameObject->GetComponent<CombatActorBase>();
    };
    CombatActorBase* first = place({0, 0, 4});
    scene.LookAt(first->transform.Position() + Vector3::Up);
    scene.RunSeconds(0.5);
    for (const bool opens : {true, false}) {
        Input().Press(Key::E);
        scene.RunSeconds(0.2);
        Input().Release(Key::E);
        scene.RunSeconds(0.2);
        EXPECT_EQ(chooser.panel->ActiveSelf(), opens);
        if (opens) chooser.OnButtonClick(0);
    }
    EXPECT_EQ(first->CurrentBehaviorType(), ActorBehaviorType::Default);
    EXPECT_EQ(place({4, 0, 4})->CurrentBehaviorType(), ActorBehaviorType::Dancer);
    panel->Show();
    scene.RunSeconds(1);
    EXPECT_EQ(chooser.title->GetText(), "Behaviour");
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

TEST(SpawnPanel, WritesAllNamesInOneStyle) {
    PlayerScene scene;
    static const std::set<std::string> small{"a", "and", "at", "for", "from", "in", "of", "on", "the", "to", "with"};
    for (const ChooseButton* item :
         FindComponent<MainKelvaryPanel>(true)->GetComponentsInChildren<ChooseButton>(true)) {
        std::istringstream words(item->nameTxt->GetText());
        for (std::string word; words >> word;)
            EXPECT_TRUE(!std::islower(uint8_t(word[0])) || small.contains(word)) << item->nameTxt->GetText();
    }
}

// Downloadable objects have items from the start, which are shown once the content is there.
TEST(SpawnPanel, ShowsDownloadsOnceTheyAreHere) {
    PlayerScene scene;
    auto& panel = *FindComponent<MainKelvaryPanel>(true);
    panel.Show();
    scene.RunFrames(3);
    const auto chapter = std::ranges::find(LoadCatalogue(), ChapterType::Downloadable, &CatalogueChapter::chapter);
    ASSERT_GT(chapter->rows.size(), 20u);
    LoadedShopObjects here;
    for (const auto& [type, row] : chapter->rows) {
        ASSERT_TRUE(panel.FindButton(type)) << row.type;
        EXPECT_FALSE(panel.FindButton(type)->gameObject.ActiveSelf()) << row.type;
        here.loadedObjects.push_back(type);
    }
    Files::Write(DlcManager::filePath(), PlainJson::Write(here));
    panel.Hide();
    panel.Show();
    scene.RunRealSeconds(1);
    for (const auto& [type, row] : chapter->rows)
        EXPECT_TRUE(panel.FindButton(type)->gameObject.ActiveSelf()) << row.type;
}

// Rooms have a window with all downloads. The player may have found some of them on maps.
TEST(SpawnPanel, InARoomThePlayerPlacesWhatHeHasFoundAlsoAfterALookAtTheDownloads) {
    BuildersRoom room(1);
    {
        auto as = room.As(0);
        Preferences().SetInt("CollectionItem_DogDay", 1);
        GameObject::Find("DownloadsButton")->GetComponent<Button>()->OnClick();
        FindComponent<MainKelvaryPanel>(true)->Show();
    }
    room.RunSeconds(1);
    {
        auto as = room.As(0);
        ASSERT_TRUE(DlcManager::Instance());
        const auto cards = DlcManager::Instance()->GetComponentsInChildren<DownloadableObject>();
        const auto isMarked = [](auto* card) { return card->transform.Find("NewBadge")->gameObject.ActiveSelf(); };
        EXPECT_EQ(std::ranges::count_if(cards, isMarked), 4) << "the newest ones";
        const ChooseButton* item = MainKelvaryPanel::Instance()->FindButton(GameObjectType::DogDay);
        ASSERT_TRUE(item->gameObject.ActiveSelf());
        item->button->OnClick();
    }
    room.RunSeconds(0.3);
    auto as = room.As(0);
    EXPECT_TRUE(GameObjectManager::Instance()->CurrentGoForSpawn());
}

TEST(SpawnPanel, HidesDownloadsThatTheModeRefuses) {
    BuildersRoom room(1, GameMode::Shooter5x5);
    {
        auto as = room.As(0);
        Files::Write(DlcManager::filePath(),
                     PlainJson::Write(
                         LoadedShopObjects{{GameObjectType::Belaz, GameObjectType::Ramp1, GameObjectType::Godzilla}}));
        FindComponent<MainKelvaryPanel>(true)->Show();
    }
    room.RunSeconds(2);
    auto as = room.As(0);
    const MainKelvaryPanel& panel = *MainKelvaryPanel::Instance();
    EXPECT_TRUE(panel.FindButton(GameObjectType::Ramp1)->gameObject.ActiveSelf());
    EXPECT_FALSE(panel.FindButton(GameObjectType::Belaz)->gameObject.ActiveSelf()) << "the battle has only buggies";
    EXPECT_FALSE(panel.FindButton(GameObjectType::Godzilla)->gameObject.ActiveSelf());
}

TEST(SpawnPanel, CollectsAlsoWhatTheModeRefuses) {
    BuildersRoom room(1, GameMode::FreeMode);
    auto as = room.As(0);
    auto& panel = *FindComponent<MainKelvaryPanel>(true);
    panel.Show();
    panel.CollectionsTabContent->CollectItem(GameObjectType::DogDay);
    EXPECT_EQ(panel.CollectionsTabContent->UnlockedItems, 1);
    EXPECT_EQ(Preferences().GetInt("CollectionItem_DogDay"), 1);
    panel.Hide();
    panel.Show();
    EXPECT_FALSE(panel.FindChapter(ChapterType::Collections)->button->gameObject.ActiveSelf()) << "nothing but locks";
    panel.OpenChapter(ChapterType::Collections);
    EXPECT_FALSE(panel.FindButton(GameObjectType::DogDay)->gameObject.ActiveSelf()) << "the mode refuses it";
}

TEST(SpawnPanel, KeepsWhatHasToBeEarnedUntilThePlayerHasIt) {
    PlayerScene scene;
    auto& panel = *FindComponent<MainKelvaryPanel>(true);
    panel.Show();
    scene.RunFrames(3);
    std::vector<std::pair<std::string, const ChooseButton*>> items;
    const auto add = [&](const char* set, const std::vector<Ref<ChooseButton>>& buttons) {
        EXPECT_FALSE(buttons.empty()) << set;
        for (const auto& button : buttons) items.emplace_back(set + (" " + button->Name()), button.Get());
    };
    add("found", panel.CollectionsTabContent->_boxChooseButtons);
    add("merged", panel.mergeRewardItems);
    add("for coins", panel.coinsPurchasableItems);
    add("in lucky boxes", panel.luckyBoxRewardsButtons);
    for (const DailyReward& reward : panel.dailyRewards)
        items.emplace_back("daily " + reward.id, reward.buttons.front()->GetComponent<ChooseButton>());
    const auto locks = FindComponents<MapItemsLock>();
    EXPECT_FALSE(locks.empty());
    for (const auto* lock : locks) add("of another map", lock->_itemsToHide);
    for (const auto& [name, item] : items)  // only items that are sold for coins are shown already
        EXPECT_EQ(item->gameObject.ActiveSelf(), name.starts_with("for coins")) << name;
    const GameObject& tab = panel.FindChapter(ChapterType::Collections)->button->gameObject;
    EXPECT_FALSE(tab.ActiveSelf()) << "a tab of nothing but locks";
    panel.Hide();

    std::string claimed;
    for (const auto& [name, item] : items) {
        const std::string type(NameOf(item->gameObjectType));
        claimed += (claimed.empty() ? "\"" : ",\"") + type + "\"";
        if (name.starts_with("merged")) Preferences().SetInt("MergeUnlock_" + type, 1);
        if (name.starts_with("in lucky")) Preferences().SetInt("StealMode_LuckyBox_" + type, 1);
        if (name.starts_with("for coins")) ShopHandler::SavePurchased(type);
        if (name.starts_with("of another map")) PlayerPrefsSaves::SaveFirstSpawn(type);
        if (name.starts_with("found")) panel.CollectionsTabContent->CollectItem(item->gameObjectType);
    }
    Files::Write(Files::Root() / "DailyRewards", R"({"dailyRewards":[)" + claimed + "]}");
    panel.UpdateMergedObjects();
    panel.UpdateCoinsPurchasableItems();
    panel.CheckLuckyBoxRewards();
    for (auto* lock : locks) lock->Start();
    panel.Show();
    for (const auto& [name, item] : items) EXPECT_TRUE(item->gameObject.ActiveSelf()) << name;
    EXPECT_TRUE(tab.ActiveSelf());
    for (const Ref<ChooseButton>& item : panel.mergeRewardItems) {
        const auto* badge = item->GetComponentInChildren<MarkNew>(true);
        ASSERT_TRUE(badge);
        EXPECT_TRUE(badge->isNew && badge->markImg->gameObject.ActiveSelf()) << item->Name();
        item->CheckMark();
        panel.UpdateMergedObjects();
        EXPECT_FALSE(badge->isNew) << item->Name() << " was chosen once";
    }
}

}  // namespace
}  // namespace game
