#include <gtest/gtest.h>

#include <set>

#include "actors/SpawnActor.h"
#include "core/Analytics.h"
#include "core/Saves.h"
#include "economy/daily/DailyRewardsManager.h"
#include "engine/base/EnumNames.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Text.h"
#include "game/modes/ArenaScene.h"
#include "modes/arena/pvp/PvpArenaArcsMap.h"
#include "modes/arena/pvp/PvpArenaBoxPanel.h"
#include "modes/arena/pvp/PvpArenaDoors.h"
#include "modes/arena/pvp/PvpArenaGameUI.h"
#include "player/LookJoystick.h"
#include "services/AdsManager.h"

namespace game {
namespace {

constexpr auto Ours = TypeOfActor::Allias, Theirs = TypeOfActor::Enemies;

TEST(PvpArena, OneBattleFollowsAnother) {
    ArenaScene scene;
    scene.Enter();
    EXPECT_EQ(scene.Fighters(Theirs).size(), 5u);
    EXPECT_FALSE(scene.CanTap("ShootButton")) << "a shot would wake the fighters";
    EXPECT_FALSE(FindComponent<LookJoystick>()) << "it would take the pointer away";
    EXPECT_FALSE(scene.CanTap("ArenaStartButton"));
    scene.FillSpots();
    EXPECT_EQ(scene.Fighters(Ours).size(), 5u);
    EXPECT_FALSE(ActorsController::Instance()->IsSomeActorActive());

    scene.Tap("ArenaBoxCloseButton");
    scene.RunSeconds(0.6);
    scene.Tap("ArenaEraseButton");
    EXPECT_TRUE(scene.Fighters(Ours).empty());
    EXPECT_FALSE(scene.CanTap("ArenaStartButton"));
    scene.FillSpots();
    const float before = scene.Arena().Money->Count;
    scene.Tap("ArenaStartButton");
    scene.RunSeconds(1.5);
    EXPECT_TRUE(FindComponent<LookJoystick>());
    for (const auto* fighter : scene.Fighters(Ours)) EXPECT_TRUE(fighter->isActive);
    scene.Defeat(Theirs);
    EXPECT_EQ(scene.Progress().GetWins(), 1);
    scene.Defeat(Ours);
    EXPECT_EQ(scene.Progress().GetWins(), 1) << "the battle is over";
    EXPECT_EQ(scene.Progress().GetScorePoints(), scene.Arena().Config->WinScorePointsReward);
    EXPECT_FALSE(FindComponent<LookJoystick>());

    scene.RunSeconds(2);
    PvpArenaFinishScreen& result = *PvpArenaGameUI::Instance()->_winScreen;
    for (int i = 0; i < 2; ++i) {
        result._continueButton->OnClick();
        result._menuButton->OnClick();
    }
    EXPECT_EQ(scene.Arena().Money->Count, before + 10) << "a battle is paid once";
    scene.WaitForOpponent();
    EXPECT_EQ(scene.Fighters(Theirs).size(), 5u) << "of the first battle nobody is left";
    EXPECT_TRUE(scene.Fighters(Ours).empty());
    scene.Defeat(Theirs);
    EXPECT_EQ(scene.Progress().GetWins(), 1) << "this one has not begun";
}

TEST(PvpArena, TheLostBattleIsPaidToo) {
    ArenaScene scene;
    scene.Enter();
    scene.FillSpots();
    scene.Tap("ArenaStartButton");
    const float before = scene.Arena().Money->Count;
    scene.Defeat(Ours);
    EXPECT_EQ(scene.Progress().GetWins(), 0);
    EXPECT_EQ(scene.Progress().GetScorePoints(), scene.Arena().Config->LoseScorePointsReward);
    scene.RunSeconds(2);
    EXPECT_FALSE(scene.CanTap("ArenaMenuButton"));
    GetScenes().LoadNow("MainMenu");  // as if the game had been left
    EXPECT_EQ(scene.Arena().Money->Count, before + 10);
}

TEST(PvpArena, SlowMotionDoesNotDelayTheNextBattle) {
    ArenaScene scene;
    scene.Enter();
    Time().SetScale(0.25f);
    PvpArenaGameUI::Instance()->ShowWinScreen();
    scene.RunRealSeconds(1.3);
    EXPECT_TRUE(scene.CanTap("WinContinueButton"));
}

TEST(PvpArena, AnAdDoublesTheMoneyOfItsOwnBattle) {
    using End = Ads::Behaviour::End;
    ArenaScene scene;
    scene.Enter();
    PvpArenaFinishScreen& result = *PvpArenaGameUI::Instance()->_winScreen;
    Ads& ads = Platform().ads;
    AdsManager::Initialize();
    struct Case {
        End end;
        bool goesOn;  // the player goes on before the ad has ended
        float money;
    };
    for (const auto& [end, goesOn, money] :
         {Case{End::ClosedEarly, false, 0}, {End::Rewarded, true, 10}, {End::Rewarded, false, 20}}) {
        const float before = scene.Arena().Money->Count;
        ads.behaviour.end = end;
        ASSERT_TRUE(scene.RunUntil(&AdsManager::IsRewardAdReady));
        PvpArenaGameUI::Instance()->ShowWinScreen();
        result._x2RewardButton->OnClick();
        if (goesOn) result._continueButton->OnClick();
        scene.RunRealSeconds(2);
        EXPECT_EQ(scene.Arena().Money->Count, before + money);
        EXPECT_EQ(result.gameObject.ActiveSelf(), money == 0) << "without a reward the screen stays";
    }
}

TEST(PvpArena, CardsShowNicknamesAsTheyWereTyped) {
    ArenaScene scene;
    PellionCOnline::Saves::Saves::Current().Nickname = "<b>Ann";
    PvpArenaLoadingWindow& window = *PvpArenaLoadingWindow::Instance();
    window.Show();
    Text& name = *window._pvpArenaPlayerInfo->_nameText;
    const float width = name.PreferredSize(0).x;
    name.SetText("Ann");
    EXPECT_GT(width, 1.3f * name.PreferredSize(0).x) << "the player's tag is missing";
}

TEST(PvpArena, HintsFitOnTheirPlates) {
    ArenaScene scene;
    scene.Enter();
    int hints = 0;
    for (const Text* text : FindComponents<Text>(true)) {
        if (text->transform.Parent()->Name() != "Hint") continue;
        EXPECT_LE(text->PreferredSize(0).x, text->GetRect().Size().x) << text->GetText();
        ++hints;
    }
    EXPECT_EQ(hints, 2);
}

TEST(PvpArena, FightersAreBoughtAndEarned) {
    ArenaScene scene;
    scene.Enter();
    PvpArenaBoxPanel& box = *PvpArenaBoxPanel::Instance();
    const auto& config = *scene.Arena().Config;
    ASSERT_TRUE(scene.RunUntil([&] { return box.Items().size() == config.ItemsData.size(); }));
    for (size_t i = 0; i < box.Items().size(); ++i)
        EXPECT_EQ(box.Items()[i]->IsLocked(), int(i) >= config.DefaultCharactersCount) << i;

    // Up to level 2 one card may fill all spots.
    PvpArenaItem& first = *box.Items()[0];
    const auto place = [&](PvpArenaItem& card) {
        const size_t before = scene.Fighters(Ours).size();
        if (card._spawnButton->IsInteractable()) box.SpawnButtonClick(card);
        scene.RunFrames(3);
        return scene.Fighters(Ours).size() > before;
    };
    EXPECT_TRUE(place(first) && place(first));

    const auto price = [&](size_t item) { return float(config.ItemsData[item].CoinsPrice); };
    Consumable& money = *scene.Arena().Money;
    money.Set(price(5) - 1);
    box.BuyButtonClick(*box.Items()[5]);
    EXPECT_TRUE(box.Items()[5]->IsLocked()) << "he costs one more";
    for (size_t item : {5, 6}) {
        money.Set(price(item));
        box.BuyButtonClick(*box.Items()[item]);
        EXPECT_EQ(money.Count, 0);
        EXPECT_FALSE(box.Items()[item]->IsLocked());
        EXPECT_EQ(box.Items()[item]->transform.SiblingIndex(), int(item)) << "behind those he has";
    }
    EXPECT_EQ(scene.Progress().GetPlayerLevel(), 3);
    EXPECT_TRUE(place(first));
    EXPECT_FALSE(place(first)) << "from level 3 on everybody fights once";
    scene.Units().RemoveAllPlayerUnits();
    EXPECT_TRUE(first._spawnButton->IsInteractable());

    // The first fighter that costs two ads.
    size_t wanted = 7;
    while (config.ItemsData[wanted].RewardPrice != 2) ++wanted;
    PvpArenaItem& card = *box.Items()[wanted];
    Ads& ads = Platform().ads;
    AdsManager::Initialize();
    const auto watch = [&] {
        const std::string unit = "PvpArenaItem." + card.Id();
        ads.Load(AdFormat::Rewarded, unit);
        scene.RunUntil([&] { return ads.IsReady(unit); });
        box.AdButtonClick(card);
        scene.RunRealSeconds(2);
    };
    watch();
    EXPECT_EQ(card._adsCostText->GetText(), "1/2");
    EXPECT_TRUE(card.IsLocked());
    watch();
    EXPECT_FALSE(card.IsLocked());
    EXPECT_TRUE(scene.Progress().IsUnlocked(card.Id(), 2));
}

TEST(PvpArena, TheSpotThatANewLevelBringsIsFilledNext) {
    ArenaScene scene;
    const auto& items = scene.Arena().Config->ItemsData;
    for (int i = 0; i < 13; ++i) scene.Progress().UnlockCharacter(items[size_t(i)].Id);
    scene.Enter();
    scene.Tap("ArenaBoxButton");
    scene.RunSeconds(0.6);
    PvpArenaBoxPanel& box = *PvpArenaBoxPanel::Instance();
    for (int i = 0; i < 5; ++i) box.SpawnButtonClick(*box.Items()[size_t(i)]);
    scene.RunFrames(3);
    EXPECT_TRUE(scene.CanTap("ArenaStartButton"));
    box.BuyButtonClick(*box.Items()[13]);
    EXPECT_EQ(scene.Progress().GetPlayerLevel(), 10);
    scene.RunFrames(3);
    EXPECT_FALSE(scene.CanTap("ArenaStartButton")) << "one spot is free";
    box.SpawnButtonClick(*box.Items()[13]);
    scene.RunFrames(3);
    EXPECT_EQ(scene.Fighters(Ours).size(), 6u);
    EXPECT_TRUE(scene.CanTap("ArenaStartButton"));
}

// The list is ordered by strength. Players lost every battle against opponents with much stronger fighters than their
// own, and won every one against opponents who also brought weak ones.
TEST(PvpArena, OpponentsOfHighLevelsAreAboutAsStrongAsThePlayer) {
    for (const int owned : {12, 14, 30, 40}) {
        ArenaScene scene;
        const auto& items = scene.Arena().Config->ItemsData;
        for (int i = 0; i < owned; ++i) scene.Progress().UnlockCharacter(items[size_t(i)].Id);
        scene.Enter();
        const auto fighters = scene.Fighters(Theirs);
        std::set<int> kinds;
        for (const auto* fighter : fighters)
            kinds.insert(
                int(std::ranges::find(items, NameOf(fighter->gameObjectType), &PvpArenaItemData::Id) - items.begin()));
        EXPECT_EQ(kinds.size(), fighters.size()) << "each comes once";
        EXPECT_LT(*kinds.rbegin(), owned);
        EXPECT_GE(*kinds.begin(), owned - int(fighters.size()) - 3);
    }
}

TEST(PvpArena, AnArcStandsForEveryAreaBehindThePlayer) {
    for (const auto& [wins, arcs] : {std::pair(2, 0), {3, 1}, {12, 2}, {13, 3}}) {
        ArenaScene scene;
        scene.Progress().AddWins(wins);
        GetScenes().LoadNow(PvpArenaLoader::ArenaMap);
        PvpArenaArcsMap& map = *PvpArenaArcsMap::Instance();
        const auto count = [&] {
            return std::ranges::count(map._arcsParent->Children(), "Arc(Clone)",
                                      [](auto* part) { return part->Name(); });
        };
        const float height = map._mainArcTopPoint->Position().y - map._mainArc->Position().y;
        for (int i = 0; i < 2; ++i) {
            EXPECT_EQ(count(), arcs) << wins;
            EXPECT_NEAR(map._mainArc->Position().y, height * float(arcs), 0.01f) << wins;
            map.SetArcsForAreaProgress(wins + 1);
        }
    }
}

// Each fighter fights the next one of the list. One that cannot reach or hurt others would keep the battle from ending.
TEST(PvpArena, EveryFighterBringsABattleToItsEnd) {
    ArenaScene scene;
    scene.Enter();
    const auto& items = scene.Arena().Config->ItemsData;
    EXPECT_GE(items.size(), 40u);
    std::set<std::string> ids;
    for (size_t i = 0; i + 1 < items.size(); i += 2) {
        PvpArenaUnitsHandler& units = scene.Units();
        units.RemoveAllUnits();
        scene.RunFrames(2);
        const auto order = [&](size_t item, Vector3 place) -> CombatActorBase* {
            EXPECT_TRUE(ids.insert(items[item].Id).second) << items[item].Id << " is there twice";
            const auto type = EnumFromName<GameObjectType>(items[item].Id);
            const auto task = SpawnActor(type.value_or(GameObjectType::None), place, Quaternion::Identity);
            scene.RunUntil([&] { return task.IsDone(); });
            return task.Result();
        };
        CombatActorBase *ours = order(i, {0, 0.1f, -6}), *theirs = order(i + 1, {0, 0.1f, 6});
        ASSERT_TRUE(ours && theirs) << items[i].Id << " " << items[i + 1].Id;
        EXPECT_FALSE(ours->Flies() || theirs->Flies()) << "who walks never reaches them";
        ours->targets.ChangeTypeOfActor(Ours);
        theirs->targets.ChangeTypeOfActor(Theirs);
        units.AddPlayerUnit(*ours);
        units.AddEnemyUnit(*theirs);
        scene.RunFrames(2);
        for (CombatActorBase* each : {ours, theirs}) each->health->currentHp = std::min(each->health->maxHP, 100.0f);
        units.ActivateAllUnits();
        EXPECT_TRUE(scene.RunUntil([&] { return !units.IsFighting(); }, 90))
            << items[i].Id << " and " << items[i + 1].Id << " do not finish";
    }
}

TEST(PvpArena, TheMenuOffersItOnceASession) {
    ArenaScene scene;
    GetScenes().LoadNow("MainMenu");
    const auto* offer = FindComponent<PvpArenaTryPopupUI>();
    ASSERT_TRUE(offer);
    for (const auto& [session, shown] : {std::pair(1, false), {2, true}, {2, false}, {3, true}}) {
        PellionCOnline::Analytics::Analytics::SetSessionNumber(session);
        DailyRewardsManager::OnWindowClosed->Raise();
        scene.RunSeconds(1);
        EXPECT_EQ(offer->_panel->ActiveSelf(), shown) << "session " << session;
        if (shown) offer->_closeButton->OnClick();
        scene.RunSeconds(1);
        EXPECT_FALSE(offer->_panel->ActiveSelf());
    }
}

}  // namespace
}  // namespace game
