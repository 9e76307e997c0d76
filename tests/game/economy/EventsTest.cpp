/*
 * Checks the timed events of the game from their dates to their rewards: snowballs and crates,
 * Black Friday, the announced gift and the New Year spots. The tests set the clock first, often a
 * minute before an end, then create the handler and let real seconds pass, so that the event ends
 * while its windows and objects exist. Settings of the snowball event come from the platform and
 * take effect after a request or an update. The last test compares what the events give with the
 * catalogue and the skins.
 */
#include <gtest/gtest.h>

#include "catalogue/EarnedItems.h"
#include "core/JSONDataService.h"
#include "economy/CoinsManager.h"
#include "economy/events/NYEventHandler2026.h"
#include "economy/events/announcement/AnnouncementGift_Map.h"
#include "economy/events/announcement/ItemAnnouncementEventHandler.h"
#include "economy/events/blackfriday/BlackFridayEventHandler.h"
#include "economy/events/blackfriday/BlackFridayRewardsPanel.h"
#include "economy/events/blackfriday/BlackFriday_PlaytimeCounter.h"
#include "economy/events/collection/CollectionsItemFoundPopup.h"
#include "economy/events/newyear/Airdrop.h"
#include "economy/events/newyear/AirdropPanel.h"
#include "economy/events/newyear/NYEventHandler.h"
#include "economy/events/newyear/NYEventPanel.h"
#include "economy/events/spots/TimeEvent_Spot.h"
#include "economy/shop/ItemPurchaseConfirmPopup.h"
#include "economy/shop/ShopHandler.h"
#include "economy/skins/SkinsSelectionConfig.h"
#include "engine/base/EnumNames.h"
#include "engine/data/Preferences.h"
#include "engine/data/Resources.h"
#include "engine/nav/NavMesh.h"
#include "engine/physics/BoxCollider.h"
#include "engine/platform/Platform.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/WorldText.h"
#include "game/online/OnlineWorld.h"
#include "game/weapons/PlayerScene.h"
#include "game/world/OpenMap.h"
#include "menu/CurrentGameData.h"
#include "player/Character.h"
#include "player/DeathScreenMain.h"
#include "player/ViewController.h"
#include "scene/Map.h"
#include "scene/MapBounds.h"
#include "services/GameMapEventsSender.h"
#include "support/TestWorld.h"
#include "vehicles/CarController.h"

namespace game {
namespace {

using namespace Logic::BlackFridayEvent;
using NYEvent2025::NYEventHandler;
using Skins = SkinsSelectionConfig;

// Only builds the value and shifts nothing. Where the player's clock differs from UTC, the caller
// has to subtract the offset.
DateTime Local(int year, int month, int day, int hour = 0, int minute = 0) {
    return DateTime::FromParts(year, month, day, hour, minute);
}

TEST(Events, LastFromOneDateToTheOtherByTheClockOfThePlayer) {
    TestWorld world;
    Time().SetUtcOffset(3600);
    const auto& event = GameObject::Create("Event").AddComponent<NYEventHandler2026>();
    // Both borders belong to the event: it runs at midnight on 22 December and still at midnight
    // on 5 January, and is over a minute later.
    const std::pair<DateTime, EventStatus> rows[] = {{Local(2025, 12, 21, 23, 59), EventStatus::Waiting},
                                                     {Local(2025, 12, 22), EventStatus::Running},
                                                     {Local(2026, 1, 5), EventStatus::Running},
                                                     {Local(2026, 1, 5, 0, 1), EventStatus::Ended}};
    for (const auto& [now, status] : rows) {
        // SetDate takes UTC. The first moment of 22 December for the player is 23:00 of the day
        // before in UTC, when a comparison without the offset would still say Waiting.
        Time().SetDate(now.AddSeconds(-3600));
        EXPECT_EQ(event.GetEventStatus(), status) << now.Format("yyyy-MM-dd HH:mm");
    }
}

// A film would be spoilt.
TEST(Events, OpenNoWindowBeforeTheFreeCamera) {
    PlayerScene scene;
    auto* snowballs = FindComponent<NYEvent2025::AirdropPanel>(true);
    ASSERT_TRUE(snowballs);
    const Vector3 here = scene.player.transform.Position();
    GameObject& crate = Instantiate(*Resources().Load<GameObject>("Prefabs/Events/Airdrop"), here.WithY(0), {});
    crate.GetComponent<NYEvent2025::Airdrop>()->Initialize(10, Ref<NYEvent2025::AirdropPanel>(snowballs));
    const GameObject& picture = *Resources().Load<GameObject>("Prefabs/Collection/DogDay");
    Instantiate(picture, here.WithY(0) + Vector3(20, 0, 0), Quaternion::Identity);
    // Each row pairs a window with the distance at which the player stands close to its object.
    // The crate lies where the player started, so 1.4 metres is beside it, and the picture lies 20
    // metres away.
    const std::pair<GameObject*, float> rows[] = {{snowballs->_panel.Get(), 1.4f},
                                                  {CollectionsItemFoundPopup::Instance()->_content.Get(), 20}};
    for (const auto& [window, metres] : rows) {
        scene.player.freeCamMode = true;
        scene.player.MoveTo(here + Vector3(metres, 0, 0));
        scene.RunSeconds(0.5);
        EXPECT_FALSE(window->ActiveSelf()) << metres;
        // The player does not move again. Leaving the free camera must be enough to open the
        // window of the thing that is near.
        scene.player.freeCamMode = false;
        scene.RunSeconds(0.5);
        EXPECT_TRUE(window->ActiveSelf()) << metres;
    }
}

// --- Snowballs ---

struct SnowballEvent : TestWorld {
    // The event starts on 20 December and lasts 14 days, so it ends at midnight on 3 January, one
    // minute after the clock set here. The settings are filled in and the handler exists before
    // the request, and the second that follows lets the answer arrive. A stored folder lets a
    // world go on from what an earlier one saved.
    explicit SnowballEvent(const std::filesystem::path& stored = {}) : TestWorld(stored) {
        Time().SetDate(Local(2026, 1, 2, 23, 59));
        Platform().remoteSettings.values = {{"NY_EV_START", "20.12.25"}, {"NY_EVENT_DAY", "14"}};
        GameObject::Create("Coins").AddComponent<CoinsManager>();
        handler = Ref<NYEventHandler>(GameObject::Create("Event").AddComponent<NYEventHandler>());
        Platform().remoteSettings.Request();
        RunRealSeconds(1);
    }
    // Claims the next reward, with enough snowballs and watched ads for any price.
    void ClaimNext() {
        // Rewards are claimed in order, so the number already claimed is also the index of the
        // next one.
        const int next = handler->rewards->GetClaimedRewardsCount();
        // The loop below adds nothing but ads, so the snowballs must be there before it starts. It
        // ends only when CanClaimReward agrees.
        handler->Snowballs.Add(1000);
        while (!handler->rewards->CanClaimReward(next)) handler->rewards->AddWatchedRV();
        handler->rewards->GetReward(next);
    }
    Ref<NYEventHandler> handler;
};

TEST(SnowballEvent, RunsAsLongAsTheMakerSays) {
    SnowballEvent world;
    EXPECT_TRUE(NYEventHandler::IsRunning());
    int ends = 0;
    NYEventHandler::OnEventFinished->Add([&] { ++ends; });
    // One second more than the minute that is left, so the end is passed while the world runs.
    world.RunRealSeconds(61);
    EXPECT_FALSE(NYEventHandler::IsRunning());
    EXPECT_EQ(ends, 1);
    // It is now just after midnight on 3 January. Counted from 20 December, 20 days last until 9
    // January and 15 until 4 January, while 14 have just ended. A text that is no number stops the
    // event, even though the row before it had it running.
    const std::pair<const char*, bool> rows[] = {{"20", true}, {"two weeks", false}, {"14", false}, {"15", true}};
    for (const auto& [days, runs] : rows) {
        Platform().remoteSettings.values["NY_EVENT_DAY"] = days;
        Platform().remoteSettings.OnUpdated();
        EXPECT_EQ(NYEventHandler::IsRunning(), runs) << days;
    }
}

TEST(SnowballEvent, RewardsComeInTheirOrderAndStay) {
    TestWorld keeper;
    // The folder lies under the root of the outer world, and both inner worlds are built on it.
    // That way the second one reads what the first one saved, like a new run of the game.
    const auto folder = Files::Root() / "player";
    {
        SnowballEvent world(folder);
        auto& rewards = *world.handler->rewards;
        // The first reward costs 30 snowballs. With 29 GetReward must do nothing, and with one
        // more it takes them all, which leaves 0.
        world.handler->Snowballs.Add(29);
        EXPECT_FALSE(rewards.CanClaimReward(0));
        rewards.GetReward(0);
        EXPECT_FALSE(NYEventHandler::IsRewardClaimed("Winter"));
        world.handler->Snowballs.Add(1);
        rewards.GetReward(0);
        EXPECT_EQ(world.handler->Snowballs.Count, 0);
        EXPECT_TRUE(NYEventHandler::IsRewardClaimed("Winter"));
        // This ad counts for the second reward, which is next in line, and its claim brings the
        // coins to 100. The fourth reward is not next yet, so its text stays at 0 of 2.
        rewards.AddWatchedRV();
        rewards.GetReward(1);
        EXPECT_EQ(*CoinsManager::coins, 100);
        EXPECT_EQ(rewards.GetRVCountText(3), "0/2") << "ads count for the next reward only";
        // Written out before this world ends, as the next one has only the files to go by.
        Preferences().Save();
    }
    SnowballEvent world(folder);
    EXPECT_EQ(world.handler->rewards->GetClaimedRewardsCount(), 2);
    // The two claims from the first world are kept, so ClaimNext goes on with the third reward.
    // The loop ends when the count reaches the size of the list in the config.
    const size_t all = NYEvent2025::NYEventConfig::Instance().EventRewardsData.size();
    while (size_t(world.handler->rewards->GetClaimedRewardsCount()) < all) world.ClaimNext();
    EXPECT_TRUE(NYEventHandler::IsRewardClaimed("NewYear_Puppet"));
}

TEST(SnowballEvent, CratesLandHoweverSlowTheGameIs) {
    // In a frame of 2 seconds a crate falls far more than the 0.2 metres that the floor is thick.
    // A check of the new position alone would miss the floor and let the crate fall through.
    for (const double frame : {1.0 / 60, 0.5, 2.0}) {
        SnowballEvent world;
        auto& floor = GameObject::Create("Floor").AddComponent<BoxCollider>();
        floor.SetSize({20, 0.2f, 20});
        GameObject& crate =
            Instantiate(*Resources().Load<GameObject>("Prefabs/Events/Airdrop"), {0, 20, 0}, Quaternion::Identity);
        crate.GetComponent<NYEvent2025::Airdrop>()->Initialize(10, {});
        GameObject& parachute = crate.GetTransform().Find("Parachute")->gameObject;
        // The parachute goes when the crate has landed, which ends the loop. The limit of 400
        // steps keeps a crate that never lands from holding up the test; at 60 frames a second
        // that is nearly 7 seconds for 20 metres.
        for (int i = 0; i < 400 && parachute.ActiveSelf(); ++i) world.Step(frame);
        // The floor is 0.2 thick around height 0, so its top is at 0.1.
        EXPECT_NEAR(crate.GetTransform().Position().y, 0.1f, 0.15f) << frame;
    }
}

// The player could not reach a crate that stays in the air, and no other one would come.
TEST(SnowballEvent, CratesFallOnWhenTheyLandedOnSomethingThatLeaves) {
    PlayerScene scene;
    // The block is 8 metres high and stands on the ground, so the crate that starts at 10 comes to
    // rest on its top at 8.
    GameObject& giant = scene.AddWall({20, 4, 20}, {3, 8, 3});
    GameObject& crate = Instantiate(*Resources().Load<GameObject>("Prefabs/Events/Airdrop"), {20, 10, 20}, {});
    crate.GetComponent<NYEvent2025::Airdrop>()->Initialize(10, {});
    scene.RunSeconds(2);
    EXPECT_NEAR(crate.GetTransform().Position().y, 8, 0.1f);
    Destroy(giant);
    // No new Initialize is called here. The crate has to notice by itself that nothing holds it
    // any more.
    scene.RunSeconds(3);
    EXPECT_NEAR(crate.GetTransform().Position().y, 0, 0.1f);
}

// The next crate comes only when the last one was emptied. So a crate on a roof would end the event.
TEST(SnowballEvent, CratesComeDownWhereThePlayerCanWalk) {
    SnowballEvent world;
    const auto add = [](Vector3 middle, Vector3 size) {
        GameObject& box = GameObject::Create("Box");
        box.GetTransform().SetPosition(middle);
        box.AddComponent<BoxCollider>().SetSize(size);
    };
    add({0, -0.5f, 0}, {60, 1, 60});
    // This block covers 20 metres to each side of the middle and is 10 high, while the ground
    // reaches out to 30. What is left for walking is the ring between them, where the player
    // starts at -25.
    add({0, 5, 0}, {40, 10, 40});
    GameObject& start = GameObject::Create("Start");
    start.GetTransform().SetPosition({-25, 0, -25});
    GameObject& map = GameObject::Create("Map");
    map.AddComponent<Map>()._playerSpawnPoints = {Ref<Transform>(start.GetTransform())};
    map.AddComponent<MapBounds>().areas = {{{}, {28, 1, 28}}};
    // The ground must be known before the map reports that it is loaded, because the first crate
    // looks for its place then.
    Navigation().BuildNow();
    CurrentGameData::SingleModType = SingleModType::PvpArena;
    GameMapEventsSender::OnMapLoaded->Raise();
    world.RunFrames(2);
    EXPECT_FALSE(FindComponent<NYEvent2025::Airdrop>()) << "in the arena nobody walks";
    CurrentGameData::SingleModType = SingleModType::Default;
    GameMapEventsSender::OnMapLoaded->Raise();  // the first crate comes at once
    // Places are random, so one good crate proves little. The loop asks for twelve of them.
    for (int i = 0; i < 12; ++i) {
        world.RunFrames(2);
        auto* crate = FindComponent<NYEvent2025::Airdrop>();
        ASSERT_TRUE(crate);
        const Vector3 place = crate->transform.Position();
        // The larger of the two distances tells whether a place is off the block: (5, -24) gives
        // 24 and passes, while (15, 18) gives 18 and is on the roof.
        EXPECT_GT(std::max(std::abs(place.x), std::abs(place.z)), 20) << i;
        crate->Remove();
        // Starts the wait for the next crate and ends it at once, so that the test need not sit
        // through it.
        world.handler->airdrops->StartNewTimer();
        world.handler->airdrops->FinishTimerInstantly();
    }
}

TEST(SnowballEvent, CratesComeDownAllOverMapsWithoutPlacesForLoot) {
    TestWorld world;
    GetScenes().LoadNow("SprankMod");
    const MapBounds& places = *FindComponent<MapBounds>();
    float widest = 0;
    // Height is left out, so only the distance across the ground counts. One of the twenty points
    // beyond 30 metres is enough.
    for (int i = 0; i < 20; ++i) widest = std::max(widest, places.GetRandomPoint().WithY(0).Length());
    EXPECT_GT(widest, 30);
}

TEST(SnowballEvent, CratesReachThePlayerUnderARoof) {
    for (const char* map : {"Backfloors", "HotelPortals", "SoccerPlay"}) {
        SnowballEvent world;
        GetScenes().LoadNow(map);
        // The ground is not ready as soon as the map is loaded. Raising OnMapLoaded earlier would
        // ask for a place before there is anything to choose from.
        ASSERT_TRUE(world.RunUntil([] { return Navigation().IsBuilt(); })) << map;
        GameMapEventsSender::OnMapLoaded->Raise();
        world.RunRealSeconds(22);
        const auto* crate = FindComponent<NYEvent2025::Airdrop>();
        ASSERT_TRUE(crate) << map;
        const Vector3 start = Map::Instance()->PlayerSpawnPoints().front()->Position();
        // It does not matter where the crate is, only that a way leads to it from the first spawn
        // point.
        EXPECT_TRUE(Navigation().CanReach(start, crate->transform.Position())) << map;
    }
}

TEST(SnowballEvent, WhoStepsUpToACrateGetsWhatIsInItOnce) {
    PlayerScene scene;
    auto& event = GameObject::Create("Event").AddComponent<NYEventHandler>();
    auto* panel = FindComponent<NYEvent2025::AirdropPanel>(true);
    ASSERT_TRUE(panel);
    event.airdrops->SetAirdropPanel(*panel);
    for (const bool twice : {false, true}) {
        // Starts both rounds from the same count, so the second does not inherit the 11 of the
        // first.
        event.Snowballs.Set(1);
        const Vector3 place = scene.player.transform.Position() + Vector3(6, 4, 0);
        GameObject& crate = Instantiate(*Resources().Load<GameObject>("Prefabs/Events/Airdrop"), place, {});
        // A reference turns false when its object is gone, so it can still be asked after the
        // crate was removed.
        const Ref<GameObject> held(crate);
        crate.GetComponent<NYEvent2025::Airdrop>()->Initialize(10, Ref<NYEvent2025::AirdropPanel>(panel));
        scene.player.MoveTo(place.WithY(0.1f) + Vector3(1.4f, 0, 0));
        scene.RunSeconds(0.2);
        EXPECT_FALSE(panel->_panel->ActiveSelf()) << "it is still in the air";
        ASSERT_TRUE(scene.RunUntil([&] { return panel->_panel->ActiveSelf(); }));
        // Dying closes the window without taking the reward. The crate must stay, be able to show
        // its pointer, and open the window again when the player returns from 6 metres away.
        scene.player.gameObject.SetActive(false);  // the player dies and comes back
        DeathScreenMain::CloseWindows();
        scene.RunSeconds(0.2);
        scene.player.MoveTo(place.WithY(0.1f) - Vector3(6, 0, 0));
        scene.player.gameObject.SetActive(true);
        scene.RunSeconds(0.2);
        crate.GetComponent<NYEvent2025::Airdrop>()->ShowPointer(10);
        EXPECT_TRUE(crate.GetComponent<AirdropPointer>()->_pointer->gameObject.ActiveSelf());
        scene.player.MoveTo(place.WithY(0.1f) + Vector3(1.4f, 0, 0));
        ASSERT_TRUE(scene.RunUntil([&] { return panel->_panel->ActiveSelf(); }));
        const auto& button = twice ? panel->_x2RewardButton : panel->_defaultRewardButton;
        button->OnClick();
        button->OnClick();  // a second tap before the window has closed
        scene.RunFrames(2);
        // The crate holds 10. One plain claim makes 1 + 10 = 11 and one doubled claim 1 + 20 = 21,
        // so a second tap that paid as well would show here.
        EXPECT_EQ(event.Snowballs.Count, twice ? 21 : 11);
        EXPECT_FALSE(held);
        scene.player.MoveTo(place.WithY(0.1f) - Vector3(6, 0, 0));
        scene.RunSeconds(0.2);
    }
}

// The arrow above the crate must be at least 40 pixels high at 1280 x 720, and drawn over everything else.
TEST(SnowballEvent, ACrateIsFoundFromAfar) {
    PlayerScene scene;
    GameObject& crate = Instantiate(*Resources().Load<GameObject>("Prefabs/Events/Airdrop"));
    auto& marker = *crate.GetComponent<AirdropPointer>();
    marker.Show(0);
    for (const float metres : {6.0f, 30.0f, 250.0f}) {
        crate.GetTransform().SetPosition(scene.player.transform.Position() + Vector3(0, 0, metres));
        scene.RunFrames(2);
        const Transform& arrow = *marker._pointer;
        const Camera& eyes = *Camera::Main();
        // Both start beyond what they are looking for, so the first corner replaces them. An arrow
        // without parts would leave a negative height and fail the check below.
        float low = 1e9f, high = 0;
        for (const auto* part : arrow.gameObject.GetComponentsInChildren<MeshRenderer>()) {
            EXPECT_TRUE(part->materials.at(0)->onTop);
            for (const Vector3 corner : {part->GetBounds().Min(), part->GetBounds().Max()}) {
                // The viewport runs from 0 to 1, so the factor turns it into pixels. The 40 asked
                // for are about a eighteenth of the height of the screen.
                const float y = eyes.WorldToViewportPoint(corner).y * 720;
                low = std::min(low, y);
                high = std::max(high, y);
            }
        }
        EXPECT_GE(high - low, 40) << metres;
    }
}

TEST(SnowballEvent, TheArrowIsAboveACrateThatLiesOnItsSide) {
    PlayerScene scene;
    GameObject& crate = Instantiate(*Resources().Load<GameObject>("Prefabs/Events/Airdrop"), {20, 0, 20}, {});
    // Its own up direction now lies flat. An arrow that simply kept its place relative to the
    // crate would end up beside it and point sideways.
    crate.GetTransform().SetRotation(Quaternion::Euler(90, 0, 0));
    auto& marker = *crate.GetComponent<AirdropPointer>();
    marker.Show(0);
    scene.RunFrames(2);
    const Vector3 way = marker._pointer->Position() - crate.GetTransform().Position();
    EXPECT_GT(way.y, 2.5f);
    EXPECT_LT(way.WithY(0).Length(), 0.1f);
    EXPECT_GT(marker._pointer->Up().y, 0.99f);
}

TEST(SnowballEvent, TheArrowComesDownForDriversToo) {
    TestWorld world;
    OpenMap("Flatgrass");
    world.RunRealSeconds(2.5);  // until the player stands on the map
    auto& car = *FindComponent<Trundor::CarController>();
    // The crate is 100 metres from the car, so the arrow hangs high at first. Once the car stands
    // 4 metres away the arrow must be low, which shows that the distance follows the car while the
    // player drives.
    const Vector3 place = car.transform.Position() + Vector3(100, 0, 0);
    GameObject& crate = Instantiate(*Resources().Load<GameObject>("Prefabs/Events/Airdrop"), place, {});
    auto& marker = *crate.GetComponent<AirdropPointer>();
    marker.Show(0);
    ViewController::Instance()->ActivateCar(car);
    world.RunSeconds(0.5);
    EXPECT_GT(marker._pointer->LocalPosition().y, 7);
    car.transform.SetPosition(place + Vector3(-4, 1, 0));
    world.RunSeconds(0.5);
    EXPECT_LT(marker._pointer->LocalPosition().y, 4);
}

TEST(SnowballEvent, ItsScreensComeAndGoWithIt) {
    PlayerScene scene;
    auto* panel = FindComponent<NYEvent2025::NYEventPanel>(true);
    ASSERT_TRUE(panel);
    EXPECT_FALSE(panel->_openPanelButtonContainer->ActiveSelf()) << "the maker's settings are still on their way";
    // Ten years of running time cover the date of the test world, so the clock can stay as it is.
    Platform().remoteSettings.values = {{"NY_EV_START", "01.12.25"}, {"NY_EVENT_DAY", "3650"}};
    GameObject::Create("Event").AddComponent<NYEventHandler>();
    Platform().remoteSettings.Request();
    scene.RunRealSeconds(1);
    ASSERT_TRUE(panel->_openPanelButtonContainer->ActiveSelf());
    panel->_openPanelButton->OnClick();
    EXPECT_TRUE(panel->_panel->ActiveSelf());
    auto& event = *NYEvent2025::NYEventHandler::Instance();
    event.Snowballs.Add(1000);
    // Rewards open in order, so those paid with snowballs are claimed on the way to the first one
    // that costs ads. One ad is watched there, which turns the price from 2 ads into 1 of 2, and
    // the loop ends.
    for (const auto& reward : panel->_getRewardButtons) {
        if (event.rewards->GetRewardData(reward->_index).RewardCostType != NYEvent2025::NYRewardCostType::RV) {
            reward->_button->OnClick();
            continue;
        }
        EXPECT_EQ(reward->_priceText->GetText(), "2 ads");
        reward->_button->OnClick();
        scene.RunRealSeconds(8);
        EXPECT_EQ(reward->_priceText->GetText(), "1/2 ads");
        break;
    }
    // One day from 1 December is long over. The update alone has to close the window and hide its
    // button, as no frame runs before the checks.
    Platform().remoteSettings.values["NY_EVENT_DAY"] = "1";
    Platform().remoteSettings.OnUpdated();
    EXPECT_FALSE(panel->_panel->ActiveSelf());
    EXPECT_FALSE(panel->_openPanelButtonContainer->ActiveSelf());
}

// --- Black Friday ---

TEST(BlackFriday, CountsTheTimeOnMapsOnceAndOnlyWhileItRuns) {
    TestWorld world;
    Time().SetDate(Local(2025, 12, 1, 23, 50));
    auto& event = GameObject::Create("Event").AddComponent<BlackFridayEventHandler>();
    GameObject& map = GameObject::Create("Map");
    auto& sender = map.AddComponent<GameMapEventsSender>();
    map.AddComponent<BlackFriday_PlaytimeCounter>();
    world.RunRealSeconds(30);
    EXPECT_EQ(event.PlayTime, 0) << "the map is still loading";
    // From here on time counts. The 30 seconds before it must not be added later.
    sender.IsMapLoaded = true;
    world.RunRealSeconds(100);
    EXPECT_NEAR(event.PlayTime, 100, 2);
    // The player leaves the game, and the time so far must be stored at that moment, as the game
    // may not come back. The 60 seconds away are not counted, so 100 and the next 50 make 150.
    world.SetFocused(false);
    world.SetPaused(true);
    world.RunRealSeconds(60);
    EXPECT_NEAR(Preferences().GetInt(BlackFridayEventHandler::PlaytimeKey), 100, 2);
    world.SetPaused(false);
    world.SetFocused(true);
    world.RunRealSeconds(50);
    EXPECT_NEAR(event.PlayTime, 150, 3);
    // Leaving the map stores the time too, without a pause of the game.
    map.SetActive(false);
    EXPECT_NEAR(Preferences().GetInt(BlackFridayEventHandler::PlaytimeKey), 150, 3);
    map.SetActive(true);
    // About 240 seconds have passed since 23:50, so 360 are left until midnight. Ten minutes go
    // well past it, and the ten seconds after that must add nothing.
    world.RunRealSeconds(600);  // beyond the end of the event
    const float counted = event.PlayTime;
    world.RunRealSeconds(10);
    EXPECT_EQ(event.PlayTime, counted);
}

TEST(BlackFriday, ItsWindowsGoWithIt) {
    PlayerScene scene;
    Time().SetDate(Local(2025, 12, 1, 23, 59));
    GameObject::Create("Event").AddComponent<BlackFridayEventHandler>();
    auto* panel = FindComponent<UI::BlackFridayRewardsPanel>(true);
    panel->gameObject.SetActive(true);
    // The button appears only while the event runs, so this first proves that there is something
    // to hide later.
    scene.RunRealSeconds(2);
    ASSERT_TRUE(panel->_blackFridayRewardsButton->gameObject.ActiveSelf());
    panel->Show();
    // The popup is opened on top of the panel, as closing only the panel would leave it on the
    // screen.
    panel->OpenRewardPopup(BlackFridayConfig::Instance().RewardsData.front());
    // With the 2 seconds before, 64 have passed since 23:59, so midnight is behind.
    scene.RunRealSeconds(62);
    for (const auto& part : {panel->_content, panel->_rewardPopup->_bg}) EXPECT_FALSE(part->ActiveSelf());
    EXPECT_FALSE(panel->_blackFridayRewardsButton->gameObject.ActiveSelf());
}

TEST(BlackFriday, KnowsOnlyItsOwnRewards) {
    TestWorld world;
    const BlackFridayPersistentData stored{{"Unknown", "BlackFriday_Moth"}};
    // Must be stored before the handler is created, which reads it. An id that is not in the
    // config is not taken over, while a known one beside it is.
    JSONDataService().SaveData(BlackFridayPersistentDataService::DataPath, stored);
    auto& event = GameObject::Create("Event").AddComponent<BlackFridayEventHandler>();
    EXPECT_FALSE(event.IsRewardClaimed("Unknown"));
    EXPECT_TRUE(event.IsRewardClaimed("BlackFriday_Moth"));
    EXPECT_TRUE(event.HasUnclaimedRewards());
    for (const auto& reward : event.Config().RewardsData) event.AddClaimedReward(reward.Id);
    EXPECT_FALSE(event.HasUnclaimedRewards());
}

// --- Announcements ---

TEST(ItemAnnouncement, TellsItsEndOnceToThoseWhoSeeIt) {
    for (const bool sees : {true, false}) {
        TestWorld world;
        // At 12 the end comes within the 65 seconds below. At 13 it was over before the handler
        // existed, so HasEnded is true from the start and nobody is told.
        Time().SetDate(Local(2025, 12, 25, sees ? 12 : 13));
        int ends = 0;
        // Added before the handler is created, so that an end raised while it starts would be
        // counted as well.
        Logic::AnnouncementEvent::ItemAnnouncementEventHandler::OnEventEnd->Add([&] { ++ends; });
        GameObject::Create("Event").AddComponent<Logic::AnnouncementEvent::ItemAnnouncementEventHandler>();
        EXPECT_EQ(Logic::AnnouncementEvent::ItemAnnouncementEventHandler::HasEnded(), !sees);
        world.RunRealSeconds(65);
        EXPECT_EQ(ends, sees ? 1 : 0);
        EXPECT_TRUE(Logic::AnnouncementEvent::ItemAnnouncementEventHandler::HasEnded());
    }
}

TEST(ItemAnnouncement, ItsGiftComesDownOnMapsButNotInRooms) {
    using namespace Logic::AnnouncementEvent;
    for (const bool online : {false, true}) {
        TestWorld world;
        if (online) PlayOnline();
        Time().SetDate(Local(2025, 12, 25, 12));
        GameObject::Create("Event").AddComponent<ItemAnnouncementEventHandler>();
        Instantiate(*Resources().Load<GameObject>("Prefabs/Events/AnnouncementGift"));
        world.RunRealSeconds(1);
        EXPECT_EQ(bool(FindComponent<AnnouncementGift_Map>()), !online);
        // On a map this returns as soon as the gift is in the air. In a room it has to wait out
        // the full 65 seconds to show that none comes.
        EXPECT_EQ(world.RunUntil([] { return FindComponent<ItemAirdrop>() != nullptr; }, 65), !online);
        if (online) continue;
        // The gift must still be falling after 8 seconds, and the mark on the ground must be
        // visible during that time.
        world.RunSeconds(8);
        ASSERT_TRUE(FindComponent<ItemAirdrop>()) << "it is down already";
        const auto* mark = FindComponent<AnnouncementGift_Map>()->_groundEffects->GetComponent<ParticleSystem>();
        EXPECT_FALSE(mark->Particles().empty()) << "nobody sees where it will land";
    }
}

// --- Things of the shop on maps ---

TEST(NewYearSpots, SellAtHalfThePriceAndGoWithTheEvent) {
    PlayerScene scene;
    Time().SetDate(Local(2026, 1, 4, 23, 59));
    GameObject::Create("Event").AddComponent<NYEventHandler2026>();
    GameObject::Create("Coins").AddComponent<CoinsManager>();
    const Ref<GameObject> spots(Instantiate(*Resources().Load<GameObject>("Prefabs/Events/NewYearSpots")));
    scene.RunFrames(2);
    auto* spot = spots->GetComponentInChildren<TimeEvent_Spot>();
    ASSERT_TRUE(spot);
    // Whole coins are halved, so an odd price is rounded down: 75 would become 37.
    const int price = ShopItemsConfig::Instance().GetShopItemData(spot->ShopItemType, spot->Id)->PriceCoins / 2;
    const auto buy = [&] {
        spot->Interact();
        TimeEvent_SpotButton::Instance()->button->_button->OnClick();
        ItemPurchaseConfirmPopup* question = ItemPurchaseConfirmPopup::Instance();
        // The question is not open when the purchase was refused, so its button is pressed only if
        // it shows.
        if (question->_popup->ActiveSelf()) question->_buyButton->OnClick();
        spot->FinishInteraction();
    };
    CoinsManager::ChangeCoins(price - 1);
    buy();
    EXPECT_FALSE(ShopHandler::IsPurchased(spot->Id));
    // Together with the price - 1 from before this makes twice the price. One purchase leaves the
    // price itself, while a second payment would leave 0.
    CoinsManager::ChangeCoins(1 + price);
    buy();
    buy();  // the second purchase does nothing, as the item is sold already
    EXPECT_TRUE(ShopHandler::IsPurchased(spot->Id));
    EXPECT_EQ(*CoinsManager::coins, price);
    const auto worn = SavedSkinsPreset::LoadAll();
    ASSERT_TRUE(worn);
    // What was bought here is also put on: the saved preset names the skin of this item for the
    // Physgun.
    EXPECT_EQ(SavedSkinsPreset::Find(*worn, Skins::SkinCategoryTypes::Physgun),
              ShopItemsConfig::Instance().GetShopItemData(spot->ShopItemType, spot->Id)->SkinId);
    CoinsManager::ChangeCoins(1000);
    // Kept to compare the whole file, so that a change to a skin of another kind would be noticed
    // too.
    const auto before = Files::Read(Skins::SkinsSettingsFilePath());
    const auto all = spots->GetComponentsInChildren<TimeEvent_Spot>();
    spot = *std::ranges::find(all, ShopItemType::Character, [](auto* each) { return each->ShopItemType; });
    buy();
    EXPECT_TRUE(ShopHandler::IsPurchased(spot->Id));
    EXPECT_EQ(Files::Read(Skins::SkinsSettingsFilePath()), before) << "nobody is put on";
    // Left open on purpose, without FinishInteraction. When the event ends a minute later, the
    // button must go along with the spot it belongs to.
    spot = *std::ranges::find(all, true, [](auto* each) { return each->IsAdItem; });
    spot->Interact();
    const Ref<ButtonUI> button = TimeEvent_SpotButton::Instance()->button;
    scene.RunRealSeconds(62);
    EXPECT_FALSE(spots);
    EXPECT_FALSE(button);
}

TEST(NewYearSpots, TheirPricesStandOnBoards) {
    TestWorld world;
    GameObject& spots = Instantiate(*Resources().Load<GameObject>("Prefabs/Events/NewYearSpots"));
    const auto models = spots.GetComponentsInChildren<MeshRenderer>(true);
    for (const WorldText* text : spots.GetComponentsInChildren<WorldText>(true)) {
        // Forward points from the letters into the board. A point 6 centimetres behind them must
        // lie within the bounds of some model.
        const Vector3 behind = text->transform.Position() + text->transform.Forward() * 0.06f;
        EXPECT_TRUE(
            std::ranges::any_of(models, [&](const MeshRenderer* each) { return each->GetBounds().Contains(behind); }))
            << text->Name() << ": white letters are lost before snow";
    }
}

// --- What the events give ---

// Every reward exists, and every item that must be earned can be earned.
TEST(Events, RewardsAreSkinsOrThingsOfTheCatalogue) {
    TestWorld world;
    const auto earned = Resources().Load<EarnedItems>("Configs/EarnedItems");
    std::set<std::string> given;
    for (const auto& reward : NYEvent2025::NYEventConfig::Instance().EventRewardsData) {
        EXPECT_NE(reward.RewardCostType, NYEvent2025::NYRewardCostType::None) << reward.RewardName;
        // Insert reports false for an id that is already there. The set is shared by both events,
        // so an id given by both fails as well.
        EXPECT_TRUE(given.insert(reward.RewardId).second) << reward.RewardId;
    }
    for (const auto& reward : BlackFridayConfig::Instance().RewardsData) {
        EXPECT_GT(reward.PlayTime, 0) << reward.Id;
        EXPECT_TRUE(given.insert(reward.Id).second) << reward.Id;
    }
    // These three are neither in the list of New Year rewards nor taken from the skins, so they
    // are named here.
    std::set<std::string> known{"Winter", "Coins_1", "Coins_2"};
    known.insert(earned->newYearRewards.begin(), earned->newYearRewards.end());
    for (const auto& category : Skins::Instance().skinCategories)
        for (const auto& skin : category.skins)
            if (skin.IsReward()) known.insert(skin.RerwardId);
    // Compares both ways: a reward that nothing knows fails, and so does an earned item that no
    // event gives.
    EXPECT_EQ(given, known);
    for (const auto& announced : Logic::AnnouncementEvent::ItemAnnouncementConfig::Instance().ItemsAnnouncementData)
        EXPECT_EQ(announced.ObjectsIds, earned->announcement);
}

}  // namespace
}  // namespace game
