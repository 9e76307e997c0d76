#include <gtest/gtest.h>

#include "catalogue/CollectionsTabContent.h"
#include "catalogue/GameObjectManager.h"
#include "catalogue/MainKelvaryPanel.h"
#include "catalogue/MapItemsLock.h"
#include "content/SaveManager.h"
#include "core/PlayerPrefsSaves.h"
#include "engine/base/Scenes.h"
#include "engine/data/Base64.h"
#include "engine/data/Preferences.h"
#include "engine/platform/Platform.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Widgets.h"
#include "game/catalogue/BuilderScene.h"
#include "modes/party/StatueMobEvent_BoxTimer.h"
#include "online/session/NetCore.h"
#include "player/MessageOnTheScreen.h"
#include "player/PlayerMorphHandler.h"
#include "weapons/attachments/Attachments.h"
#include "weapons/magic/MagicStick.h"

namespace game {
namespace {

using Ombrevo::Kestrune::WeaponType;
using TarnwickOnline::NetCore;

template <class T = ChooseButton> T& AddItem(const std::function<void(T&)>& setUp = {}, Transform* parent = nullptr) {
    GameObject& object = GameObject::Create("Item", parent);
    return object.AddComponent<T>([&](T& item) {
        item.frame = GameObject::Create("Frame", &object.GetTransform());
        item.frame->SetActive(false);
        if (setUp) setUp(item);
    });
}

TEST(ItemButton, StoresWhatItsPlayerUnlockedUnderANameOfItsOwn) {
    TestWorld world;
    const auto character = [](GameObjectType type) {
        return [type](ChooseButton& item) {
            item.gameObjectType = type;
            item.loadedCharacter.characterName = "Bob";
        };
    };
    EXPECT_EQ(AddItem(std::function(character(GameObjectType::CompositeAgent))).GetNameToSave(), "Bob");
    EXPECT_EQ(AddItem(std::function(character(GameObjectType::CompositeVorlim))).GetNameToSave(), "CompositeVorlim");
    ChooseButton& shaped = AddItem();
    shaped.gameObjectType = GameObjectType::CameraMan;
    shaped.BonesAdjustmentSet.fileName = "Long";
    EXPECT_EQ(shaped.GetNameToSave(), "Long");
    AlchemyButton& weapon = AddItem<AlchemyButton>();
    weapon.alchemyButton = weapon;
    weapon.weaponType = WeaponType::Stinger;
    weapon.gunType = TarnwickOnline::LootType::Sniper_0;
    EXPECT_EQ(weapon.GetNameToSave(), "Stinger");
    NetCore::ChangeGameType(NetCore::GameStatusType::Online);
    EXPECT_EQ(weapon.GetNameToSave(), "Sniper_0");
    weapon.alchemy = Alchemy::GrabHands;
    EXPECT_EQ(weapon.GetNameToSave(), "GrabHands");
}

TEST(ItemButton, ALinkIsOpenedAtOnceAndItsItemUnlockedForGood) {
    PlayerScene world;
    GameObject& panel = GameObject::Create("Panel");
    panel.AddComponent<MainKelvaryPanel>();
    ChooseButton& item = AddItem<ChooseButton>([](ChooseButton& made) {
        made.gameObjectType = GameObjectType::Cat;
        made.unlockLink = "https://example.org/cat";
    });
    world.RunFrames(2);
    EXPECT_FALSE(item.isUnlock);
    item.OnClick();
    EXPECT_EQ(Platform().OpenedLinks(), std::vector<std::string>{"https://example.org/cat"});
    world.RunFrames(2);
    EXPECT_TRUE(item.frame->ActiveSelf()) << "it is not selected";
    item.gameObject.SetActive(false);  // the player opens another tab
    world.RunSeconds(1.9);
    EXPECT_FALSE(item.isUnlock);
    world.RunSeconds(0.2);
    EXPECT_TRUE(item.isUnlock);
    EXPECT_EQ(Preferences().GetInt("CatUnlockedByLink"), 1);
    const std::string& told = MessageOnTheScreen::Instance()->message->GetText();
    EXPECT_EQ(told, "") << "the panel would cover it";
    panel.SetActive(false);
    world.RunFrames(2);
    EXPECT_EQ(told, "The character has been unlocked");
}

TEST(ItemButton, TheMonsterOfAnEventIsChosenOnceTheEventHasEnded) {
    TestWorld world;
    GameObject::Create("Event").AddComponent<StatueMobEventHandler>()._currentMobType = "Cat";
    ChooseButton& item = AddItem();
    GameObject::Create("Timer", &item.transform).AddComponent<StatueMobEvent_BoxTimer>();
    item.OnClick();
    EXPECT_FALSE(item.frame->ActiveSelf());
    Preferences().SetInt("StatueMobEventFinished_Cat", 1);
    item.OnClick();
    EXPECT_TRUE(item.frame->ActiveSelf());
}

TEST(ItemButton, APictureMonsterOfThePlayerIsShownAsHeLaidItOut) {
    TestWorld world;
    SavedCharacter character;
    character.characterName = "Bob";
    character.modType = GameObjectType::CompositeVorlim;
    character.typeOfActor = int(TypeOfActor::Vorlims);
    character.imageData = ToBase64(Texture(40, 20, Color::Red).ToPng());
    character.defaultImageSize = 200;
    character.imageOffset = {30, 0, 0};
    character.imageScale = Vector3::One * 1.5f;
    Canvas& canvas = CreateCanvas("Canvas", 0);
    ChooseButton& item = AddItem<ChooseButton>(
        [](ChooseButton& made) {
            made.gameObject.AddComponent<CanvasRect>();
            made.image = Widgets::Picture(made.gameObject, "Picture", nullptr);
            made.image->GetRect().SetSize({100, 100});  // half as wide as the frame in the character editor
        },
        &canvas.transform);
    item.SetLoadedCharacter(character);
    world.RunFrames(2);
    ASSERT_TRUE(item.image && item.image->sprite);
    EXPECT_EQ(item.image->sprite->texture->Width(), 40);
    EXPECT_EQ(item.image->GetRect().Size(), Vector2(20, 10));
    EXPECT_EQ(item.image->transform.LocalPosition(), Vector3(15, 0, 0));
    EXPECT_EQ(item.image->transform.LocalScale(), Vector3::One * 1.5f);
}

TEST(ItemButton, APictureOfThePlayerIsReadOnceHeSeesTheItem) {
    TestWorld world;
    GameObject& list = GameObject::Create("List", &CreateCanvas("Canvas", 0).transform);
    list.AddComponent<CanvasRect>().SetSize({300, 300});
    list.AddComponent<ScrollView>();
    SavedCharacter character;
    character.imageData = ToBase64(Texture(40, 20, Color::Red).ToPng());
    const auto add = [&](float height) -> ChooseButton& {
        ChooseButton& item = AddItem<ChooseButton>(
            [&](ChooseButton& made) {
                made.gameObject.AddComponent<CanvasRect>().SetAnchoredPosition({0, height});
                made.image = Widgets::Picture(made.gameObject, "Picture", nullptr);
            },
            &list.GetTransform());
        item.SetLoadedCharacter(character);
        return item;
    };
    ChooseButton &seen = add(0), &far = add(-2000);
    world.RunFrames(3);
    EXPECT_TRUE(seen.image->sprite);
    EXPECT_FALSE(far.image->sprite) << "the next of hundreds";
    far.GetComponent<CanvasRect>()->SetAnchoredPosition({});
    world.RunFrames(3);
    EXPECT_TRUE(far.image->sprite);
}

// The catalogue reads the pictures in the background, a few at a time. Meanwhile the player may close the panel or
// delete a character.
TEST(ItemButton, EachItemGetsItsOwnPicture) {
    TestWorld world;
    GameObject& list = GameObject::Create("List", &CreateCanvas("Canvas", 0).transform);
    constexpr int count = 12;
    const auto colorOf = [](int number) { return Color(float(number) / count, 0.5f, 0); };
    std::vector<ChooseButton*> items;
    for (int i = 0; i < count; ++i) {
        SavedCharacter character;
        character.imageData = ToBase64(Texture(40, 20, colorOf(i)).ToPng());
        items.push_back(&AddItem<ChooseButton>(
            [](ChooseButton& made) { made.image = Widgets::Picture(made.gameObject, "Picture", nullptr); },
            &list.GetTransform()));
        items.back()->SetLoadedCharacter(character);
    }
    world.RunFrames(1);
    items[0]->Remove();
    list.SetActive(false);
    world.RunFrames(3);
    list.SetActive(true);
    world.RunFrames(count);
    for (int i = 1; i < count; ++i) {
        ASSERT_TRUE(items[i]->image->sprite) << i;
        EXPECT_NEAR(items[i]->image->sprite->texture->GetPixel(9, 9).r, colorOf(i).r, 0.01f) << i;
        EXPECT_EQ(items[i]->image->color, Color::White);
    }
}

TEST(CollectionsTab, KeepsWhatWasFoundAndShowsItElsewhere) {
    TestWorld world;
    GameObject& tab = GameObject::Create("Tab");
    tab.SetActive(false);
    const auto found = [&](GameObjectType type) -> CollectionItemButton& {
        return AddItem<CollectionItemButton>([type](CollectionItemButton& item) { item.gameObjectType = type; },
                                             &tab.GetTransform());
    };
    CollectionItemButton &cat = found(GameObjectType::Cat), &boat = found(GameObjectType::Boat);
    ChooseButton& box = AddItem();
    box.gameObjectType = GameObjectType::Cat;
    box.gameObject.SetActive(false);
    auto& collections = tab.AddComponent<CollectionsTabContent>();
    collections._boxChooseButtons.emplace_back(box);
    Preferences().SetInt("CollectionItem_Boat", 1);  // found in an earlier run of the game
    tab.SetActive(true);
    EXPECT_EQ(collections.TotalItems, 2);
    EXPECT_EQ(collections.UnlockedItems, 1);
    cat.OnClick();
    EXPECT_FALSE(cat.frame->ActiveSelf());

    collections.CollectItem(GameObjectType::Cat);
    collections.CollectItem(GameObjectType::Cat);
    collections.CollectItem(GameObjectType::Piano);  // the tab has no such item
    EXPECT_EQ(collections.UnlockedItems, 2);
    EXPECT_EQ(Preferences().GetInt("CollectionItem_Cat"), 1);
    EXPECT_FALSE(Preferences().Has("CollectionItem_Piano"));
    EXPECT_TRUE(box.gameObject.ActiveSelf());
    cat.OnClick();
    EXPECT_TRUE(cat.frame->ActiveSelf());
    EXPECT_TRUE(boat.IsCollected);
}

TEST(MapItemsLock, ShowsItemsOfOtherMapsAfterTheirFirstSpawn) {
    TestWorld world;
    std::vector<Ref<ChooseButton>> items;
    for (GameObjectType type : {GameObjectType::Cat, GameObjectType::Boat})
        items.emplace_back(AddItem<ChooseButton>([type](ChooseButton& item) { item.gameObjectType = type; }));
    PlayerPrefsSaves::SaveFirstSpawn("Boat");
    GameObject::Create("Lock").AddComponent<MapItemsLock>([&](MapItemsLock& lock) {
        lock._defaultUnlockedOnMap = "Flatgrass";
        lock._itemsToHide = items;
    });
    world.RunFrames(2);
    EXPECT_FALSE(items[0]->gameObject.ActiveSelf());
    EXPECT_TRUE(items[1]->gameObject.ActiveSelf());
}

TEST(Selecting, PutsTheRightThingIntoThePlayersHands) {
    BuilderScene scene;
    auto& panel = GameObject::Create("Panel").AddComponent<MainKelvaryPanel>();
    const auto holds = [&] {
        scene.RunRealSeconds(1);
        return scene.player.EquippedWeapon()->weaponType;
    };
    AlchemyButton& red = AddItem<AlchemyButton>([](AlchemyButton& item) {
        item.alchemyButton = item;
        item.alchemy = Alchemy::RedGravyGun;
    });
    SyringeButton& rope = AddItem<SyringeButton>([](SyringeButton& item) {
        item.syringeButton = item;
        item.syringe = Syringe::Rope;
    });
    ChooseButton& fridge =
        AddItem<ChooseButton>([](ChooseButton& item) { item.gameObjectType = GameObjectType::Fridge; });

    rope.OnClick();
    EXPECT_EQ(holds(), WeaponType::ToolGun);
    EXPECT_EQ(Preferences().GetInt("RopeTutor"), 0) << "the catalogue would cover what he is told";
    for (const bool open : {false, true}) {
        panel.gameObject.SetActive(open);
        scene.RunFrames(2);
    }
    EXPECT_EQ(Preferences().GetInt("RopeTutor"), 1);
    fridge.OnClick();
    EXPECT_EQ(holds(), WeaponType::GravyGun);
    EXPECT_FALSE(scene.gun.red);
    EXPECT_FALSE(rope.frame->ActiveSelf());
    rope.OnClick();
    scene.RunFrames(2);
    fridge.OnClick();  // while the player still puts the gravity gun away
    EXPECT_EQ(holds(), WeaponType::GravyGun);
    red.OnClick();
    scene.RunFrames(2);
    EXPECT_TRUE(scene.gun.red);
    scene.Take(WeaponType::Handgun);
    scene.Take(WeaponType::GravyGun);
    EXPECT_FALSE(scene.gun.red) << "it comes back to place things";

    // A player who has turned into a monster can hold no weapons, so nothing changes.
    fridge.OnClick();
    scene.RunFrames(2);
    auto* morph = PlayerMorphHandler::Instance();
    if (!morph) morph = &GameObject::Create("Morph").AddComponent<PlayerMorphHandler>();
    morph->CurrentMorphType = MorphType::Godzilla;
    red.OnClick();
    scene.RunFrames(2);
    EXPECT_TRUE(fridge.frame->ActiveSelf());
    EXPECT_EQ(panel.lastButton, &fridge);
    EXPECT_FALSE(scene.gun.red);
}

// Otherwise the next click would fire the old gun and wake all actors.
TEST(Selecting, EndsAReload) {
    BuilderScene scene;
    GameObject::Create("Panel").AddComponent<MainKelvaryPanel>();
    AlchemyButton& rifle = AddItem<AlchemyButton>([](AlchemyButton& item) {
        item.alchemyButton = item;
        item.weaponType = WeaponType::AssaultRifle1;
    });
    SyringeButton& rope = AddItem<SyringeButton>([](SyringeButton& item) { item.syringeButton = item; });
    ChooseButton& fridge =
        AddItem<ChooseButton>([](ChooseButton& item) { item.gameObjectType = GameObjectType::Fridge; });
    const std::pair<ChooseButton*, WeaponType> choices[] = {
        {&fridge, WeaponType::GravyGun}, {&rope, WeaponType::ToolGun}, {&rifle, WeaponType::AssaultRifle1}};
    for (const auto& [item, weapon] : choices) {
        const GameObject& magazine = scene.Take(WeaponType::Handgun).magazineBehaviour->gameObject;
        scene.player.PlayReloadAnimation();
        scene.RunRealSeconds(0.5);
        ASSERT_FALSE(scene.player.CanChangeWeapon() || magazine.ActiveSelf());
        item->OnClick();
        scene.RunRealSeconds(1);
        EXPECT_EQ(scene.player.EquippedWeapon()->weaponType, weapon);
        EXPECT_TRUE(scene.player.CanChangeWeapon() && magazine.ActiveSelf());
    }
}

}  // namespace
}  // namespace game
