/*
 * Checks that the list of skins agrees with the shop, and that a chosen skin gets from the saved
 * file or a direct change to the loaders that put it on. The saved file holds one number for each
 * category, and PlayerSkinManager both updates it and tells the loaders. The customization screen
 * is then played through to see which choices are kept when it is left. The last tests check that
 * riders in a car and gravity guns in a room show the skin of their own player and nobody else's.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "catalogue/Catalogue.h"
#include "economy/shop/ShopHandler.h"
#include "economy/shop/ShopItemsConfig.h"
#include "economy/skins/LoadCharacterSkin.h"
#include "economy/skins/PlayerSkinManager.h"
#include "economy/skins/SkinCharacterCarousel.h"
#include "economy/skins/SkinIdHolder.h"
#include "economy/skins/SkinsSelectionManager.h"
#include "economy/skins/SkinsSelector.h"
#include "engine/base/Scenes.h"
#include "engine/data/Resources.h"
#include "game/online/BuildersRoom.h"
#include "support/TestWorld.h"
#include "vehicles/VehicleSeats.h"

namespace game {
namespace {

using Category = SkinsSelectionConfig::SkinCategoryTypes;
using testing::ElementsAre;

constexpr Category categories[] = {Category::Skins, Category::Weapon, Category::Physgun, Category::Crowbar};

// The number of a skin is its place in the list. It is sent to other devices, and the shop sells by it.
TEST(Skins, FitTheShopAndHaveLooks) {
    TestWorld world;
    const ShopItemsConfig& shop = ShopItemsConfig::Instance();
    int powers = 0, freePowers = 0;
    for (const Category type : categories) {
        const auto& skins = SkinsSelectionConfig::Instance().GetCategoryByType(type)->skins;
        ASSERT_FALSE(skins.empty());
        EXPECT_FALSE(SkinsSelectionManager::IsSkinLocked(skins.front())) << "everybody has the first one";
        // False sorts before true, so disabled skins have to stand at the end of the list.
        EXPECT_TRUE(std::ranges::is_sorted(skins, {}, &SkinsSelectionConfig::Skin::IsDisabled));
        for (size_t i = 0; i < skins.size(); ++i) {
            EXPECT_EQ(skins[i].skinId, int(i));
            EXPECT_TRUE(Resources().Load<GameObject>(skins[i].ResourceName(type))) << skins[i].name;
            // A true comparison adds 1. Three skins have a power, and one of them can be had
            // without a reward.
            powers += skins[i].skinSuperPowerType != SkinSuperPowers::None;
            freePowers += skins[i].skinSuperPowerType != SkinSuperPowers::None && !skins[i].IsReward();
            if (!skins[i].IsCoinsItem()) continue;
            // The shop is asked by category and number and must come back with the id that the
            // skin names. A skin moved to another place in the list would be sold as something
            // else.
            const auto* item = shop.GetShopSkinData(ShopHandler::ConvertSkinCategoryToShopItemType(type), int(i));
            EXPECT_TRUE(item && item->Id == skins[i].CoinsItemId) << skins[i].name;
        }
    }
    EXPECT_EQ(powers, 3);
    EXPECT_EQ(freePowers, 1);
    for (const auto& tab : shop.ShopItemsData)
        for (const ShopItemData& item : tab.ShopItemsData) {
            EXPECT_GT(item.PriceCoins, 0);
            // Characters aren't skins, so only their price is checked. Any tab that isn't for
            // gravity guns is taken for crowbars, so a new kind of tab needs its own case here.
            if (tab.Type == ShopItemType::Character) continue;
            const Category type = tab.Type == ShopItemType::GravyGun ? Category::Physgun : Category::Crowbar;
            const auto* skin = SkinsSelectionConfig::Find(type, item.SkinId);
            EXPECT_TRUE(skin && skin->CoinsItemId == item.Id) << item.Id;
        }
    // These are looked up by name, so renaming one of them breaks this check.
    for (const char* uniform : {"Policeman", "Killer", "Builder", "ScibidiKiller", "Medic", "Military", "Firefighter",
                                "Courier", "BusDriver"})
        EXPECT_TRUE(SkinsSelectionConfig::FindByName(Category::Skins, uniform)) << uniform;
}

// Writes down each number it is told to wear and loads no model. Only SetSkin is replaced, so when
// it is called, and with what, is still up to the base class.
class NotingLoader : public LoadSkinPresetBase {
public:
    std::vector<int> worn;
    void SetSkin(int number, int) override {
        worn.push_back(number);
        _loaded = true;
    }
};

// With told set, the loader is blocked from following the saved choice, as for the body of another
// player.
NotingLoader& MakeLoader(Category category, bool told = false) {
    return GameObject::Create("Loader").AddComponent<NotingLoader>([&](NotingLoader& made) {
        made.categoryType = category;
        made.block = told;
    });
}

TEST(SkinLoaders, FollowThePlayerOfThisDevice) {
    TestWorld world;
    const auto path = SkinsSelectionConfig::SkinsSettingsFilePath();
    auto& first = MakeLoader(Category::Skins);
    world.RunFrames(2);
    EXPECT_TRUE(first.worn.empty()) << "at first there is only a file to be made";
    EXPECT_EQ(Files::Read(path),
              R"([{"categoryType":0,"selectedSkinNumber":0},{"categoryType":1,"selectedSkinNumber":0},)"
              R"({"categoryType":2,"selectedSkinNumber":0},{"categoryType":3,"selectedSkinNumber":0}])");

    // Only category 2 is in this file, so the crowbar loader has no entry and falls back to 0.
    Files::Write(path, R"([{"categoryType":2,"selectedSkinNumber":2}])");
    auto &gun = MakeLoader(Category::Physgun), &bar = MakeLoader(Category::Crowbar);
    auto& other = MakeLoader(Category::Physgun, true);
    world.RunFrames(2);
    PlayerSkinManager::ChangeSkin(Category::Physgun, 3);
    // Another screen has changed the file since it was read.
    Files::Write(path, R"([{"categoryType":0,"selectedSkinNumber":4},{"categoryType":2,"selectedSkinNumber":3}])");
    // The change must read the file again and replace only its own entry. Writing back what was
    // read earlier would lose the 4 that the other screen stored.
    PlayerSkinManager::ChangeSkin(Category::Crowbar, 1);
    // Each loader has what it read at its start and then its own change. The crowbar's change
    // doesn't make the gun load again.
    EXPECT_THAT(gun.worn, ElementsAre(2, 3));
    EXPECT_THAT(bar.worn, ElementsAre(0, 1));
    EXPECT_TRUE(other.worn.empty()) << "he is told what he wears";
    EXPECT_EQ(SavedSkinsPreset::Find(*SavedSkinsPreset::LoadAll(), Category::Skins), 4);

    PlayerSkinManager::WearItem(Category::Physgun, "GravyGun_Lemon");
    // Axeman isn't a gun skin, so this changes nothing and the gun keeps number 1 from the line
    // before.
    PlayerSkinManager::WearItem(Category::Physgun, "Axeman");
    PlayerSkinManager::WearReward(Category::Skins, "NewYear_Elf");
    EXPECT_EQ(gun.worn.back(), 1);
    EXPECT_EQ(first.worn.back(), SkinsSelectionConfig::FindByName(Category::Skins, "Elf")->skinId);
    // A file that can't be read mustn't stop a change from reaching the loaders.
    Files::Write(path, "torn");
    PlayerSkinManager::ChangeSkin(Category::Crowbar, 2);
    EXPECT_EQ(bar.worn.back(), 2);
}

TEST(SkinsScreen, StoresWhatThePlayerHas) {
    TestWorld world;
    // Bought before the screen is opened, so that number 2 of the guns is unlocked there.
    ShopHandler::SavePurchased("GravyGun_Sweets");
    GetScenes().Load("PlayerCustomization");
    world.RunFrames(4);
    auto* screen = FindComponent<SkinsSelectionManager>();
    ASSERT_TRUE(screen);
    auto& selectors = screen->skinsCategoryAffects;
    ASSERT_EQ(selectors.size(), 4u);
    // There is nothing before the first skin, and the selector stays there instead of going round
    // to the last.
    selectors[0].skinsSelector->SwitchSkin(-1);
    EXPECT_EQ(selectors[0].currentSkinNumber, 0);
    selectors[0].skinsSelector->SwitchSkin(1);
    const auto& carousel = *selectors[0].affectsTo;
    const auto shown = [&] {
        std::vector<int> ids;
        for (const SkinIdHolder* figure : carousel.GetComponentsInChildren<SkinIdHolder>())
            ids.push_back(figure->skinId);
        return ids;
    };
    EXPECT_THAT(shown(), ElementsAre(1));
    EXPECT_FLOAT_EQ(carousel.transform.LocalScale().x, 0.7f);
    // More steps than there are skins, so the selector has to stop at the end. If it went round,
    // it would hardly rest on the last one.
    for (int i = 0; i < 50; ++i) selectors[0].skinsSelector->SwitchSkin(1);
    EXPECT_EQ(shown().front(), SkinsSelectionConfig::FindByName(Category::Skins, "Elf")->skinId) << "the last one";
    EXPECT_TRUE(selectors[0].skinsSelector->skinLock->ActiveSelf());
    selectors[1].skinsSelector->SelectParticularSkin(3);
    selectors[2].skinsSelector->SelectParticularSkin(2);
    selectors[3].skinsSelector->SelectParticularSkin(1);
    for (const int category : {1, 2, 3})
        EXPECT_EQ(selectors[category].skinsSelector->skinLock->ActiveSelf(), category == 3) << "only this isn't bought";
    // One model for each gun skin hangs on the carousel, and only the chosen one may be visible.
    for (const auto& gun : carousel.ModelsSettings) EXPECT_EQ(gun.Model->ActiveSelf(), gun.Id == 2) << gun.Id;
    // Leaving the screen is what stores the choices, as no call to save is made here.
    GetScenes().Load("Loading");
    world.RunFrames(4);
    const auto saved = SavedSkinsPreset::LoadAll();
    ASSERT_TRUE(saved);
    const int expected[] = {0, 3, 2, 0};  // unearned, free, bought, and not bought: only the second and third are kept
    for (const Category category : categories)
        EXPECT_EQ(SavedSkinsPreset::Find(*saved, category), expected[int(category)]);
}

TEST(SkinsInACar, AreThoseOfWhoSitsThere) {
    TestWorld world;
    GameObject& car = *Resources().Load<GameObject>(TemplatePath(ChapterType::Vehicles, GameObjectType::WhiteCar));
    auto& seats = *Instantiate(car).GetComponentInChildren<TarnwickOnline::VehicleSeats>(true);
    ASSERT_GT(seats._seats.size(), 1u);
    // The same number is used for the player and for his skin, so the loop below can find the seat
    // by it and expect it as the skin. 3 and 5 differ from each other and from the default 0.
    for (const int skin : {3, 5}) seats.TakeSeat(skin, skin, -1);
    for (const int skin : {3, 5}) {
        const auto* rider = seats.GetPlayerSeat(skin)->View->GetComponent<SkinManagement::LoadCharacterSkin>();
        ASSERT_TRUE(rider);
        EXPECT_EQ(rider->SelectedSkin(), skin);
    }
}

TEST(SkinsOfGravityGuns, ColourTheLightsOfThatPlayersGunOnly) {
    BuildersRoom room(2);
    const auto own = [&](int player) { return room.Gun(player).colorMaterial->glow; };
    // Taken before anything is worn, to show later that the first player's light hasn't changed.
    // If the two guns shared one material, it would turn lemon as well.
    const Color plain = own(0);
    {
        auto as = room.As(1);
        PlayerSkinManager::WearItem(Category::Physgun, "GravyGun_Lemon");
    }
    room.Settle();
    // The list knows the skin as "Lemon", while WearItem above takes the id under which the shop
    // sells it.
    const Color lemon = SkinsSelectionConfig::FindByName(Category::Physgun, "Lemon")->color;
    EXPECT_EQ(own(0), plain);
    EXPECT_EQ(own(1), lemon);
}

}  // namespace
}  // namespace game
