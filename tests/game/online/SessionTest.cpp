#include <enet/enet.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "catalogue/InteractableGravyObject.h"
#include "core/Saves.h"
#include "engine/base/UniqueRandom.h"
#include "engine/data/Preferences.h"
#include "engine/net/Endpoint.h"
#include "engine/net/Protocol.h"
#include "engine/ui/Canvas.h"
#include "online/lobby/MultiplayerWindow.h"
#include "online/session/NetCore.h"
#include "online/session/NetLimits.h"
#include "online/session/NetPlayer.h"
#include "online/session/RegionDropdownView.h"
#include "online/session/bl_RuntimeSettingsProfile.h"
#include "online/session/settings/bl_PostProcessEffects.h"
#include "online/session/settings/bl_RuntimeSettings.h"
#include "online/session/settings/bl_SingleSettingsBinding.h"
#include "online/session/settings/bl_SingleSettingsSlider.h"
#include "support/TestRoom.h"

namespace game::TarnwickOnline {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

room_server::Settings WithRegions() {
    room_server::Settings settings;
    settings.region = "us";
    settings.otherRegions = {{"eu", "", -1}, {"jp", "127.0.0.1:0", -1}};  // the last one is out of reach
    return settings;
}

// Players who begin in the main menu, and go online from there.
class Session : public TestRoom {
public:
    explicit Session(int players) : TestRoom(players, WithRegions()) {
        for (int player = 0; player < players; ++player) {
            auto as = As(player);
            UniqueRandom().SetSeed(uint64_t(player) + 1);
            Preferences().SetInt("AgePopup_AgeSaved", 1);
            GameObject::Create("NetCore").AddComponent<NetCore>();
            GetScenes().LoadNow("MainMenu");
        }
        RunSeconds(0.1);
    }

    void Ask(int player, const std::function<void(NetCore&)>& ask) {
        auto as = As(player);
        ask(*NetCore::Instance());
    }
    void GoOnline(int player) {
        auto as = As(player);
        NetCore::ChangeGameType(NetCore::GameStatusType::Online);
        bool isThere = false;
        NetCore::Instance()->Connect([&] { isThere = true; }, [this, player](auto& rooms) { listed[player] = rooms; });
        EXPECT_TRUE(RunUntil([&] { return isThere; }));
    }
    // Returns whether the player has entered a room.
    bool Enter(int player, const std::function<void(NetCore&, std::function<void()>)>& ask) {
        bool isIn = false;
        {
            auto as = As(player);
            ask(*NetCore::Instance(), [&] { isIn = true; });
        }
        Settle();
        EXPECT_EQ(isIn, Client(player).InRoom());
        return isIn;
    }
    bool Join(int player, const std::string& name, const std::string& password = {}) {
        return Enter(player, [&](NetCore& core, auto joined) { core.JoinRoom(name, joined, password); });
    }
    bool Create(int player, const ServerRoomInfo& room) {
        return Enter(player, [&](NetCore& core, auto joined) { core.CreateRoom(room, joined); });
    }
    // Opens the map of a room, as the way into a match does.
    void OpenMap(int player) {
        auto as = As(player);
        Realtime().LoadScene("Flatgrass");
        RunSeconds(0.2);
        ASSERT_EQ(GetScenes().Active().Name(), "Flatgrass");
    }
    // Closes the error window of the main menu and returns its text; empty when there is no such window.
    std::string Problem(int player) {
        auto as = As(player);
        RunSeconds(0.5);
        if (GetScenes().Active().Name() != "MainMenu") return "not in the menu";
        if (!FindTapPoint("ConnectionErrorButton")) return "";
        const std::string text = MultiplayerWindow::Instance()->connectionErrorText->GetText();
        MultiplayerWindow::Instance()->HideAllPopups();
        return text;
    }
    // Stops the server until all clients have noticed, and then opens it at another address.
    void RestartServer() {
        Server().Stop();
        for (int frame = 0; frame < 10; ++frame)
            for (int player = 0; player < Players(); ++player) (*this)[player].Step(0.02);
        Server().Open();
        for (int player = 0; player < Players(); ++player) Client(player).settings.server = Address();
    }

    std::map<int, std::vector<ServerRoomInfo>> listed;
};

const ServerRoomInfo meadow{.Name = "meadow", .Mode = GameMode::KelvaryMod, .MapName = "Flatgrass", .MaxUsersCount = 2};

// A server sends games away that speak another version of the protocol.
TEST(Session, TellsWhoIsSentAwayThatTheVersionsMayDiffer) {
    Session room(1);
    ENetAddress address{htonl(INADDR_LOOPBACK), 0};
    ENetHost* newer = engine::OpenEndpoint(&address, 1);
    ASSERT_TRUE(newer);
    auto as = room.As(0);
    Realtime().settings.server = "127.0.0.1:" + std::to_string(newer->address.port);
    NetCore::ChangeGameType(NetCore::GameStatusType::Online);
    NetCore::Instance()->Connect([] {}, {});
    EXPECT_TRUE(room.RunUntil([&] {
        ENetEvent event;
        while (enet_host_service(newer, &event, 0) > 0)
            if (event.type == ENET_EVENT_TYPE_CONNECT)
                enet_peer_disconnect(event.peer, engine::protocol::closedByServer);
        return !NetCore::Instance()->LastConnectionError.empty();
    }));
    EXPECT_THAT(room.Problem(0), testing::HasSubstr("same version"));
    enet_host_destroy(newer);
}

TEST(Session, LeadsIntoRoomsThatKeepTheirPasswordToThemselves) {
    Session room(4);
    for (int player : {0, 1, 2, 3}) room.GoOnline(player);
    room.Ask(1, [](NetCore& core) { core.JoinLobby(); });
    ServerRoomInfo secret = meadow;
    secret.Password = "sesame";
    ASSERT_TRUE(room.Create(0, secret));
    room.RunSeconds(1.5);
    ASSERT_EQ(room.listed[1].size(), 1u);
    const ServerRoomInfo& found = room.listed[1][0];
    EXPECT_EQ(found.Mode, GameMode::KelvaryMod);
    EXPECT_EQ(found.MapName + found.Password, "Flatgrass*");
    EXPECT_EQ(found.MaxUsersCount, 2);
    for (auto& [key, value] : room.Client(0).CurrentRoom()->Properties()) EXPECT_NE(value, Value("sesame"));

    EXPECT_FALSE(room.Join(1, "meadow"));
    EXPECT_EQ(room.Problem(1), "The password is wrong.");
    EXPECT_TRUE(room.Join(1, "meadow", "sesame"));
    {
        auto as = room.As(1);
        EXPECT_EQ(NetCore::LastSelectedRoom().Mode, GameMode::KelvaryMod);
        EXPECT_EQ(NetCore::LastSelectedRoom().CurrentUsersCount, 2);
    }
    EXPECT_FALSE(room.Join(2, "meadow", "sesame"));
    EXPECT_EQ(room.Problem(2), "This room is full.");
    EXPECT_FALSE(room.Join(2, "nowhere"));
    EXPECT_EQ(room.Problem(2), "This room is closed.");
    EXPECT_FALSE(room.Create(2, meadow));
    EXPECT_EQ(room.Problem(2), "There is already a room with this name.");

    // Two players who want the same new room at the same moment meet in it.
    int arrived = 0;
    for (int player : {2, 3}) {
        auto as = room.As(player);
        NetCore::Instance()->JoinOrCreateRoom({.Name = "pitch", .MapName = "SoccerPlay", .MaxUsersCount = 1},
                                              [&] { ++arrived; });
    }
    ASSERT_TRUE(room.RunUntil([&] { return arrived == 2; }, 10));
    EXPECT_EQ(room.Client(3).CurrentRoom()->Get<std::string>("GameMode"), "Soccer");
    EXPECT_EQ(room.Client(3).CurrentRoom()->Capacity(), 10);
}

TEST(Session, ListsPublicRoomsAsTheyAreNow) {
    TestWorld world;
    NetCore& core = GameObject::Create("NetCore").AddComponent<NetCore>();
    std::vector<std::vector<std::string>> lists;
    core._onRoomsListUpdated = [&](auto& rooms) {
        lists.emplace_back();
        for (auto& room : rooms) lists.back().push_back(room.Name);
    };
    core.OnRoomList({});
    core.OnRoomList({{.name = "a", .properties = {}},
                     {.name = "b", .properties = {{"RoomKind", "PrivateLobby"}}},
                     {.name = "c", .properties = {{"InviteCode", " 12345 "}}},
                     {.name = "12345", .properties = {{"HostName", "Ann"}}},
                     {.name = "1234", .properties = {{"HostName", "Ann"}}},
                     {.name = "23456", .properties = {{"HostName", " "}}}});
    EXPECT_EQ(core.RoomCache["a"].Mode, GameMode::FreeMode);
    core.OnRoomList(
        {{.name = "a", .removed = true, .properties = {}}, {.name = "1234", .properties = {{"InviteCode", "54321"}}}});
    core.OnRoomList({{.name = "gone already", .removed = true, .properties = {}}});
    core.OnJoinedLobby();  // again: the whole list follows
    core.OnRoomList({{.name = "new", .properties = {}}});
    core.OnRoomList({});
    EXPECT_THAT(lists,
                ElementsAre(ElementsAre("1234", "23456", "a"), ElementsAre("23456"), ElementsAre("new"), IsEmpty()));
}

TEST(Session, EndsInTheMainMenuWhateverHappens) {
    using Type = NetCore::GameStatusType;
    Session room(3);
    const auto type = [&](int player) {
        auto as = room.As(player);
        return NetCore::GameType();
    };
    // The player leaves by his own wish: from the map, and while he is on his way into the room.
    room.GoOnline(0);
    ASSERT_TRUE(room.Create(0, meadow));
    room.OpenMap(0);
    {
        auto as = room.As(0);
        NetCore::Instance()->ExitOnlineSessionToMainMenu();
        NetCore::Instance()->ExitOnlineSessionToMainMenu();
        EXPECT_EQ(GetScenes().Active().Name(), "Flatgrass") << "the room is left first";
    }
    EXPECT_EQ(room.Problem(0), "");
    EXPECT_EQ(type(0), Type::Offline);
    EXPECT_TRUE(room.Client(0).InLobby());
    room.GoOnline(0);
    {
        auto as = room.As(0);
        NetCore::Instance()->CreateRoom(meadow, [] { FAIL() << "he is gone"; });
        room.Step();
        NetCore::Instance()->ExitOnlineSessionToMainMenu();
    }
    EXPECT_EQ(room.Problem(0), "");
    EXPECT_EQ(type(0), Type::Offline);
    EXPECT_FALSE(room.Client(0).InRoom());
    // The player does not wait for a server that is silent.
    room.Client(0).Disconnect();
    room.Settle();
    room.Client(0).settings.server = "127.0.0.1:1";
    room.Ask(0, [](NetCore& core) {
        NetCore::ChangeGameType(Type::Online);
        core.Connect([] {}, {});
        core.ExitOnlineSessionToMainMenu();
    });
    EXPECT_EQ(type(0), Type::Offline);
    EXPECT_EQ(room.Problem(0), "");
    room.Client(0).settings.server = room.Address();

    // The server stops while one player plays, one loads the map, and one looks at the list of rooms.
    for (int player : {0, 1, 2}) room.GoOnline(player);
    ASSERT_TRUE(room.Create(0, meadow));
    ASSERT_TRUE(room.Join(1, "meadow"));
    room.OpenMap(0);
    {
        auto as = room.As(1);
        Realtime().LoadScene("Flatgrass");
    }
    room.RestartServer();
    for (int player : {0, 1, 2}) {
        EXPECT_EQ(room.Problem(player), "The connection to the room server is lost.") << player;
        EXPECT_EQ(type(player), Type::Offline) << player;
        EXPECT_FALSE(room.Client(player).IsQueuePaused());
    }
    // Afterwards a player enters the next room, and then plays a map alone.
    room.GoOnline(1);
    ASSERT_TRUE(room.Create(1, meadow));
    room.OpenMap(1);
    {
        auto as = room.As(1);
        GetScenes().LoadNow("MainGameplay", SceneMode::Added);
        EXPECT_EQ(NetCore::GameType(), Type::Offline);
    }
    room.Settle();
    EXPECT_FALSE(room.Client(1).IsConnected());
    // The player changes his mind while he is leaving.
    room.GoOnline(0);
    ASSERT_TRUE(room.Create(0, meadow));
    room.Ask(0, [](NetCore& core) { core.RequestDisconnect(); });
    room.GoOnline(0);
    EXPECT_TRUE(room.Client(0).IsOnMaster());
}

TEST(Session, TakesAnotherUserIdWhenSomebodyHasDrawnTheSame) {
    Session room(2);
    for (int player : {0, 1}) {
        auto as = room.As(player);
        UniqueRandom().SetSeed(7);
    }
    room.GoOnline(0);
    room.GoOnline(1);
    EXPECT_NE(room.Client(0).Me().UserId(), room.Client(1).Me().UserId());
}

TEST(SpawnLimits, CountEachKindAndAreLiftedInRooms) {
    TestWorld world;
    GameObject::Create("NetCore").AddComponent<NetCore>();
    std::vector<GameObject*> props;
    const auto place = [&](int count) {
        for (; count > 0; --count) {
            props.push_back(&GameObject::Create("Prop"));
            props.back()->AddComponent<game::InteractableGravyObject>();
            NetLimits::AddSpawnObjectToLimits(*props.back());
        }
    };
    NetLimits::AddSpawnObjectToLimits(GameObject::Create("Nothing to take"));
    place(29);
    EXPECT_FALSE(NetLimits::PropsReachLimit());
    place(1);
    EXPECT_TRUE(NetLimits::PropsReachLimit());
    NetCore::LastSelectedRoom().Mode = GameMode::BuildBattle;
    EXPECT_FALSE(NetLimits::PropsReachLimit());
    place(70);
    EXPECT_TRUE(NetLimits::CheckReachLimits());
    Destroy(*props.front());
    world.RunFrames(1);
    EXPECT_EQ(NetLimits::CurrentPropsCount(), 99);

    NetCore::LastSelectedRoom().Mode = GameMode::RolePlay;
    EXPECT_EQ(NetLimits::MAX_VEHICLES_COUNT(), 1) << "without a role";
    auto& player = GameObject::Create("Player").AddComponent<NetPlayer>();
    player.Role.emplace();
    player.Role->spawnLimites = {{{ChapterType::Vehicles}, 2}};
    EXPECT_EQ(NetLimits::MAX_VEHICLES_COUNT(), 2);
    EXPECT_EQ(NetLimits::MAX_ACTORS_COUNT(), 1);

    place(400);
    NetCore::ChangeGameType(NetCore::GameStatusType::Online);
    EXPECT_FALSE(NetLimits::PropsReachLimit() || NetLimits::CheckReachLimits());
}

TEST(Regions, AreChosenFromAListWithTheirPings) {
    Session room(1);
    auto as = room.As(0);
    auto selector = [&]() -> RealtimeRegionSelector& { return *FindComponent<RealtimeRegionSelector>(); };
    DropDown& list = RegionDropdownView::Build(MultiplayerWindow::Instance()->gameObject);
    EXPECT_EQ(list.Options()[0], "US | <color=#B3B3B3>--ms</color>");
    room.GoOnline(0);
    ASSERT_TRUE(room.RunUntil([&] { return selector().GetRegionByRealtimeCode("EU")->PingMs >= 0; }));
    EXPECT_EQ(selector().GetRegionByRealtimeCode("jp")->PingMs, -1);

    NetCore::Instance()->JoinLobby();
    NetCore::Instance()->RoomCache["of the old region"] = {};
    list.SetValue(2);
    room.Settle();
    EXPECT_EQ(Realtime().CurrentRegion(), "eu");
    EXPECT_TRUE(Realtime().InLobby());
    EXPECT_TRUE(NetCore::Instance()->RoomCache.empty());
    EXPECT_EQ(room.Problem(0), "");

    list.SetValue(5);  // Australia: no server offers it
    ASSERT_TRUE(room.RunUntil([] { return Realtime().CurrentRegion() == "eu" && Realtime().InLobby(); }));
    EXPECT_EQ(room.Problem(0), "That region is out of reach.");
    EXPECT_EQ(list.Value(), 2);
    EXPECT_EQ(RealtimeRegionSelector::GetSavedOrDefaultRealtimeCode(), "eu");

    list.SetValue(4);  // Japan
    ASSERT_TRUE(room.RunUntil([] { return Realtime().CurrentRegion() == "eu" && Realtime().InLobby(); }, 60));
    EXPECT_EQ(room.Problem(0), "That region is out of reach.");
    EXPECT_EQ(list.Value(), 2);
    EXPECT_EQ(RealtimeRegionSelector::GetSavedOrDefaultRealtimeCode(), "eu");

    selector().SelectRegion("atlantis");
    EXPECT_EQ(selector().SelectedRegion()->DisplayName, "USA, East");
    const RegionDropdownView& view = *FindComponent<RegionDropdownView>();
    EXPECT_EQ(view.BuildText({"", "EU", "eu", 124}), "EU | <color=#29D161>124ms</color>");
    EXPECT_EQ(view.BuildText({"", "EU", "eu", 125}), "EU | <color=#FF4A4A>125ms</color>");
}

TEST(MatchSettings, AreKeptAsTextsAndCountAtOnce) {
    TestWorld world;
    auto& settings = bl_RuntimeSettingsProfile::Current();
    const auto key = [](const char* name) { return std::string("Kelvary.msetting.") + name; };
    Preferences().SetText(key("Aim Sensitivity"), "1,5");
    Preferences().SetText(key("MouseV Invert"), "true");
    Preferences().SetText(key("Antialiasing"), "many");
    EXPECT_EQ(settings.Get<float>("Aim Sensitivity"), 1.5f);
    EXPECT_FALSE(settings.Get<bool>("MouseV Invert")) << "only 1 is true";
    EXPECT_EQ(settings.Get<int>("Antialiasing", 7), 0);
    EXPECT_EQ(settings.Get<int>("Colour of the sky", 7), 7);

    settings.SetSettingOf("MouseV Invert", true, false);
    settings.SetSettingOf("FOV", 70.5f, true);
    EXPECT_TRUE(settings.Get<bool>("MouseV Invert"));
    EXPECT_EQ(Preferences().GetText(key("MouseV Invert")), "true") << "not saved yet";
    EXPECT_EQ(Preferences().GetText(key("FOV")), "70.5");
    settings.SaveSettings();
    EXPECT_EQ(Preferences().GetText(key("MouseV Invert")), "1");
}

TEST(MatchSettings, HaveControlsThatStepDragSaveAndRevert) {
    TestWorld world;
    GameObject& window = GameObject::Create("Settings");
    const auto add = [&]<class T>(T*, const char* setting, auto setUp) -> T& {
        return GameObject::Create(setting, &window.GetTransform()).AddComponent<T>([&](T& control) {
            control.SettingKeyName = setting;
            setUp(control);
        });
    };
    using Steps = bl_SingleSettingsBinding;
    auto& bloom = add((Steps*)nullptr, "Bloom", [](Steps& steps) { steps.optionsNames = {"Off", "On"}; });
    auto& samples = add((Steps*)nullptr, "Antialiasing", [](Steps& steps) {
        steps.optionsNames = {"0", "2", "4", "8"};
    });
    auto& view = add((bl_SingleSettingsSlider*)nullptr, "FOV", [](bl_SingleSettingsSlider& each) {
        each.slider = each.gameObject.AddComponent<Slider>();
        each.slider->SetRange(50, 90);
    });
    window.AddComponent<bl_PostProcessEffects>();
    auto& settings = window.AddComponent<bl_RuntimeSettings>();
    world.RunFrames(2);
    EXPECT_TRUE(bloom.CurrentSelectionAsBool());
    EXPECT_EQ(samples.currentOption, 2);
    EXPECT_EQ(view.currentValue, 66);

    bloom.ChangeOption(1);
    samples.ChangeOption(-3);
    view.slider->SetValue(80);
    auto& profile = bl_RuntimeSettingsProfile::Current();
    EXPECT_FALSE(Graphics().effects.bloom);
    EXPECT_EQ(profile.Get<int>("Antialiasing"), 8);
    EXPECT_EQ(profile.Get<float>("FOV"), 80);
    view.SaveValue();
    settings.RevertAll();
    EXPECT_TRUE(Graphics().effects.bloom);
    EXPECT_EQ(samples.currentOption, 2);
    EXPECT_EQ(view.currentValue, 80);
    profile.SetSettingOf("MotionBlur", true, false);
    settings.ApplySettings();
    EXPECT_TRUE(Graphics().effects.motionBlur);
    DestroyNow(window);
    EXPECT_FALSE(Graphics().effects.motionBlur) << "what is played alone looks as before";
}

}  // namespace
}  // namespace game::TarnwickOnline
