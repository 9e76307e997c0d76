#include <gtest/gtest.h>

#include "boot/Services.h"
#include "content/SaveManager.h"
#include "core/Analytics.h"
#include "core/Layers.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/platform/Platform.h"
#include "game/world/OpenMap.h"
#include "online/lobby/GameMode.h"
#include "online/play/Map.h"
#include "online/session/NetCore.h"
#include "services/AF_EventsHandler.h"
#include "services/AnalticsManager.h"
#include "services/AnalyticsConstants.h"
#include "services/AppTelemetryActivator.h"
#include "services/ButtonPressTracker.h"
#include "services/CloudAnalyticManager.h"
#include "services/ConsentFlowManager.h"
#include "services/GameMapEventsSender.h"
#include "services/GlobalStates.h"
#include "services/LocalNotifications.h"
#include "services/UserFirstStepsTracker.h"
#include "support/TestWorld.h"

using namespace engine;
using namespace game;

namespace {

const std::string defaults = R"("total_playtime_min":0,"total_playtime_sec":0,"days_in_game":1,"session_number":1,)"
                             R"("total_playtime_offline_sec":0,"total_playtime_offline_min":0,)"
                             R"("total_playtime_online_sec":0,"total_playtime_online_min":0)";

std::string WithDefaults(const std::string& more = "") {
    return "{" + defaults + (more.empty() ? "" : "," + more) + "}";
}

}  // namespace

TEST(Reports, GoOutUnderTheirNamesWithTheirParameters) {
    using A = AnalticsManager;
    using Way = A::MultGameStartWay;
    TestWorld world;
    GlobalStates::CURRENT_MAP = "Flatgrass";
    const struct {
        std::function<void()> report;
        const char* event;
        std::string json;
    } rows[] = {
        {[] { A::SendEvent("ftue_age_9"); }, "ftue_age_9", ""},
        {[] { A::SendEvent("status", "started"); }, "status", R"({"started":""})"},
        {[] { A::SendEvent("map_playtime", "Hotel", "3"); }, "map_playtime", R"({"Hotel":"3"})"},
        {[] { A::InterAnalitic(); }, "inter_watched", R"({"Flatgrass":"None"})"},
        {[] { A::RewardAnalitic("Respawn", "bazooka"); }, "reward_watched",
         R"({"Flatgrass":{"place":"Respawn_bazooka"}})"},
        {[] { A::ModesPlaytime("single_play", 4); }, "modes_playtime", R"({"single_play":4})"},
        {[] { A::Banner(); }, "bn_viewed", ""},
        {[] { A::MapStarted("Hotel"); }, "map_started", R"({"map_":"Hotel"})"},
        {[] { A::MapStarted("Hotel", 2); }, "map_started", WithDefaults(R"("name":"Hotel","starts":2)")},
        {[] { A::PvpArenaStartedFirstTime(); }, "pvp_arena_button", R"({"click":"first_time"})"},
        {[] { A::Cloud("opened"); }, "Cloud", R"({"cloud_":"opened"})"},
        {[] { A::OnRedeemCodeApply("X1"); }, "redeem_code_reward", R"({"X1":"None"})"},
        {[] { A::Editors("opened"); }, "Editors", R"({"editors":"opened"})"},
        {[] { A::UserFirstSteps(UserFirstStepsTracker::StepType::Step_2_SpawnMob); }, "user_first_steps",
         R"({"Step_2_SpawnMob":"None"})"},
        {[] { A::Saves("Load"); }, "Save menu: ", R"({"Load":"pressed"})"},
        {[] { A::ModEditor("Save weapon"); }, "Mod Editor: ", R"({"Save weapon":"pressed"})"},
        {[] { A::Shop("Ship"); }, "Shop: ", R"({"Ship":" downloaded"})"},
        {[] { A::AdsWindowOpened(); }, "ads_window_opened", WithDefaults()},
        {[] { A::AdsWindowClickAd(); }, "ads_window_click_ad", WithDefaults()},
        {[] { A::SendSelectBlackHoleGun(); }, "SelectBlackHoleGun", WithDefaults()},
        {[] { A::SendUsePortalGun(); }, "UsePortalGun", WithDefaults()},
        {[] { A::MultiplayerLobbyOpen(); }, "lobby_open", WithDefaults()},
        {[] { A::PlayOnlineClick(); }, "play_online_click", WithDefaults()},
        {[] { A::MultiplayerLobbySearch(GameMode::Soccer); }, "lobby_search", WithDefaults(R"("game_type":"Soccer")")},
        {[] { A::MultiplayerServerListOpen(GameMode::Soccer); }, "servers_list_open",
         WithDefaults(R"("filter":"Soccer")")},
        {[] { A::MultiplayerServerListOpen(); }, "servers_list_open", WithDefaults(R"("filter":"None")")},
        {[] { A::MultiplayerCreateServerOpen(); }, "create_server_open", WithDefaults()},
        {[] { A::MultiplayerCreateServerStart("Mine", true, GameMode::Soccer, "Stadium"); }, "create_server_start",
         WithDefaults(R"("server_name":"Mine","private":true,"game_type":"Soccer","map":"Stadium")")},
        {[] { A::MultiplayerGameStart(GameMode::Soccer, Way::Server, 3, false, "Mine", "Stadium"); },
         "multiplayer_game_start",
         WithDefaults(R"("game_type":"Soccer","way":"Server","server_members_count":3,"private":false,)"
                      R"("server_name":"Mine","map":"Stadium")")},
        {[] { A::MultiplayerRpGameStart(); }, "role_play_game_start", WithDefaults()},
        {[] { A::MultiplayerAction(); }, "multiplayer_action", WithDefaults()},
        {[] { A::MultiplayerCodeJoin(true); }, "multiplayer_code_join", R"({"success":"None"})"},
        {[] { A::MultiplayerCodeJoin(false); }, "multiplayer_code_join", R"({"failure":"None"})"},
        {[] { A::MultiplayerMapSelected(" "); }, nullptr, ""},
        {[] { A::MultiplayerMapSelected("Hotel"); }, "multiplayer_map_selected", R"({"Hotel":"None"})"},
        {[] { A::MultiplayerLowestFPS(GameMode::Soccer, "Stadium", 3, "Barrel", "Mine"); }, "lowest_fps",
         WithDefaults(R"("server_name":"Mine","game_type":"Soccer","map":"Stadium","server_members_count":3,)"
                      R"("popular_object":"Barrel")")},
        {[] { A::MultiplayerHighestPING(GameMode::Soccer, "Stadium", 3, "Mine"); }, "highest_ping",
         WithDefaults(R"("server_name":"Mine","game_type":"Soccer","map":"Stadium","server_members_count":3)")},
        {[] { A::MultiplayerLimitReached(GameMode::Soccer, "Stadium", 3, "host"); }, "limit_reached",
         WithDefaults(
             R"("game_type":"Soccer","map":"Stadium","server_members_count":3,"host_apptelemetry_id":"host")")},
        {[] { A::MultiplayerObjectSpawned("Barrel", GameMode::Soccer, Way::Search, 3, false, "Mine", "Stadium"); },
         "object_spawned",
         WithDefaults(R"("object_name":"Barrel","game_type":"Soccer","way":"Search","server_members_count":3,)"
                      R"("private":false,"server_name":"Mine","map":"Stadium")")},
        {[] { A::MultiplayerSelectGameType(true); }, "select_game_type", R"({"offline":"None"})"},
        {[] { A::MultiplayerSelectGameType(false); }, "select_game_type", R"({"online":"None"})"},
        {[] { A::MultiplayerGamePlaytime(70); }, "game_playtime", R"({"offline":70})"},
        {[] { A::RpRoleSelected("Police"); }, "role_selected", R"({"selected":"Police"})"},
        {[] { A::OnLocalNotificationsClick("day_1_retention"); }, "notifications_local_click",
         R"({"day_1_retention":"None"})"},
        {[] { A::OnLocalNotificationsStatus(true); }, "notifications_local_status", R"({"allowed":"None"})"},
        {[] { A::OnLocalNotificationsStatus(false); }, "notifications_local_status", R"({"declined":"None"})"},
        {[] { A::MapClosed("Hotel", 3); }, nullptr, ""},
        {[] { A::KelvaryMenuButtonPressed("Weapons"); }, nullptr, ""},
        {[] { A::TotalPlaytime(3); }, nullptr, ""},
    };
    const auto& sent = AppTelemetryActivator::Service().Reports();
    for (const auto& row : rows) {
        const size_t before = sent.size();
        row.report();
        ASSERT_EQ(sent.size() - before, row.event ? 1u : 0u) << (row.event ? row.event : "what is not reported");
        if (!row.event) continue;
        EXPECT_EQ(sent.back().event, row.event);
        EXPECT_EQ(sent.back().json, row.json) << row.event;
    }
}

// The services that evaluate the reports know them by these names, so even the odd ones stay.
TEST(Reports, FirstStepsKeepTheirNames) {
    using Names = AnalyticsConstants;
    const std::pair<std::string_view, std::string_view> rows[] = {
        {Names::KICK, "ftue_kick"},
        {Names::JUMP, "ftue_up"},
        {Names::GUN_PICKED_UP, "ftue_gun_up"},
        {Names::KELVARY_SELECTED, "ftue_main_menu_kelvary_selected"},
        {Names::MENU_SELECTED_MY_CONTENT, "ftue_menu_selected_MyContent"},
        {Names::MY_CONTENT_SPAWNED, "ftue_MyContent_spawned"},
        {Names::MENU_LOOK_SENSITIVITY_SELECTED, "ftue_menu_Look sensitivity_selected"},
        {Names::LOADING_MODE_SCREEN_COMPLETED, "ftue_loading_Mode_screen_completed"},
        {Names::PLAYER_AGE, "ftue_age_"}};
    for (const auto& [name, expected] : rows) EXPECT_EQ(name, expected);
}

TEST(Reports, TimeOfPlayIsCountedByTheKindOfPlay) {
    TestWorld world;
    GameObject::Create("Net").AddComponent<TarnwickOnline::NetCore>();
    GameObject::Create("Analytics").AddComponent<AnalticsManager>();
    AnalyticsSink& sink = AppTelemetryActivator::Service();
    world.RunSeconds(61.5);
    EXPECT_EQ(sink.Count("modes_playtime"), 2) << "at the start and after a minute";
    TarnwickOnline::NetCore::ChangeGameType(TarnwickOnline::NetCore::GameStatusType::Online);
    EXPECT_EQ(sink.Reports().back().json, R"({"multiplayer":0})");
    world.RunSeconds(10);
    using PellionCOnline::Analytics::Analytics;
    EXPECT_NEAR(Analytics::TotalPlaytTimeOfflineSec(), 62, 1);
    EXPECT_NEAR(Analytics::TotalPlaytTimeOnlineSec(), 10, 1);
    EXPECT_NEAR(Analytics::TotalPlaytimeSec(), 72, 2);
    GameObject& map = GameObject::Create("Map");
    map.AddComponent<TarnwickOnline::Map>();
    world.RunRealSeconds(10.5);
    Destroy(map);
    world.RunFrames(2);
    EXPECT_EQ(sink.Reports().back().json, R"({"online":10})");
}

TEST(Reports, MilestonesCountAnewAtEachStartButGoOnWhereTheyWere) {
    TestWorld keeper;
    const auto folder = Files::Root() / "player";
    std::string sent;
    for (int start = 0; start < 2; ++start) {
        TestWorld run(folder);
        auto& manager = GameObject::Create("Cloud").AddComponent<CloudAnalyticManager>();
        manager.Events = {{"items_spawned", {1, 5}}};
        for (int i = 0; i < 5; ++i) CloudAnalyticManager::TryTriggerEvent("items_spawned");
        for (const char* map : {"A", "A", "B", "A"}) CloudAnalyticManager::TryTriggerMapsEvent(map);
        for (const auto& report : Platform().Analytics("cloud").Reports()) sent += report.event + " ";
        sent += "| ";
        Preferences().Save();
    }
    EXPECT_EQ(sent, "items_spawned_x1 items_spawned_x5 two_maps_opened | | ");
}

TEST(Reports, PlayersWhoStayAreCountedByDaysAndAds) {
    TestWorld keeper;
    const auto folder = Files::Root() / "player";
    std::string sent;
    for (const double days : {0.0, 2.05, 2.1, 3.2}) {
        TestWorld world(folder);
        Time().SetDate(Time().UtcDate().AddDays(days));
        GameObject::Create("Attribution").AddComponent<AF_EventsHandler>();
        for (const auto& report : AF_EventsHandler::Service().Reports()) sent += report.event + " ";
        sent += "| ";
        Preferences().Save();
    }
    EXPECT_EQ(sent, "| app_open_day_3 | | | ");

    TestWorld world(folder);
    Preferences().SetText("FirstSessionDate", "01.06.2026 vorm.");  // as an older version wrote it
    auto& handler = GameObject::Create("Attribution").AddComponent<AF_EventsHandler>();
    EXPECT_EQ(handler.GetCurrentSessionDay(), 1);
    for (int i = 0; i < 7; ++i) Platform().ads.OnRewarded(AdFormat::Rewarded);
    for (int i = 0; i < 2; ++i) Platform().ads.OnHidden(AdFormat::Interstitial);
    EXPECT_EQ(AF_EventsHandler::Service().Count("rv_watched_6"), 1);
    EXPECT_EQ(AF_EventsHandler::Service().Count("int_viewed_1"), 1);
}

TEST(Reports, WhatAnAdEarnsGoesToBothServices) {
    TestWorld world;
    GlobalStates::CURRENT_MAP = "Hotel";
    GameObject::Create("Consent").AddComponent<ConsentFlowManager>();
    world.RunRealSeconds(1.5);
    EXPECT_TRUE(Platform().ads.consent);
    Platform().ads.OnRevenuePaid({.unit = "rewarded", .revenue = 0.25});
    const auto& report = Platform().Analytics("cloud").Reports().back();
    EXPECT_EQ(report.event, "ad_impression");
    EXPECT_EQ(GeneralJson::Write(report.parameters),
              R"({"ad_platform":"mediation","ad_source":"Local","ad_unit_name":"rewarded","ad_format":"Rewarded",)"
              R"("ad_source_place":"Hotel","value":0.25,"currency":"USD"})");
    EXPECT_EQ(AF_EventsHandler::Service().Count("ad_revenue"), 1);
}

TEST(Reports, EachStretchOnAMapCountsOnce) {
    TestWorld world;
    GlobalStates::CURRENT_MAP = "Hotel";
    auto& sender = GameObject::Create("Sender").AddComponent<GameMapEventsSender>();
    world.RunRealSeconds(70);
    world.SetFocused(false);
    world.SetPaused(true);
    world.RunRealSeconds(500);
    world.SetPaused(false);
    world.SetFocused(true);
    world.RunRealSeconds(20);
    Destroy(sender.gameObject);
    world.RunFrames(2);
    EXPECT_NEAR(Preferences().GetInt("MapPlaytime_Hotel"), 90, 1);
    EXPECT_EQ(AppTelemetryActivator::Service().Count("map_playtime"), 1);
    EXPECT_EQ(AppTelemetryActivator::Service().Reports().back().json, R"({"Hotel":"1"})");
}

// The player opens a saved map while he plays another one.
TEST(Reports, TimeCountsForTheMapOnWhichItWasPlayed) {
    TestWorld world;
    SetUpCollisionLayers();
    StartServices();
    OpenMap("Flatgrass");
    world.RunRealSeconds(20);
    SaveData saved;
    saved.mapName = "Backfloors";
    SaveManager& saves = *SaveManager::Instance();
    saves.StartRoutine(saves.LoadSavedContent(saved));
    ASSERT_TRUE(world.RunUntil([] { return GetScenes().Find("Backfloors") && !*SaveManager::isLoading; }, 30));
    world.RunRealSeconds(10);
    GetScenes().LoadNow("MainMenu");
    EXPECT_NEAR(Preferences().GetInt("MapPlaytime_Flatgrass"), 20, 2);
    EXPECT_NEAR(Preferences().GetInt("MapPlaytime_Backfloors"), 10, 4);
}

TEST(LocalNotifications, RemindOnceADayAfterTheFirstStart) {
    TestWorld world;
    Platform().notifications.launchedBy.emplace().channel = "default_channel";
    LocalNotifications::Initialize();
    EXPECT_TRUE(Preferences().Has("FirstLaunchTime"));
    LocalNotifications::Initialize();
    ASSERT_EQ(Platform().notifications.Scheduled().size(), 1u);
    EXPECT_EQ(Platform().notifications.Scheduled()[0].when - Time().LocalDate(), 86400);
    Platform().device.permissions["notifications"] = Permission::Denied;
    LocalNotifications::CheckNotificationPermission();
    LocalNotifications::CheckNotificationPermission();
    world.RunFrames(5);
    // Made later than the reports, which must wait for it.
    GameObject::Create("Analytics").AddComponent<AnalticsManager>();
    world.RunFrames(5);
    AnalyticsSink& sink = AppTelemetryActivator::Service();
    EXPECT_EQ(sink.Count("notifications_local_click"), 2);
    EXPECT_EQ(sink.Count("notifications_local_status"), 1);
}
