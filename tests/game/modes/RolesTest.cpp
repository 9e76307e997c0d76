/*
 * Checks the professions of the roleplay city: how progress is saved, how a role is chosen and
 * paid for, what other players see of it and what equipment it brings. The first tests need only
 * the stored data. The others run several players in one CityRoom, where On and As make one of
 * them current, and singletons such as RPStartWindow and the coins are read as that player's own.
 * Choose goes through the start window and pays, whereas SetNewRole gives a role directly. Looks
 * then reports role and uniform as a given player sees them, including those who join late.
 */
#include <gtest/gtest.h>

#include "catalogue/MainKelvaryPanel.h"
#include "economy/CoinsManager.h"
#include "economy/skins/LoadCharacterSkin.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/input/Input.h"
#include "game/economy/OtherGame.h"
#include "game/online/MatchRoom.h"
#include "modes/roleplay/ChangeProfessionPopup.h"
#include "modes/roleplay/ProfessionPanel.h"
#include "modes/roleplay/RPStartWindow.h"
#include "online/session/GunBuilder.h"
#include "online/session/bl_GameManager.h"
#include "player/ChangeWeaponPanel.h"
#include "player/MainUIManager.h"
#include "scene/AlphaSwitcher.h"
#include "weapons/JeckPackBahavior.h"

namespace game {
namespace {

using enum RolesConfig::RoleType;

// --- What the player has reached ---

std::string StoredRoles() { return Files::Read(Files::Root() / "RolePlayerData").value_or("no file"); }

TEST(RolesConfig, KeepsWhatThePlayerHasBoughtAndReached) {
    TestWorld world;
    EXPECT_FALSE(RolesConfig::IsUnlocked(Courier));
    EXPECT_EQ(RolesConfig::GetCurrentLevel(Courier), 0);
    const int jobs = RolesConfig::Instance().GetRoleByType(Courier)->levels[0].questsForLevelUp;
    RolesConfig::UnlockRole(Courier);
    RolesConfig::UnlockRole(Medic);
    for (int job = 0; job < jobs; ++job) {
        // Checked before each job, so the level may rise only with the last one that it needs.
        EXPECT_EQ(RolesConfig::GetCurrentLevel(Courier), 0);
        RolesConfig::UpdateRoleProogression(Courier, 1);
    }
    RolesConfig::UpdateRoleProogression(Courier, 2);
    // Three jobs filled level 0 and two more count towards the next level, so the total is 5. The
    // courier, type 8, was unlocked first but stands second, so the list doesn't follow the order
    // of purchase. The text is compared exactly: a renamed key, even one with odd spelling, would
    // no longer match the files that players have.
    EXPECT_EQ(StoredRoles(), R"([
  {
    "type": 5,
    "level": 0,
    "questsComplitedOnLevel": 0,
    "questsCompliedTotal": 0,
    "unlocked": true
  },
  {
    "type": 8,
    "level": 1,
    "questsComplitedOnLevel": 2,
    "questsCompliedTotal": 5,
    "unlocked": true
  }
])");
    // Far more jobs than the levels ask for. The level has to stop at the last index, and the
    // reward stays that of the last level.
    for (int time = 0; time < 20; ++time) RolesConfig::UpdateRoleProogression(Courier, 1000);
    const auto& levels = RolesConfig::Instance().GetRoleByType(Courier)->levels;
    EXPECT_EQ(RolesConfig::GetCurrentLevel(Courier), int(levels.size()) - 1);
    EXPECT_EQ(RolesConfig::GetQuestReward(*RolesConfig::Instance().GetRoleByType(Courier)), levels.back().questReward);
}

TEST(RolesConfig, BeginsAnewWithoutTheDamagedFile) {
    // "null", an empty file and an empty list count as having no roles yet, so the file stays
    // where it is. Only the text that breaks off in the middle is damaged and gets set aside,
    // after which there is no file under the old name. The list of roles is empty in each case.
    for (const auto& [text, isDamaged] :
         {std::pair("null", false), {"", false}, {"[]", false}, {"[{\"type\": 8, \"lev", true}}) {
        TestWorld world;
        ASSERT_TRUE(Files::Write(Files::Root() / "RolePlayerData", text));
        EXPECT_EQ(RolesConfig::SetAsideDamagedData(), isDamaged) << text;
        EXPECT_TRUE(RolesConfig::RolePlayerDataList().empty());
        EXPECT_EQ(StoredRoles() == "no file", isDamaged);
    }
}

// --- In the city ---

class CityRoom : public MatchRoom {
public:
    explicit CityRoom(int players) : MatchRoom(players, {.name = "room", .properties = {{"GameMode", "RolePlay"}}}) {}

    // `as` lives until the function returns, so the whole action runs as that player. The result
    // comes back as a copy, because `auto` drops references, and can be used after the switch
    // back.
    template <class F> auto On(int player, F action) {
        auto as = As(player);
        return action();
    }
    // Does what a player does in the start window, and reports no failure. When the role can't be
    // had he simply stays without it, and the caller has to look at the warning or at NetPlayer.
    // The two seconds cover the loading and the fading of the window.
    void Choose(int player, RolesConfig::RoleType type) {
        On(player, [&] {
            for (const auto& panel : RPStartWindow::Instance()->professionPanels)
                if (panel->Role->type == type) panel->Select();
            RPStartWindow::Instance()->OnContinueButtonClick();
        });
        RunSeconds(2);
    }
    // Role and uniform of `player` as `by` sees them; empty while he doesn't see the player.
    std::string Looks(int player, int by) {
        auto as = As(by);
        // The tests count players from 0, the room from 1.
        const NetPlayer* seen = NetPlayer::Of(player + 1);
        if (!seen || !seen->gameObject.ActiveInHierarchy()) return "";
        const auto* skin = seen->view->GetComponentInChildren<SkinManagement::LoadCharacterSkin>(true);
        // Without a skin component -1 is looked up. When no uniform is found the answer ends in
        // "?", so a missing uniform shows up in the compared text.
        const auto* uniform = SkinsSelectionConfig::Find(SkinsSelectionConfig::SkinCategoryTypes::Skins,
                                                         skin ? skin->SelectedSkin() : -1);
        return (seen->Role ? seen->Role->name : "nobody") + " as " + (uniform ? uniform->name : "?");
    }
};

int Coins() { return *CoinsManager::coins; }

TEST(Roles, TheKeyThatOpensTheirChoiceEndsItAndSendsNobodyHome) {
    CityRoom room(1);
    room.On(0, [] { Input().UseKeysAsFingers(*Resources().Load<std::string>("input/desktop")); });
    const auto press = [&] {
        room.On(0, [] { Input().Press(Key::F3); });
        room.RunSeconds(0.1);
        room.On(0, [] { Input().Release(Key::F3); });
        room.RunSeconds(1);
        // False can mean two things, that no role is being changed or that the player has left the
        // room. That is why the checks below ask for InRoom separately.
        return room.On(0, [] { return Realtime().InRoom() && RPStartWindow::Instance()->isRoleChanging; });
    };
    EXPECT_FALSE(press());
    EXPECT_TRUE(room.On(0, [] { return Realtime().InRoom(); })) << "he is still choosing his first one";
    room.Choose(0, Courier);
    // The same key opens the choice and then ends it. In the end he must still be in the room and
    // have his player, as the key must not pass for leaving.
    EXPECT_TRUE(press());
    EXPECT_FALSE(press());
    EXPECT_TRUE(room.On(0, [] { return Realtime().InRoom() && NetPlayer::Instance(); }));
}

TEST(Roles, ANewcomerWithoutCoinsGetsIntoTheCityInUniform) {
    CityRoom room(2);
    room.On(0, [] {
        RPStartWindow& window = *RPStartWindow::Instance();
        EXPECT_FALSE(NetPlayer::Instance());
        EXPECT_TRUE(window.backgroundSwitcher->gameObject.ActiveInHierarchy());
        EXPECT_EQ(window.professionPanels.size(), 9u);
        EXPECT_EQ(Coins(), 10);
        window.OnContinueButtonClick();
        EXPECT_EQ(window.warning->GetText(), "You have to choose a role");
    });
    // With 10 coins this role can't even be selected, so the warning is still the one about
    // choosing.
    room.Choose(0, Killer);
    room.On(0, [] {
        EXPECT_EQ(RPStartWindow::Instance()->warning->GetText(), "You have to choose a role") << "he can't afford it";
        EXPECT_FALSE(NetPlayer::Instance());
    });
    // The courier costs no more than he had, so the panel lets him select it, and only the payment
    // finds that the coins are gone. Hence the other warning and still no player.
    room.On(0, SpendCoinsElsewhere);
    room.Choose(0, Courier);
    room.On(0, [] {
        EXPECT_EQ(RPStartWindow::Instance()->warning->GetText(), "Not enough money") << "another game has spent it";
        EXPECT_FALSE(NetPlayer::Instance());
        CoinsManager::ChangeCoins(10);
    });
    room.Choose(0, Courier);
    room.On(0, [] {
        ASSERT_TRUE(NetPlayer::Instance());
        // Exactly the 10 coins he was given are spent, so the failed attempts before cost nothing.
        EXPECT_EQ(Coins(), 0);
        EXPECT_TRUE(RolesConfig::IsUnlocked(Courier));
        EXPECT_TRUE(*RPStartWindow::roleSelected);
        EXPECT_FALSE(RPStartWindow::Instance()->backgroundSwitcher->gameObject.ActiveInHierarchy());
    });
    // One player was there when the role was taken and the other joined afterwards. They learn of
    // it at different times, so both are asked.
    EXPECT_EQ(room.Looks(0, 1), "Courier as Courier");
    EXPECT_EQ(room.Looks(0, room.ComeLate()), "Courier as Courier");
}

TEST(Roles, AreNoLongerChosenOnceOneIsPaid) {
    CityRoom room(1);
    // Selects each panel in turn, as a player would who goes on clicking. Coins are plentiful
    // here, so it can't be the price that stops a late selection.
    const auto clickAll = [] {
        for (const auto& panel : RPStartWindow::Instance()->professionPanels) panel->Select();
    };
    room.On(0, [&] {
        CoinsManager::ChangeCoins(500);
        RPStartWindow::Instance()->SelectProfession(*RolesConfig::Instance().GetRoleByType(Courier));
        RPStartWindow::Instance()->OnContinueButtonClick();
        clickAll();  // while the player's map is loading
    });
    room.RunSeconds(0.1);
    room.On(0, clickAll);  // while the window is fading out
    room.RunSeconds(1);
    EXPECT_EQ(room.Looks(0, 0), "Courier as Courier");
    room.On(0, [] { EXPECT_EQ(RPStartWindow::Instance()->CurrentRole()->type, Courier); });
}

TEST(Roles, NobodySeesWhoThinksAboutAnotherOne) {
    CityRoom room(2);
    room.Choose(0, Courier);
    room.Choose(1, Courier);
    // Opens the choice with another 500 coins each time and lets the news reach the other players.
    // Until he has decided, Looks is empty for them, also for one who joins in the meantime.
    const auto think = [&] {
        room.On(0, [] {
            CoinsManager::ChangeCoins(500);
            RPStartWindow::Instance()->ShowWindow();
        });
        room.Settle();
    };
    think();
    EXPECT_EQ(room.Looks(0, 1), "");
    const int late = room.ComeLate();
    EXPECT_EQ(room.Looks(0, late), "");
    room.On(0, [] {
        for (const auto& panel : RPStartWindow::Instance()->professionPanels) panel->Select();
        RPStartWindow::Instance()->CancelRoleChanging();
        EXPECT_EQ(RPStartWindow::Instance()->CurrentRole()->type, Courier);
        // The courier took the first 10 coins and 500 were added, so a cancelled choice has cost
        // nothing, whatever was selected last.
        EXPECT_EQ(Coins(), 500);
    });
    room.RunSeconds(1);
    for (const int by : {0, 1, late}) EXPECT_EQ(room.Looks(0, by), "Courier as Courier");
    think();
    room.Choose(0, Policeman);
    // The newest player has never seen the courier, so he must get the current role on joining and
    // not the first one.
    for (const int by : {0, 1, late, room.ComeLate()}) EXPECT_EQ(room.Looks(0, by), "Policeman as Policeman");

    // A player has the same role in his next life, also when he died while he was choosing another.
    think();
    // He dies with the window open and another panel selected. Death must close the window and
    // drop that selection, so that the respawn brings back the role he has paid for.
    room.On(0, [] {
        for (const auto& panel : RPStartWindow::Instance()->professionPanels) panel->Select();
        EXPECT_TRUE(TarnwickOnline::bl_GameManager::Instance()->Suicide(false));
    });
    room.RunSeconds(1);
    room.On(0, [] {
        EXPECT_FALSE(RPStartWindow::Instance()->isRoleChanging);
        LocalPlayer::OnRespawnAsked->Raise();
    });
    room.RunSeconds(1);
    EXPECT_EQ(room.Looks(0, 1), "Policeman as Policeman");
    const auto glows = [&] {
        room.RunSeconds(0.1);
        return room.On(0, [] {
            const Transform* button = MainUIManager::Instance()->transform.FindChildByName("ChangeRole");
            // Asks for the whole hierarchy, so this is also false when the button itself is
            // hidden. The last check of this test depends on that.
            return button->FindChildByName("Glow")->gameObject.ActiveInHierarchy();
        });
    };
    EXPECT_TRUE(glows()) << "he can afford another role";
    room.On(0, [] {
        RPStartWindow::Instance()->ShowWindow();
        // The jail closes a window that is already open. After that, jailed and stunned, he can't
        // open it again.
        NetPlayer::Instance()->OnPutInTheJail();
        EXPECT_FALSE(RPStartWindow::Instance()->isRoleChanging) << "he is jailed";
        NetPlayer::Instance()->Stun(5, 0);
        RPStartWindow::Instance()->ShowWindow();
        EXPECT_FALSE(RPStartWindow::Instance()->isRoleChanging) << "he lies there";
    });
    EXPECT_FALSE(glows()) << "there is no button now";
}

// Each of the nine roles has its own uniform, its weapon, and all that its lists name.
TEST(Roles, GiveTheirPlayersWhatTheyNeed) {
    CityRoom room(2);
    room.Choose(0, Courier);
    std::set<int> uniforms;
    int cheapest = 1000;
    // A copy, since the loop below switches between players while it goes through the roles.
    const std::vector<RolesConfig::Role> roles = room.On(0, [] { return RolesConfig::Instance().Roles(); });
    ASSERT_EQ(roles.size(), 9u);
    for (const RolesConfig::Role& role : roles) {
        SCOPED_TRACE(role.name);
        cheapest = std::min(cheapest, role.rolePrice);
        // insert reports false for a number that is already in the set, so two roles can't share a
        // uniform.
        EXPECT_TRUE(uniforms.insert(role.skinId).second);
        EXPECT_GE(role.levels.size(), 2u);
        // The player has no coins left after the first choice, and SetNewRole works without any.
        // That lets the test try roles he could not afford.
        room.On(0, [&] { RPStartWindow::Instance()->SetNewRole(role.type); });
        room.RunSeconds(1);
        EXPECT_EQ(room.Looks(0, 1), role.name + " as " + role.name);
        auto as = room.As(0);
        const NetPlayer& player = *NetPlayer::Instance();
        const auto gun = TarnwickOnline::GunOf(role.defaultWeapon);
        // An ASSERT, because both the gun of the role and the one in his hands are dereferenced
        // next.
        ASSERT_TRUE(gun && player.Weapons->CurrentGun);
        EXPECT_EQ(player.Weapons->CurrentGun->GunID, *gun);
        EXPECT_EQ(ChangeWeaponPanel::Instance()->GunOfRoom(), player.Weapons->CurrentGun->Info().Offline);
        // Must hold in both directions: a role without a jetpack has to lose the fuel of the one
        // before it.
        EXPECT_EQ(player.Jetpack->HasFuel(), role.hasJetpack);
        for (const char* arm : {"LeftLowerArm", "RightLowerArm"}) {
            // The names of all visible cuffs are joined, so two pairs at once fail the comparison
            // just as none does.
            std::string worn;
            for (const Transform* cuff : player.transform.FindChildByName(arm)->Find("Cuffs")->Children())
                if (cuff->gameObject.ActiveSelf()) worn += cuff->Name();
            EXPECT_EQ(worn, role.name);
        }
        MainKelvaryPanel& panel = *FindComponent<MainKelvaryPanel>(true);
        panel.Show();
        // What a role's lists name must be visible in the chapter that they belong to. Items
        // beyond the lists don't fail the test. Only each item's own state counts, since its
        // chapter may be closed at the moment.
        for (const auto& tab : role.chapterTypesForKelvaryPanel) {
            std::set<std::string> shown;
            for (const auto* item :
                 panel.FindChapter(tab.chapterType)->content->GetComponentsInChildren<ChooseButton>(true))
                if (item->gameObject.ActiveSelf()) {
                    // Weapon buttons are known by their gun type, the other items by the name of
                    // their object.
                    const auto* weapon = item->GetComponent<AlchemyButton>();
                    shown.insert(weapon ? std::string(NameOf(weapon->gunType)) : item->Name());
                }
            for (const auto& [item, price] : tab.gameObjectTypes)
                EXPECT_TRUE(shown.contains(std::string(NameOf(item)))) << NameOf(item);
            for (const auto& [tool, price] : tab.syringes)
                EXPECT_TRUE(shown.contains(std::string(NameOf(tool)))) << NameOf(tool);
            for (const auto& [weapon, price] : tab.weapons)
                EXPECT_TRUE(shown.contains(std::string(NameOf(weapon)))) << NameOf(weapon);
        }
        panel.OpenChapter(ChapterType::Vehicles);  // the next role begins with its weapon all the same
        panel.Hide();
    }
    // A newcomer starts with 10 coins, so at least one role must cost no more, or he could never
    // enter the city.
    EXPECT_LE(cheapest, 10);
}

TEST(Roles, AreOfferedWhereTheyAreNeeded) {
    CityRoom room(1);
    room.Choose(0, Courier);
    // Stays in force to the end of the test, so the popup, the window and the coins below are all
    // this player's.
    auto as = room.As(0);
    ChangeProfessionPopup& popup = *ChangeProfessionPopup::Instance();
    int entered = 0;
    // The callback stands for what the player wanted the role for. It runs only when he gets the
    // role.
    const auto ask = [&] { popup.Show(BusDriver, [&] { ++entered; }); };
    ask();
    popup._popup->_confirmButton->OnClick();
    EXPECT_EQ(NetPlayer::OwnRole()->type, Courier) << "without coins";
    EXPECT_GT(popup._notEnoughCoins->alpha, 0.9f);
    const int price = RolesConfig::Instance().GetRoleByType(BusDriver)->rolePrice;
    // The coins suffice when the offer is made but are gone before he confirms. The role must stay
    // as it was, and the callback must not run.
    CoinsManager::ChangeCoins(price);
    SpendCoinsElsewhere();
    ask();
    popup._popup->_confirmButton->OnClick();
    EXPECT_EQ(NetPlayer::OwnRole()->type, Courier) << "another of his games was faster";
    CoinsManager::ChangeCoins(price + 5);
    ask();
    popup._popup->_confirmButton->OnClick();
    EXPECT_EQ(NetPlayer::OwnRole()->type, BusDriver);
    // This was the third offer, so the two refused ones never called back. The 5 coins left over
    // show that the price was taken once.
    EXPECT_EQ(entered, 1);
    EXPECT_EQ(Coins(), 5);
    room.RunSeconds(1);
    EXPECT_FALSE(popup._popup->_canvasGroup->gameObject.ActiveSelf());
    RPStartWindow::Instance()->SetNewRole(Courier);
    ask();
    // For a role he already owns the popup only asks for confirmation and shows no price, and his
    // coins stay the same.
    EXPECT_TRUE(popup._confirmUI->ActiveSelf() && !popup._purchaseUI->ActiveSelf());
    popup._popup->_confirmButton->OnClick();
    EXPECT_EQ(NetPlayer::OwnRole()->type, BusDriver);
    EXPECT_EQ(Coins(), 5) << "he has learnt it already";

    // Offers and the lines about jobs are shown again when the player opens the window of all professions.
    RPStartWindow::Instance()->SetNewRole(Courier);
    const auto* jobs = MainUIManager::Instance()->transform.FindChildByName("RPTaskPopupCont");
    // The offer hides the lines about jobs, and here it is neither confirmed nor declined. Opening
    // the window must bring them back, or they would stay hidden.
    ask();
    EXPECT_FALSE(jobs->gameObject.ActiveSelf());
    RPStartWindow::Instance()->ShowWindow();
    room.RunSeconds(1);
    EXPECT_TRUE(jobs->gameObject.ActiveSelf());
}

}  // namespace
}  // namespace game
