#include <gmock/gmock.h>

#include "engine/base/EnumNames.h"
#include "engine/base/UniqueRandom.h"
#include "support/NetworkClock.h"
#include "support/TestRoom.h"

using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Logs the callbacks of its world's client.
class Reporter : public Component, public RealtimeListener {
public:
    std::vector<std::string> heard;
    std::vector<std::string> Take() { return std::exchange(heard, {}); }

    void OnConnectedToMaster() override { heard.push_back("master"); }
    void OnDisconnected(DisconnectCause cause) override {
        heard.push_back("disconnected " + std::string(NameOf(cause)));
    }
    void OnJoinedLobby() override { heard.push_back("lobby"); }
    void OnRoomList(const std::vector<RoomInfo>& rooms) override {
        std::string text = "rooms";
        for (auto& room : rooms) {
            text += " " + room.name + (room.removed ? " gone" : ":" + std::to_string(room.players));
            for (auto& [key, value] : room.properties) text += " " + *key.To<std::string>() + *value.To<std::string>();
        }
        heard.push_back(text);
    }
    void OnFriends(const std::vector<FriendInfo>& friends) override {
        for (auto& each : friends) heard.push_back(each.userId + (each.online ? " on " : " off ") + each.room);
    }
    void OnCreatedRoom() override { heard.push_back("created"); }
    void OnCreateRoomFailed(int code, const std::string&) override { Failed("create", code); }
    void OnJoinedRoom() override { heard.push_back("joined"); }
    void OnJoinRoomFailed(int code, const std::string&) override { Failed("join", code); }
    void OnLeftRoom() override { heard.push_back("left"); }
    void OnPlayerEntered(Player& player) override { heard.push_back("entered " + player.Nickname()); }
    void OnHostSwitched(Player& host) override {
        heard.push_back("host " + host.Nickname() + " of " + std::to_string(Realtime().CurrentRoom()->PlayerCount()));
    }
    void OnPlayerLeft(Player& player) override { heard.push_back("gone " + player.Nickname()); }
    void OnRefused(int code, const std::string&) override { Failed("refused", code); }

private:
    void Failed(const char* what, int code) { heard.push_back(std::string(what) + " " + std::to_string(code)); }
};

Reporter& AddReporter(TestRoom& room, int player) {
    auto as = room.As(player);
    return GameObject::Create("reporter").AddComponent<Reporter>();
}

}  // namespace

TEST(Rooms, ReportComingAndGoingInTheirOrder) {
    TestRoom room(3);
    Reporter* reporters[3];
    for (int i = 0; i < 3; ++i) reporters[i] = &AddReporter(room, i);
    room.Join();
    EXPECT_THAT(reporters[0]->Take(),
                ElementsAre("master", "created", "joined", "entered Player 1", "entered Player 2"));
    EXPECT_THAT(reporters[1]->Take(), ElementsAre("master", "joined", "entered Player 2"));
    EXPECT_THAT(reporters[2]->Take(), ElementsAre("master", "joined"));
    {
        auto as = room.As(0);
        EXPECT_TRUE(Realtime().LeaveRoom());
        EXPECT_FALSE(Realtime().LeaveRoom());
    }
    room.Settle();
    EXPECT_THAT(reporters[0]->Take(), ElementsAre("left", "master"));
    EXPECT_THAT(reporters[1]->Take(), ElementsAre("host Player 1 of 2", "gone Player 0"));
    EXPECT_THAT(reporters[2]->Take(), ElementsAre("host Player 1 of 2", "gone Player 0"));
    {
        auto as = room.As(1);
        Realtime().Disconnect();
    }
    room.Settle();
    EXPECT_THAT(reporters[1]->Take(), ElementsAre("left", "disconnected OwnWish"));
    room.Join();  // the players 0 and 1 enter again, under new numbers
    EXPECT_EQ(room.Client(0).Me().Number(), 4);
    EXPECT_EQ(room.Client(0).CurrentRoom()->Host().Number(), 3);
    reporters[2]->Take();
    room.Server().Stop();
    for (int i = 0; i < 10; ++i) room[2].Step(0.02);
    EXPECT_THAT(reporters[2]->Take(), ElementsAre("left", "disconnected Other"));
}

TEST(Rooms, AreListedInTheLobbyWhileTheyAreOpenAndVisible) {
    TestRoom room(2);
    room.Connect(0);
    room.Connect(1);
    Reporter& lobby = AddReporter(room, 1);
    auto join = [&] {
        auto as = room.As(1);
        EXPECT_TRUE(Realtime().JoinLobby());
        EXPECT_TRUE(Realtime().JoinLobby());
    };
    join();
    room.Settle();
    EXPECT_THAT(lobby.Take(), ElementsAre("lobby", "rooms"));
    join();

    auto as = room.As(0);
    RoomOptions options{.name = "arena", .capacity = 1, .properties = {{"Map", "Flat"}, {"Secret", "x"}}};
    options.lobbyKeys = {"Map", "Mode"};
    Realtime().CreateRoom(options);
    room.Settle();
    room.Settle();
    EXPECT_THAT(lobby.Take(), ElementsAre("rooms arena:1 MapFlat"));  // a full room is still listed

    Room& arena = *Realtime().CurrentRoom();
    arena.SetProperties({{"Map", "Pits"}, {"Mode", "Free"}});
    room.Settle();
    room.Settle();
    EXPECT_THAT(lobby.Take(), ElementsAre("rooms arena:1 MapPits ModeFree"));
    for (bool open : {false, true}) {
        arena.SetOpen(open);
        room.Settle();
        arena.SetCapacity(open ? 5 : 4);  // a closed room isn't reported as gone once more
        room.Settle();
    }
    EXPECT_EQ(arena.Capacity(), 5);
    arena.SetVisible(false);
    room.Settle();
    EXPECT_EQ(lobby.heard.front(), "rooms arena gone");
    EXPECT_EQ(lobby.heard.back(), "rooms arena gone");
    EXPECT_EQ(std::count(lobby.heard.begin(), lobby.heard.end(), "rooms arena gone"), 2);
    // Friends aren't told the name of a hidden room, as the name is enough to enter it.
    for (const char* where : {"", "arena"}) {
        lobby.Take();
        {
            auto asked = room.As(1);
            Realtime().FindFriends({"user 0", "user 7"});
        }
        room.Settle();
        EXPECT_EQ(lobby.heard[0], std::string("user 0 on ") + where);
        EXPECT_EQ(lobby.heard[1], "user 7 off ");
        arena.SetVisible(true);
        room.Settle();
    }
}

TEST(Rooms, RefuseWhoCannotEnter) {
    TestRoom room(3);
    auto as = room.As(0);
    RoomOptions options{.name = "club", .capacity = 2, .password = "sesame"};
    for (int i = 0; i < 3; ++i) room.Connect(i);
    Realtime().CreateRoom(options);
    room.Settle();
    Room& club = *Realtime().CurrentRoom();
    Reporter& guest = AddReporter(room, 1);
    auto tryToJoin = [&](const char* name, const char* password) {
        auto asGuest = room.As(1);
        EXPECT_TRUE(Realtime().JoinRoom(name, password));
        EXPECT_FALSE(Realtime().JoinRoom(name, password));  // refused while the first attempt is under way
        room.Settle();
        return guest.Take();
    };
    EXPECT_THAT(tryToJoin("clubs", "sesame"), ElementsAre("join 32758"));
    EXPECT_THAT(tryToJoin("club", ""), ElementsAre("join " + std::to_string(RealtimeError::WrongPassword)));
    {
        auto asGuest = room.As(1);
        Realtime().CreateRoom({.name = "club"});
        room.Settle();
        EXPECT_THAT(guest.Take(), ElementsAre("create 32766"));
    }
    club.SetOpen(false);
    room.Settle();
    EXPECT_THAT(tryToJoin("club", "sesame"), ElementsAre("join 32758"));
    club.SetOpen(true);
    club.SetVisible(false);
    room.Settle();
    EXPECT_THAT(tryToJoin("club", "sesame"), ElementsAre("joined"));
    {
        auto asThird = room.As(2);
        Reporter& third = AddReporter(room, 2);
        Realtime().JoinRoom("club", "sesame");
        room.Settle();
        EXPECT_THAT(third.Take(), ElementsAre("join 32765"));
    }
    // Two players try to take the last place at once. The room itself turns one of them away, who is then back in the
    // lobby.
    {
        auto asGuest = room.As(1);
        Realtime().LeaveRoom();
        room.Settle();
        guest.Take();
        Realtime().JoinRoom("club", "sesame");
    }
    {
        auto asThird = room.As(2);
        Realtime().JoinRoom("club", "sesame");
    }
    room.Settle();
    room.Settle();
    EXPECT_NE(room.Client(1).InRoom(), room.Client(2).InRoom());
    EXPECT_NE(room.Client(1).IsOnMaster(), room.Client(2).IsOnMaster());
}

TEST(Rooms, LetInWhoComesBeforeTheirMakerHasEntered) {
    TestRoom room(2);
    for (int i = 0; i < 2; ++i) room.Connect(i);
    Reporter& friends = AddReporter(room, 1);
    room.SetLine(0, 0.15);
    {
        auto as = room.As(0);
        Realtime().CreateRoom({.name = "club"});
    }
    room.RunSeconds(0.2);
    EXPECT_FALSE(room.Client(0).InRoom());
    {
        auto as = room.As(1);
        Realtime().JoinRoom("club");
    }
    room.RunSeconds(2);
    EXPECT_TRUE(room.Client(0).IsHost());
    EXPECT_THAT(friends.Take(), ElementsAre("joined"));
}

TEST(Rooms, KeepPropertiesInOneOrderForAll) {
    TestRoom room(3);
    {
        auto as = room.As(1);
        Realtime().Me().Set("LobbySlot", -1);  // is sent along when the player joins
    }
    room.Join();
    const ValueTable kinds{{"bool", true},
                           {"byte", uint8_t(7)},
                           {"short", int16_t(-7)},
                           {"int", 70000},
                           {"long", int64_t(1) << 40},
                           {"float", 0.5f},
                           {"double", 0.25},
                           {"text", "höher"},
                           {"vector", Vector3(1, 2, 3)},
                           {"rotation", Quaternion(0, 1, 0, 0)},
                           {"player", PlayerNumber{2}},
                           {"list", ValueList{1, "two", ValueList{3.0f}}},
                           {"table", ValueTable{{1, "one"}}}};
    {
        auto as = room.As(0);
        Room& own = *Realtime().CurrentRoom();
        EXPECT_TRUE(own.SetProperties(kinds));
        EXPECT_TRUE(own.Properties().Empty());  // the room's properties change only with the server's answer
        Realtime().Me().Set("Kills", 1);
        Realtime().Me().Set("Kills", Realtime().Me().Get<int>("Kills") + 1);
        EXPECT_EQ(Realtime().Me().Get<int>("Kills"), 2);  // a player's own properties can be read at once
        own.Find(2)->Set("Team", "Team1");                // the host may set properties of others
    }
    {
        auto as = room.As(2);
        EXPECT_FALSE(Realtime().CurrentRoom()->Find(2)->Set("Team", "Team2"));
    }
    room.Settle();
    for (int i = 0; i < 3; ++i) {
        Room& copy = *room.Client(i).CurrentRoom();
        EXPECT_EQ(copy.Properties(), kinds) << i;
        EXPECT_EQ(copy.Find(1)->Get<int>("Kills"), 2);
        EXPECT_EQ(copy.Find(2)->Get<int>("LobbySlot"), -1);
        EXPECT_EQ(copy.Find(2)->Get<std::string>("Team"), "Team1");
    }

    // Two players reserve one plot at once. The plot has no value at first, which counts as an empty text.
    Reporter* reporters[3];
    for (int i = 1; i < 3; ++i) {
        reporters[i] = &AddReporter(room, i);
        auto as = room.As(i);
        Realtime().CurrentRoom()->SetProperties({{"Plot", "of " + std::to_string(i)}, {"Taken", i}}, {{"Plot", ""}});
    }
    room.Settle();
    const std::string refusal = "refused " + std::to_string(RealtimeError::ValueChanged);
    EXPECT_EQ(reporters[1]->heard.size() + reporters[2]->heard.size(), 1u);
    const int winner = reporters[1]->heard.empty() ? 1 : 2;
    EXPECT_THAT(reporters[3 - winner]->heard, ElementsAre(refusal));
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(room.Client(i).CurrentRoom()->Get<std::string>("Plot"), "of " + std::to_string(winner));
        EXPECT_EQ(room.Client(i).CurrentRoom()->Get<int>("Taken"), winner);
    }
    room.Client(1).LeaveRoom();
    EXPECT_EQ(room.Client(1).Me().Get<int>("LobbySlot"), -1);
    EXPECT_FALSE(room.Client(1).Me().Properties().Has("Team")) << "what the host has written stays there";

    // Properties that come and go never fill the room.
    auto as = room.As(0);
    Room& own = *Realtime().CurrentRoom();
    const size_t before = own.Properties().Size();
    for (int i = 0; i < 12; ++i)
        for (const bool there : {true, false}) {
            ValueTable hundred;
            for (int key = 0; key < 100; ++key) hundred.Set(100 * i + key, there ? Value(1) : Value());
            EXPECT_TRUE(own.SetProperties(hundred));
            room.Settle();
            EXPECT_EQ(own.Properties().Size(), before + (there ? 100 : 0)) << i;
        }
}

TEST(Rooms, GetNamesThatNobodyElseDrew) {
    TestWorld first, second;
    auto draw = [](World& world, RandomSource& (*source)()) {
        World::Scope as(world);
        std::vector<int> drawn;
        for (int i = 0; i < 8; ++i) drawn.push_back(source().Range(0, 1000000));
        return drawn;
    };
    EXPECT_EQ(draw(first, Random), draw(second, Random));
    EXPECT_NE(draw(first, UniqueRandom), draw(second, UniqueRandom));
}

TEST(Rooms, KeepEverybodysChangesOfOneProperty) {
    TestRoom room(3);
    Reporter* reporters[3];
    for (int i = 0; i < 3; ++i) {
        reporters[i] = &AddReporter(room, i);
        room.SetLine(i, 0.02 * i);
    }
    room.Join();
    auto addName = [](const std::string& name) {
        return [name](const Value& now) {
            auto names = now.To<std::vector<std::string>>().value_or(std::vector<std::string>());
            names.push_back(name);
            return Value(names);
        };
    };
    auto addPoint = [](const Value& now) { return Value(now.To<int>().value_or(0) + 1); };
    for (auto* reporter : reporters) reporter->Take();
    for (int i = 0; i < 30; ++i) {
        auto as = room.As(i % 3);
        Realtime().CurrentRoom()->Change("Names", addName(std::to_string(i)));
        for (int point = 0; point < 2; ++point) Realtime().CurrentRoom()->Change("Score", addPoint);
        room.Step();
    }
    room.RunSeconds(2);
    for (int i = 0; i < 3; ++i) {
        Room& copy = *room.Client(i).CurrentRoom();
        EXPECT_EQ(copy.Get<int>("Score"), 60) << i;
        EXPECT_EQ(copy.Get<std::vector<std::string>>("Names").size(), 30u) << i;
        EXPECT_THAT(reporters[i]->heard, IsEmpty());  // refusals that were solved by another try are not reported
    }

    // A change that can never succeed is reported once and dropped.
    auto as = room.As(1);
    Realtime().CurrentRoom()->Change("Names", [](auto&) { return Value(std::string(200000, 'x')); });
    room.RunSeconds(1);
    EXPECT_THAT(reporters[1]->Take(), ElementsAre("refused " + std::to_string(RealtimeError::TooMuch)));
    Realtime().CurrentRoom()->Change("Names", [](auto&) { return Value(); });
    room.RunSeconds(1);
    EXPECT_FALSE(room.Client(0).CurrentRoom()->Properties().Has("Names"));
}

TEST(Rooms, AreReachedOverBadLines) {
    struct Heard {
        std::vector<int> reliable, unreliable;
    };
    struct Ear : Component {
        Heard heard;
        void Wake() override {
            for (uint8_t code : {1, 2}) Realtime().Receive(code, Caller::Anybody, *this, &Ear::Hear);
        }
        void Hear(const RoomEvent& event) {
            (event.code == 1 ? heard.reliable : heard.unreliable).push_back(*event.data.To<int>());
        }
    };
    auto play = [](double jitter, double loss) {
        TestRoom room(2);
        room.SetLine(0, 0.15, jitter, loss);
        room.SetLine(1, 0.05);
        room.Join();
        Ear* ear;
        {
            auto as = room.As(1);
            ear = &GameObject::Create("ear").AddComponent<Ear>();
        }
        for (int i = 0; i < 100; ++i) {
            auto as = room.As(0);
            Realtime().RaiseEvent(1, i, Target::Others);
            Realtime().RaiseEvent(2, i, Target::Others, false);
            Realtime().SendNow();
            room.Step();
        }
        room.Settle();
        return ear->heard;
    };
    const Heard late = play(0, 0), bad = play(0.05, 0.1), again = play(0.05, 0.1);
    EXPECT_EQ(late.unreliable.size(), 100u);
    EXPECT_EQ(bad.reliable, late.reliable);  // every event, in the order of sending
    EXPECT_TRUE(std::is_sorted(bad.unreliable.begin(), bad.unreliable.end()));
    EXPECT_THAT(bad.unreliable.size(), testing::AllOf(testing::Gt(20u), testing::Lt(95u)));
    EXPECT_EQ(bad.unreliable, again.unreliable);

    TestRoom room(2);
    room.Join();
    room.SetLine(0, 0.15);
    room.SetLine(1, 0.05);
    {
        auto as = room.As(0);
        Realtime().CurrentRoom()->Set("Score", 1);
    }
    auto heard = [&](int player) { return room.Client(player).CurrentRoom()->Properties().Has("Score"); };
    room.RunSeconds(0.15);
    EXPECT_FALSE(heard(1));
    room.RunSeconds(0.1);
    EXPECT_TRUE(heard(1));
    EXPECT_FALSE(heard(0));  // the sender waits for the server's answer
    room.RunSeconds(0.15);
    EXPECT_TRUE(heard(0));
}

// The player's laptop has slept for a minute, and the server has given him up. He must not play on alone until the
// connection ends by itself. A server on the same machine has slept, too, and knows him.
TEST(Rooms, AreLostAtOnceAfterALongSleep) {
    for (const bool serverSleeps : {false, true}) {
        SCOPED_TRACE(serverSleeps);
        TestRoom room(1);
        room.Join();
        NetworkClock clock;
        const auto pass = [&](double seconds, auto step) {
            for (double passed = 0; passed < seconds; passed += 0.05) {
                clock.Add(50);
                step();
            }
        };
        const auto play = [&] { room.Step(0.05); };
        pass(2, play);
        pass(60, [&] {
            if (!serverSleeps) room.Server().Step();
        });
        pass(2, play);
        EXPECT_EQ(room.Client(0).InRoom(), serverSleeps);
        pass(20, play);
        EXPECT_EQ(room.Client(0).InRoom(), serverSleeps);
    }
}

TEST(Rooms, FollowTheHostWhoNamesAnother) {
    TestRoom room(3);
    room.Join();
    Reporter& third = AddReporter(room, 2);
    {
        auto as = room.As(1);
        EXPECT_FALSE(Realtime().CurrentRoom()->SetHost(Realtime().Me()));
    }
    {
        auto as = room.As(0);
        Room& own = *Realtime().CurrentRoom();
        EXPECT_TRUE(own.SetHost(*own.Find(3)));
    }
    room.Settle();
    EXPECT_THAT(third.Take(), ElementsAre("host Player 2 of 3"));
    EXPECT_TRUE(room.Client(2).IsHost());
    EXPECT_FALSE(room.Client(0).IsHost());
}

TEST(Rooms, AreFoundByRegion) {
    room_server::Settings settings;
    settings.region = "us";
    settings.otherRegions = {{"eu", "", -1}, {"far", "127.0.0.1:9", -1}};
    TestRoom room(1, settings);
    auto as = room.As(0);
    struct Pings : RealtimeListener {
        std::vector<Region> regions;
        void OnRegionsPinged(const std::vector<Region>& pinged) override { regions = pinged; }
    } pings;
    // A second client in the same world, as the list of regions uses one.
    RealtimeClient pinger;
    pinger.AddListener(pings);
    pinger.settings.server = room.Address();
    EXPECT_TRUE(pinger.ConnectToNameServer());
    ASSERT_TRUE(room.RunUntil([&] { return !pinger.Regions().empty(); }));
    EXPECT_EQ(pinger.State(), ClientState::ConnectedToNameServer);
    EXPECT_TRUE(pinger.PingRegions());
    ASSERT_TRUE(room.RunUntil([&] { return !pings.regions.empty(); }));
    ASSERT_EQ(pings.regions.size(), 3u);
    EXPECT_GE(pings.regions[0].ping, 0);
    EXPECT_EQ(pings.regions[2].ping, -1);

    Realtime().settings.region = "eu";
    Realtime().Connect();
    EXPECT_EQ(Realtime().Stage(), ServerStage::NameServer);
    ASSERT_TRUE(room.RunUntil([] { return Realtime().IsOnMaster(); }));
    EXPECT_EQ(Realtime().CurrentRegion(), "eu");
    EXPECT_EQ(Realtime().Stage(), ServerStage::Master);
}
