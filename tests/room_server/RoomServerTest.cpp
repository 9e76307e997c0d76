#include <enet/enet.h>
#include <gmock/gmock.h>
#include <sys/time.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <random>
#include <thread>

#include "engine/net/Endpoint.h"
#include "engine/net/RoomRights.h"
#include "engine/net/Wire.h"
#include "support/BareClient.h"
#include "support/Siege.h"
#include "support/TestRoom.h"

using namespace engine;
using namespace engine::protocol;
using testing::ElementsAre;

// Seconds by which the date of the machine has been set forward.
static time_t dateAhead = 0;

// Replaces the system's function, also for libraries.
extern "C" int gettimeofday(timeval* now, void*) noexcept {
    timespec time{};
    clock_gettime(CLOCK_REALTIME, &time);
    *now = {time.tv_sec + dateAhead, time.tv_nsec / 1000};
    return 0;
}

namespace {

// A client that is connected to the lobby of a test's server, but not part of the TestRoom.
class Stranger : public BareClient {
public:
    explicit Stranger(TestRoom& room, std::string address = "127.0.0.1")
        : BareClient([&room] { room.Step(); }, std::move(address)), room(room) {
        Connect(room.Server().Port());
    }
    // Returns its player number, or 0 if it was not let in.
    int EnterRoom(const std::string& name, const std::string& userId = "stranger") {
        Login(userId);
        return Enter(Join(name));
    }
    // Receives for half a second.
    void Listen() {
        for (int i = 0; i < 30; ++i) {
            room.Step();
            Receive();
        }
    }
    bool IsDropped() {
        Listen();
        return !IsOpen();
    }
    int Heard(FromRoom kind) const {
        return int(std::count_if(received.begin(), received.end(),
                                 [=](auto& message) { return message[0] == uint8_t(kind); }));
    }

private:
    TestRoom& room;
};

Bytes Noise(std::mt19937& random, size_t most) {
    Bytes noise(1 + random() % most);
    for (auto& byte : noise) byte = uint8_t(random());
    return noise;
}

// Handles messages of every kind, so that all of them are read to their end.
class Ear : public Component, public RealtimeListener, public Streamed {
public:
    int events = 0, gone = 0;
    float state = 0;
    void Wake() override { Realtime().Receive(1, Caller::Anybody, *this, &Ear::Count); }
    void Count(const RoomEvent&) { ++events; }
    void OnPlayerLeft(Player&) override { ++gone; }
    void Stream(NetworkStream& stream) override { stream.Sync(state); }
    void Hit(float, const std::vector<int>&) {}
    static MethodTable Methods() { return Component::Methods().With({{"Hit", &Ear::Hit, Caller::Anybody}}); }
};

Ear& AddEar(TestRoom& room, int player) {
    auto as = room.As(player);
    auto& object = GameObject::Create("ear");
    Ear& ear = object.AddComponent<Ear>();
    object.AddComponent<NetworkView>().SetId(1);
    return ear;
}

void ExpectThatPlayGoesOn(TestRoom& room, Ear& ear) {
    ear.events = 0;
    {
        auto as = room.As(0);
        ASSERT_TRUE(Realtime().RaiseEvent(1, "still here"));
    }
    room.Settle();
    EXPECT_EQ(ear.events, 1);
}

// The server tells newcomers about all players before it sends the things of the room.
TEST(RoomServer, ShowsNewcomersAllThingsHoweverMuchTheOthersTellOfThemselves) {
    TestRoom room(1);
    room.Join();
    ValueTable much;
    much.Set("much", std::string(room_server::Limits().playerPropertyBytes - 100, 'x'));
    constexpr int friends = 12;
    std::vector<std::unique_ptr<Stranger>> players;
    for (int i = 0; i < friends; ++i) {
        Stranger& player = *players.emplace_back(std::make_unique<Stranger>(room, "127.0.0." + std::to_string(i + 2)));
        ASSERT_TRUE(player.Login("friend " + std::to_string(i)));
        const int number = player.Enter(player.Join("room"), much);
        player.Say(InstantiateMessage(number * protocol::viewsPerPlayer + 1));
    }
    Stranger newcomer(room);
    ASSERT_TRUE(newcomer.Login("newcomer"));
    const auto ticket = newcomer.Join("room");
    ASSERT_TRUE(newcomer.AskIn(ticket));
    newcomer.Listen();
    const auto is = [](FromRoom kind) { return [=](auto& message) { return message[0] == uint8_t(kind); }; };
    const auto entered = std::ranges::find_if(newcomer.received, is(FromRoom::Entered));
    EXPECT_EQ(std::count_if(entered, newcomer.received.end(), is(FromRoom::Instantiated)), friends);
}

}  // namespace

TEST(RoomServer, OutlivesNoise) {
    TestRoom room(2);
    room.Join();
    Ear& ear = AddEar(room, 1);
    std::mt19937 random(1);

    // Random datagrams to the server's ports.
    Stranger stranger(room);
    stranger.EnterRoom("room");
    ENetSocket socket = enet_socket_create(ENET_SOCKET_TYPE_DATAGRAM);
    for (const uint16_t port : {room.Server().Port(), stranger.Port()}) {
        ENetAddress address;
        enet_address_set_host_ip(&address, "127.0.0.1");
        address.port = port;
        for (int i = 0; i < 5000; ++i) {
            Bytes noise = Noise(random, 60);
            ENetBuffer buffer{noise.data(), noise.size()};
            enet_socket_send(socket, &address, &buffer, 1);
            if (i % 100 == 0) room.Step();
        }
    }
    enet_socket_destroy(socket);
    ExpectThatPlayGoesOn(room, ear);

    // Random messages from clients at every stage, until each client is dropped.
    for (int i = 0; i < 60; ++i) {
        Stranger other(room);
        if (i % 3 == 1) other.Login("stranger " + std::to_string(i), "key");
        if (i % 3 == 2) other.EnterRoom("room", "stranger " + std::to_string(i));
        for (int j = 0; j < 100; ++j) {
            WireWriter message;
            message.bytes = Noise(random, 60);
            message.bytes[0] %= 14;
            other.Say(message);
        }
        EXPECT_TRUE(other.IsDropped());
    }
    EXPECT_TRUE(room[1].Logged(LogKind::Warning, "room server: stranger 1 was dropped"));
    // Properties with keys that are never found again, or only after a long search.
    for (const Value& key : {Value(NAN), Value(ValueTable{{1, 1}})}) {
        Stranger odd(room);
        auto change = Start(ToRoom::PlayerProperties);
        change.Whole(odd.EnterRoom("room", "odd"));
        change.Write(ValueTable{{key, 1}});
        change.Write(ValueTable());
        odd.Say(change);
        EXPECT_TRUE(odd.IsDropped());
    }
    ExpectThatPlayGoesOn(room, ear);
}

TEST(RoomServer, KeepsItsPlayersWhenTheDateIsSet) {
    TestRoom room(2);
    room.Join();
    Ear& ear = AddEar(room, 1);
    for (const time_t seconds : {3600, -3600}) {
        for (int player : {0, 1}) {
            auto as = room.As(player);
            Realtime().RaiseEvent(2, "not confirmed yet");
            Realtime().SendNow();
        }
        dateAhead += seconds;
        ExpectThatPlayGoesOn(room, ear);
    }
}

// A router that starts anew, or another network, gives a player another address.
TEST(RoomServer, KnowsAPlayerAtHisNewAddress) {
    TestRoom room(1);
    room.Join();
    Ear& ear = AddEar(room, 0);
    Stranger player(room, "127.0.0.2");
    ASSERT_GT(player.EnterRoom("room"), 0);
    for (const char* address : {"127.0.0.3", "127.0.0.2"}) {
        player.MoveTo(address);
        ear.events = 0;
        player.received.clear();
        player.Say(EventMessage("still here"));
        auto ping = Start(ToRoom::Ping);
        ping.Double(1);
        player.Say(ping);
        for (int i = 0; i < 100; ++i) {
            enet_time_set(enet_time_get() + 50);
            room.Step(0.05);
            player.Receive();
        }
        EXPECT_EQ(ear.events, 1) << address;
        EXPECT_EQ(player.Heard(FromRoom::Pong), 1) << address;
    }
}

// When the server learns of the new address, several datagrams of the player are under way. If they spoiled its idea of
// how long a trip takes, it would wait up to a minute before it repeats what gets lost later.
TEST(RoomServer, RepeatsSoonWhatAPlayerMissesWhileHisAddressChanges) {
    TestRoom room(1);
    room.Join();
    Stranger player(room, "127.0.0.2");
    ASSERT_GT(player.EnterRoom("room"), 0);
    for (const char* address : {"127.0.0.3", "127.0.0.2", "127.0.0.3", "127.0.0.2"}) {
        player.MoveTo(address);
        player.received.clear();
        {
            auto as = room.As(0);
            Realtime().RaiseEvent(1, "goes to the old address");
        }
        for (int i = 0; i < 60; ++i) {
            enet_time_set(enet_time_get() + 50);
            player.Say(EventMessage("still here"));
            room.Step(0.05);
            if (i % 4 == 3) player.Receive();
        }
        EXPECT_EQ(player.Heard(FromRoom::Event), 1) << address;
    }
}

// Somebody who forges the address of a stranger can't hear what is sent there, and so can't answer.
TEST(RoomServer, FloodsNobodyWhoseAddressIsForged) {
    TestRoom room(1);
    room.Join();
    Stranger player(room, "127.0.0.2");
    ASSERT_GT(player.EnterRoom("room"), 0);
    player.MoveTo("127.0.0.3");
    for (int i = 0; i < 100; ++i) {
        enet_time_set(enet_time_get() + 50);
        player.Say(EventMessage("from elsewhere"));
        auto as = room.As(0);
        Realtime().RaiseEvent(1, Bytes(1000));
        room.Step(0.05);
    }
    player.received.clear();
    player.Receive();
    EXPECT_TRUE(player.received.empty());
}

// Connections have small numbers that anybody can guess. A stranger who took one over would play in its player's name.
TEST(RoomServer, FollowsNobodyWhoDoesNotKnowTheConnection) {
    TestRoom room(1);
    room.Join();
    Stranger player(room, "127.0.0.2");
    ASSERT_GT(player.EnterRoom("room"), 0);
    ENetAddress server{0, player.Port()};
    enet_address_set_host_ip(&server, "127.0.0.1");
    const ENetSocket thief = enet_socket_create(ENET_SOCKET_TYPE_DATAGRAM);
    enet_socket_set_option(thief, ENET_SOCKOPT_NONBLOCK, 1);
    enet_time_set(enet_time_get() + 1500);  // the player is silent
    for (uint8_t connection = 0; connection < 16; ++connection) {
        Bytes datagram{0, connection, 1, 2, 3, 4, 5, 6, 7, 8};
        const ENetBuffer buffer{datagram.data(), datagram.size()};
        enet_socket_send(thief, &server, &buffer, 1);
    }
    room.Step();
    Bytes question(100);
    ENetBuffer heard{question.data(), question.size()};
    EXPECT_EQ(enet_socket_receive(thief, nullptr, &heard, 1), 0);
    enet_socket_destroy(thief);
}

// A client that still waits to enter one room shows a ticket for another.
TEST(RoomServer, LetsNobodyInTwice) {
    room_server::Settings settings;
    settings.limits.newcomersAtOnce = 1;
    TestRoom room(1, settings);
    Stranger lobby(room), maker(room), odd(room);
    lobby.Login("stranger");
    EXPECT_EQ(maker.Enter(lobby.Create({.name = "first"})), 1);
    const auto first = lobby.Join("first"), second = lobby.Create({.name = "second"});
    EXPECT_TRUE(odd.AskIn(first));
    auto again = Start(ToRoom::Enter);
    again.Text(second.code);
    again.Write(ValueTable());
    odd.Say(again);
    EXPECT_TRUE(odd.IsDropped());
    room.PassSeconds(3);
    EXPECT_TRUE(Stranger(room).Login("another"));
}

// Sends pieces of one byte, each of which claims that its message has a million pieces. By itself, the network layer
// would reserve memory for all of them.
TEST(RoomServer, TakesNoRoomForPiecesThatNeverCome) {
    const auto megabytes = [] {
        size_t all = 0, resident = 0;
        std::ifstream("/proc/self/statm") >> all >> resident;
        return int(resident * size_t(getpagesize()) >> 20);
    };
    TestRoom room(1);
    Stranger odd(room);
    const int before = megabytes();
    for (int i = 0; i < 1000; ++i) {
        struct {
            ENetProtocolSendFragment piece;
            uint8_t content;
        } ENET_PACKED command{};
        command.piece.header = {int(ENET_PROTOCOL_COMMAND_SEND_FRAGMENT) | ENET_PROTOCOL_COMMAND_FLAG_ACKNOWLEDGE,
                                Reliable, ENET_HOST_TO_NET_16(uint16_t(i + 2))};
        command.piece.startSequenceNumber = command.piece.header.reliableSequenceNumber;
        command.piece.dataLength = ENET_HOST_TO_NET_16(1);
        command.piece.totalLength = ENET_HOST_TO_NET_32(1);
        command.piece.fragmentCount = ENET_HOST_TO_NET_32(ENET_PROTOCOL_MAXIMUM_FRAGMENT_COUNT);
        odd.SayCommands({reinterpret_cast<const uint8_t*>(&command), sizeof command});
        if (i % 20 == 0) room.Step();
    }
    room.Step();
    EXPECT_LT(megabytes() - before, 50);
}

TEST(RoomServer, PassesOnNothingThatHarmsClients) {
    TestRoom room(2);
    room.Join();
    Ear& ear = AddEar(room, 1);
    std::mt19937 random(2);
    Stranger stranger(room);
    stranger.EnterRoom("room");
    // The part that the server reads is well-formed; random bytes follow.
    for (int i = 0; i < 10000; ++i) {
        WireWriter message;
        const Bytes noise = Noise(random, 40);
        switch (random() % 4) {
            case 0:
                message = Start(ToRoom::Event);
                message.Byte(ToOthers);
                message.Byte(uint8_t(random()));
                break;
            case 1:
                message = Start(ToRoom::Call);
                message.Byte(ToOthers);
                message.Count(0);
                message.Whole(1);
                if (random() % 2) message.Text("Hit");
                break;
            case 2:
                message = Start(ToRoom::Stream);
                message.Double(random() % 2 ? 1 : NAN);
                message.Whole(1);
                break;
            case 3:
                message = Start(ToRoom::Own);
                message.Whole(1);
                message.Whole(random() % 2 ? 1 : 3);  // with owner 1, the stranger's streams are ignored
                break;
        }
        message.Raw(noise);
        stranger.Say(message);
        if (i % 50 == 0) room.Step();
    }
    room.Settle();
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(room[i].Logged(LogKind::Warning, "was skipped"));
    ExpectThatPlayGoesOn(room, ear);
}

TEST(RealtimeClient, OutlivesAServerOfNonsense) {
    TestWorld world;
    std::mt19937 random(3);
    ENetAddress address{};
    enet_address_set_host_ip(&address, "127.0.0.1");
    ENetHost* host = OpenEndpoint(&address, 8);
    auto& client = Realtime();
    client.settings.server = "127.0.0.1:" + std::to_string(host->address.port);
    client.settings.userId = "user";
    client.settings.keepAliveInBackground = 0;
    // Random messages, with right answers in between, so that the client gets to every stage.
    WireWriter regions = Start(FromFront::Regions);
    regions.Whole(1);
    regions.Text("here");
    regions.Text("");
    WireWriter enter = Start(FromFront::EnterRoom);
    enter.Count(host->address.port);
    enter.Text("ticket");
    WireWriter entered = Start(FromRoom::Entered);
    entered.Whole(1);
    entered.Whole(1);
    entered.Count(0);
    entered.Text("room");
    entered.Write(ValueTable());
    WireWriter present = Start(FromRoom::Present);
    present.Whole(1);
    present.Text("user");
    present.Write(ValueTable());
    const WireWriter loggedIn = Start(FromFront::LoggedIn);
    std::set<ClientState> seen;
    for (int i = 0; i < 10000; ++i) {
        if (client.State() == ClientState::Disconnected) client.Connect();
        if (client.IsOnMaster()) client.JoinRoom("room");
        seen.insert(client.State());
        world.Step(0.01);
        ENetEvent event;
        while (enet_host_service(host, &event, 0) > 0)
            if (event.type == ENET_EVENT_TYPE_RECEIVE) enet_packet_destroy(event.packet);
        const auto state = client.State();
        const WireWriter* answer = state == ClientState::ConnectingToNameServer ? &regions
                                   : state == ClientState::ConnectingToMaster   ? &loggedIn
                                   : state == ClientState::EnteringRoom         ? &entered
                                                                                : &enter;
        WireWriter packet;
        packet.Double(1);
        const Bytes noise = Noise(random, 60);
        if (random() % 2) {
            packet.Frame(noise);
        } else if (random() % 8) {
            packet.Raw(noise);
        } else {
            if (answer == &entered) packet.Frame(present.bytes);
            packet.Frame(answer->bytes);
        }
        enet_host_broadcast(host, Reliable,
                            enet_packet_create(packet.bytes.data(), packet.bytes.size(), ENET_PACKET_FLAG_RELIABLE));
        enet_host_flush(host);
    }
    EXPECT_TRUE(seen.contains(ClientState::InRoom));
    client.Disconnect();
    world.Step(0.01);
    EXPECT_EQ(client.State(), ClientState::Disconnected);
    enet_host_destroy(host);
}

// The owner of a server could otherwise use the key to log in elsewhere in the user's name.
TEST(RealtimeClient, ShowsEachServerAnotherKey) {
    TestWorld world;
    auto& client = Realtime();
    client.settings.userId = "user";
    client.settings.key = "secret";
    client.settings.keepAliveInBackground = 0;
    WireWriter regions = Start(FromFront::Regions), packet;
    regions.Whole(1);
    regions.Text("here");
    regions.Text("");
    packet.Double(1);
    packet.Frame(regions.bytes);
    const auto keyAt = [&](ENetHost* server) {
        client.settings.server = "127.0.0.1:" + std::to_string(server->address.port);
        client.Connect();
        std::string key;
        for (int i = 0; i < 1000 && key.empty(); ++i) {
            world.Step(0.01);
            ENetEvent event;
            while (enet_host_service(server, &event, 0) > 0) {
                if (event.type != ENET_EVENT_TYPE_RECEIVE) continue;
                WireReader message(WireReader({event.packet->data, event.packet->dataLength}).Frame());
                if (ToFront(message.Byte()) == ToFront::Login)
                    for (int text = 0; text < 4; ++text) key = message.Text();
                else
                    enet_peer_send(
                        event.peer, Reliable,
                        enet_packet_create(packet.bytes.data(), packet.bytes.size(), ENET_PACKET_FLAG_RELIABLE));
                enet_packet_destroy(event.packet);
            }
        }
        client.Disconnect();
        world.Step(0.01);
        return key;
    };
    ENetAddress address{};
    enet_address_set_host_ip(&address, "127.0.0.1");
    ENetHost *one = OpenEndpoint(&address, 8), *other = OpenEndpoint(&address, 8);
    const std::string key = keyAt(one);
    EXPECT_FALSE(key.empty());
    EXPECT_NE(key, "secret");
    EXPECT_NE(keyAt(other), key);
    EXPECT_EQ(keyAt(one), key);
    for (ENetHost* server : {one, other}) enet_host_destroy(server);
}

TEST(RoomServer, VouchesForWhoIsWho) {
    TestRoom room(2);
    room.Join();
    // Nobody else can use a user's id while he is here, even when he is in a room.
    Stranger stranger(room);
    EXPECT_FALSE(stranger.Login("user 1", "another key"));

    const struct {
        const char* what;
        std::function<void(WireWriter&)> write;
    } breaches[] = {{"objects in the name of player 1",
                     [](WireWriter& message) {
                         message.Byte(uint8_t(ToRoom::Instantiate));
                         message.Whole(1 * viewsPerPlayer + 1);
                         message.Whole(1);
                         message.Byte(0);
                     }},
                    {"an unreliable call", [](WireWriter& message) { message.Byte(uint8_t(ToRoom::Call)); }},
                    {"a second entrance", [](WireWriter& message) { message.Byte(uint8_t(ToRoom::Enter)); }}};
    for (auto& breach : breaches) {
        Stranger other(room);
        other.EnterRoom("room");
        WireWriter message;
        breach.write(message);
        other.Say(message);
        EXPECT_TRUE(other.IsDropped()) << breach.what;
        EXPECT_EQ(room.Client(0).CurrentRoom()->PlayerCount(), 2);
    }
}

TEST(RoomServer, BoundsWhatAClientSendsAndMakes) {
    room_server::Settings settings;
    settings.limits.messagesPerSecond = 600;
    settings.limits.roomsPerUser = 1;
    TestRoom room(3, settings);
    room.Join();
    Ear& ear = AddEar(room, 1);
    AddEar(room, 0);
    {
        Stranger maker(room);
        maker.Login("maker");
        const auto first = maker.Create({.name = "mine"});
        EXPECT_NE(first.port, 0);
        EXPECT_EQ(maker.Create({.name = "mine too"}).refusal, RealtimeError::TooMuch);
    }
    // A client may send many calls in every frame, but can't flood the others.
    {
        auto as = room.As(0);
        for (int i = 0; i < 10000; ++i) Realtime().RaiseEvent(1, i);
    }
    room.RunSeconds(1);
    EXPECT_EQ(ear.gone, 0);
    EXPECT_NEAR(ear.events, 600, 200);
    room.RunSeconds(5);
    EXPECT_EQ(ear.gone, 1);
    EXPECT_TRUE(room.Client(1).IsHost());
    EXPECT_FALSE(room.Client(0).IsConnected());
}

// These requests are short to send but long to handle: the server counts their cost before it does the work.
TEST(RoomServer, ChargesForWhatCostsMuch) {
    TestRoom room(1);
    room.Join();
    Stranger guest(room);
    guest.EnterRoom("room");
    for (int i = 0; i < 3000; ++i) guest.Say(CallMessage(1, "Hit", {i}, ToOthers | Buffered));
    WireWriter packet;
    const uint8_t forget[] = {uint8_t(ToRoom::ForgetCalls)};
    for (int i = 0; i < 2000; ++i) {
        packet.Frame(forget);
        packet.Frame(CallMessage(1, "Hit", {i}, ToOthers | Buffered).bytes);
    }
    EXPECT_FALSE(guest.IsDropped());
    guest.SayRaw(packet.bytes);
    EXPECT_FALSE(guest.IsDropped()) << "a few cost little";

    Stranger lobby(room);
    lobby.Login("impatient");
    auto join = Start(ToFront::JoinRoom);
    join.Text("locked");
    join.Text("1234");
    WireWriter joins;
    for (int i = 0; i < 1000; ++i) joins.Frame(join.bytes);
    lobby.SayRaw(joins.bytes);
    EXPECT_TRUE(lobby.IsDropped());
}

TEST(RoomServer, KeepsAShareOfTheRoomForEverybody) {
    room_server::Settings settings;
    settings.limits.storedBytes = 8000;
    settings.limits.objects = 40;
    TestRoom room(1, settings);
    room.Join();
    AddEar(room, 0);
    // However often a player comes back, one address gets no more than its share.
    int kept = 0;
    for (int i = 0; i < 3; ++i) {
        Stranger greedy(room, "127.0.0.2");
        const int number = greedy.EnterRoom("room", "greedy " + std::to_string(i));
        ASSERT_GT(number, 0);
        for (auto& message : greedy.received) kept += message[0] == uint8_t(FromRoom::Call);
        for (int j = 0; j < 500; ++j) greedy.Say(CallMessage(1, "Hit", {1.0f, ValueList{j}}, ToOthers | Buffered));
        for (int j = 0; j < 20; ++j) greedy.Say(InstantiateMessage(number * viewsPerPlayer + 1 + j));
        EXPECT_FALSE(greedy.Await(uint8_t(FromRoom::Refused)).empty());
    }
    // Refused messages reached nobody, and there is space left for others.
    Stranger modest(room, "127.0.0.3");
    const int number = modest.EnterRoom("room", "modest");
    room.Settle();
    modest.Receive();
    int calls = 0, objects = 0;
    for (auto& message : modest.received) {
        calls += message[0] == uint8_t(FromRoom::Call);
        objects += message[0] == uint8_t(FromRoom::Instantiated);
    }
    EXPECT_GT(calls, 10);
    EXPECT_LT(calls, 40);
    EXPECT_LE(objects, 10);
    modest.received.clear();
    modest.Say(CallMessage(1, "Hit", {1.0f, ValueList{}}, ToAll | ViaServer | Buffered));
    EXPECT_FALSE(modest.Await(uint8_t(FromRoom::Call)).empty());
    modest.Say(InstantiateMessage(number * viewsPerPlayer + 1));
    Stranger newcomer(room, "127.0.0.4");
    ASSERT_GT(newcomer.EnterRoom("room", "newcomer"), 0);
    room.Settle();
    newcomer.Receive();
    int afterwards = 0;
    for (auto& message : newcomer.received) afterwards += message[0] == uint8_t(FromRoom::Call);
    EXPECT_EQ(afterwards, calls + 1);
}

// Each thing that a player places is kept as one object and three calls, some with arguments.
TEST(RoomServer, KeepsAVillageOfOnePlayerForWhoComesLater) {
    constexpr int things = 4000;
    TestRoom room(1);
    room.Join();
    Stranger builder(room, "127.0.0.2");
    const int first = builder.EnterRoom("room", "builder") * viewsPerPlayer + 1;
    for (int i = 0; i < things; ++i) {
        builder.Say(InstantiateMessage(first + i));
        for (int call = 0; call < 3; ++call)
            builder.Say(CallMessage(first + i, "SpawnObjectFromBundle", {call}, ToOthers | Buffered));
        if (i % 200 == 0) builder.Listen();
    }
    builder.Listen();
    EXPECT_EQ(builder.Heard(FromRoom::Refused), 0);
    Stranger newcomer(room, "127.0.0.3");
    ASSERT_GT(newcomer.EnterRoom("room", "newcomer"), 0);
    for (int i = 0; i < 10 && newcomer.Heard(FromRoom::Call) < 3 * things; ++i) newcomer.Listen();
    EXPECT_EQ(newcomer.Heard(FromRoom::Instantiated), things);
    EXPECT_EQ(newcomer.Heard(FromRoom::Call), 3 * things);
}

// The call that tells what an object is comes after the object. In a room that is full, neither must come alone.
TEST(RoomServer, KeepsNoObjectWithoutItsCall) {
    room_server::Settings settings;
    settings.limits.storedBytes = 20300;
    TestRoom room(1, settings);
    room.Join();
    Stranger builder(room, "127.0.0.2"), friends(room, "127.0.0.3");
    ASSERT_GT(friends.EnterRoom("room", "friend"), 0);
    const int first = builder.EnterRoom("room", "builder") * viewsPerPlayer + 1;
    for (int i = 0; i < 100; ++i) {
        builder.Say(InstantiateMessage(first + i));
        builder.Say(CallMessage(first + i, "SpawnObjectFromBundle", {i}, ToOthers | Buffered));
    }
    builder.Listen();
    friends.Listen();
    EXPECT_GT(friends.Heard(FromRoom::Instantiated), 20);
    EXPECT_LT(friends.Heard(FromRoom::Instantiated), 100);
    EXPECT_EQ(friends.Heard(FromRoom::Call), friends.Heard(FromRoom::Instantiated));
}

TEST(RoomServer, BoundsWhatAllRoomsKeepTogether) {
    room_server::Settings settings;
    settings.limits.allStoredBytes = 80000;
    TestRoom room(1, settings);
    room.Join();
    Stranger greedy(room, "127.0.0.2"), again(room, "127.0.0.2"), modest(room, "127.0.0.3");
    ASSERT_GT(greedy.EnterRoom("room", "greedy"), 0);
    again.Login("again");
    ASSERT_GT(again.Enter(again.Create({.name = "another"})), 0);
    ASSERT_GT(modest.EnterRoom("room", "modest"), 0);
    // Whether the server has stored the call: then it also sends it back.
    auto isKept = [&](Stranger& sender) {
        sender.received.clear();
        sender.Say(CallMessage(1, "Hit", {std::string(500, 'x')}, ToAll | ViaServer | Buffered));
        room.Settle();
        sender.Receive();
        return std::any_of(sender.received.begin(), sender.received.end(),
                           [](auto& message) { return message[0] == uint8_t(FromRoom::Call); });
    };
    int kept = 0;
    while (kept < 100 && isKept(greedy)) ++kept;
    EXPECT_GT(kept, 10);
    EXPECT_LT(kept, 40);
    EXPECT_FALSE(isKept(again)) << "in a room of its own";
    EXPECT_TRUE(isKept(modest));
    greedy.Say(Start(ToRoom::ForgetCalls));
    EXPECT_TRUE(isKept(greedy));
    EXPECT_TRUE(isKept(again));
}

TEST(RoomServer, LeavesARoomToItsHostAndObjectsToTheirOwners) {
    TestRoom room(2);
    room.Join();
    AddEar(room, 0);
    Stranger guest(room);
    const int own = guest.EnterRoom("room") * viewsPerPlayer + 1;
    auto& hall = *room.Client(0).CurrentRoom();

    for (const ValueTable& change :
         {ValueTable{{uint8_t(RoomKey::Open), false}}, ValueTable{{uint8_t(RoomKey::Visible), false}},
          ValueTable{{uint8_t(RoomKey::Capacity), 1}, {"clock", 5}},
          ValueTable{{uint8_t(RoomKey::LobbyKeys), ValueList{"x"}}}})
        EXPECT_FALSE(guest.Ask(RoomPropertiesMessage(change), FromRoom::Refused).empty());
    EXPECT_FALSE(hall.Properties().Has("clock"));
    EXPECT_FALSE(guest.Ask(RoomPropertiesMessage({{"clock", 5}}), FromRoom::RoomProperties).empty());
    room.Settle();
    EXPECT_EQ(hall.Get<int>("clock"), 5);
    EXPECT_TRUE(hall.IsOpen() && hall.IsVisible());

    // The guest destroys his own object and another player's.
    Stranger owner(room);
    const int others = owner.EnterRoom("room", "owner") * viewsPerPlayer + 1;
    owner.Say(InstantiateMessage(others));
    guest.Say(InstantiateMessage(own));
    guest.Await(uint8_t(FromRoom::Instantiated));
    EXPECT_FALSE(guest.Ask(DestroyMessage({own, others}), FromRoom::Refused).empty());
    const Bytes gone = owner.Await(uint8_t(FromRoom::Destroyed));
    WireReader destroyed(gone);
    destroyed.Byte();
    EXPECT_EQ(destroyed.Int(0, 9), 1);
    EXPECT_EQ(destroyed.Int(0, INT32_MAX), own);

    // For 2 s, a player who has lost an object can still call as its owner, as he may not know it yet.
    auto flagsOfCall = [&] {
        owner.Say(CallMessage(others, "Hit", {}, ToOthers, 0));
        const Bytes call = guest.Await(uint8_t(FromRoom::Call));
        return call.empty() ? -1 : int(call[1]);
    };
    guest.Say(OwnMessage(others, own / viewsPerPlayer));
    guest.Await(uint8_t(FromRoom::Owned));
    EXPECT_EQ(flagsOfCall(), FromOwner);
    room.RunSeconds(2);
    EXPECT_EQ(flagsOfCall(), 0);
    // A player who gives an object away himself knows it at once.
    owner.Say(OwnMessage(others, others / viewsPerPlayer));
    owner.Say(OwnMessage(others, own / viewsPerPlayer));
    guest.Await(uint8_t(FromRoom::Owned));
    EXPECT_EQ(flagsOfCall(), 0);
}

// The server enforces the rights that the game gives to a room.
TEST(RoomServer, KeepsToTheRightsOfARoom) {
    constexpr int match = 5, thing = 1500;
    TestRoom room(1);
    room.Join({.name = "room",
               .rights = RoomRights{.ofHost = {"map"},
                                    .ofViews = {{match, {"phase"}}},
                                    .managers = {{1, 999}},
                                    .away = {"away"},
                                    .removal = {"DestroyMe"}}});
    Stranger guest(room, "127.0.0.2"), other(room, "127.0.0.3");
    const int own = guest.EnterRoom("room", "guest"), others = other.EnterRoom("room", "other");
    auto write = [&](const char* key) {
        guest.Listen();
        guest.received.clear();
        guest.Say(RoomPropertiesMessage({{key, 1}}));
        guest.Listen();
        return guest.Heard(FromRoom::RoomProperties) > 0;
    };
    auto take = [&](Stranger& who, int view, int owner) {
        who.Listen();
        who.received.clear();
        who.Say(OwnMessage(view, owner));
        who.Listen();
        return who.Heard(FromRoom::Owned) > 0;
    };
    auto isAway = [&](bool away) {
        auto as = room.As(0);
        Realtime().Me().Set("away", away);
        room.Settle();
    };

    // A match belongs to the host. While he is away, any player can take it.
    EXPECT_TRUE(write("open to all"));
    EXPECT_FALSE(write("map"));
    EXPECT_FALSE(write("phase"));
    EXPECT_FALSE(take(guest, match, own));
    isAway(true);
    EXPECT_FALSE(take(guest, match, others)) << "not for somebody else";
    EXPECT_TRUE(take(guest, match, own));
    isAway(false);
    EXPECT_TRUE(write("phase"));
    EXPECT_FALSE(write("map"));
    EXPECT_FALSE(take(other, match, others));
    {
        auto as = room.As(0);
        Realtime().CurrentRoom()->Set("phase", 2);  // not even the host may, while another player has the match
        room.Settle();
        EXPECT_EQ(Realtime().CurrentRoom()->Get<int>("phase"), 1);
    }

    // Any player can take a thing, unless the one who has it locks it.
    auto lock = [](int view, bool on) {
        auto message = Start(ToRoom::Lock);
        message.Whole(view);
        message.Byte(on);
        return message;
    };
    EXPECT_TRUE(take(guest, thing, own));
    other.Say(lock(thing, true));
    EXPECT_TRUE(take(other, thing, others)) << "it was not his to lock";
    other.Say(lock(thing, true));
    EXPECT_FALSE(take(guest, thing, own));
    EXPECT_TRUE(take(other, thing, own));
    EXPECT_TRUE(take(other, thing, others)) << "the lock went with the one who set it";

    // Nobody can take another player's avatar.
    const int avatar = others * viewsPerPlayer + 1;
    auto place = InstantiateMessage(avatar);
    const auto placing = std::find(place.bytes.begin() + 1, place.bytes.end(), 0);
    *placing = Fixed;
    other.Say(place);
    room.Settle();
    EXPECT_FALSE(take(guest, avatar, own));
    EXPECT_TRUE(take(other, avatar, 1));

    // The lock of a player who leaves ends, although the host says that the thing is his now.
    other.Say(lock(thing, true));
    other.Disconnect();
    room.Settle();
    {
        auto as = room.As(0);
        auto& view = GameObject::Create("Thing").AddComponent<NetworkView>();
        view.SetId(thing);
        view.SetOwnerHere(1);
        room.Settle();
    }
    EXPECT_TRUE(take(guest, thing, own));
}

TEST(RoomServer, KnowsWhoComesBack) {
    TestRoom room(2);
    room.Join();
    const auto find = [&](int number) -> const Player& { return *room.Client(1).CurrentRoom()->Find(number); };
    Stranger builder(room, "127.0.0.2"), brother(room, "127.0.0.2"), liar(room, "127.0.0.3");
    const int before = builder.EnterRoom("room", "builder");
    builder.Say(InstantiateMessage(before * viewsPerPlayer + 1));
    room.Settle();
    builder.Disconnect();
    room.RunSeconds(1);
    Stranger again(room, "127.0.0.4");
    const int his = brother.EnterRoom("room", "brother"), liars = liar.EnterRoom("room", "liar"),
              now = again.EnterRoom("room", "builder");
    room.Settle();
    EXPECT_TRUE(find(now).Had(before));
    for (const int other : {1, 2, his, liars}) EXPECT_FALSE(find(other).Had(before)) << other;
    EXPECT_FALSE(find(now).HasOpenedRoom());

    {
        auto as = room.As(0);
        Realtime().LeaveRoom();
        room.RunUntil([] { return Realtime().IsOnMaster(); });
        Realtime().JoinRoom("room");
        room.RunUntil([] { return Realtime().InRoom(); });
    }
    room.Settle();
    const int opener = room.Client(0).Me().Number();
    EXPECT_GT(opener, now);
    EXPECT_TRUE(find(opener).HasOpenedRoom());
    EXPECT_FALSE(find(2).HasOpenedRoom());

    // A household has the number of the first player from its address, even if he has left.
    EXPECT_EQ(find(opener).Household(), 1);
    EXPECT_EQ(find(2).Household(), 1);
    EXPECT_EQ(find(his).Household(), before);
    for (const int other : {liars, now}) EXPECT_EQ(find(other).Household(), other);
}

// The same player enters again: his first game has died, or it still runs and this is a second one.
TEST(RoomServer, MissesTheDeadAsSoonAsTheyAreBack) {
    for (const bool hasDied : {false, true}) {
        TestRoom room(1);
        room.Join();
        Stranger game(room), another(room);
        game.Login("game", "his");
        const int number = game.Enter(game.Join("room"));
        if (hasDied) game.CloseSocket();
        another.Login("another", "his");
        const int now = another.Enter(another.Join("room"));
        for (int halfSecond = 0; halfSecond < 10; ++halfSecond)
            for (Stranger* each : {&game, &another})
                if (each == &another || !hasDied) each->Listen();
        const Room& hall = *room.Client(0).CurrentRoom();
        EXPECT_EQ(hall.Find(number) == nullptr, hasDied);
        ASSERT_NE(hall.Find(now), nullptr);
        EXPECT_TRUE(hall.Find(now)->Had(number));
    }
}

TEST(RoomServer, LeavesToOwnersWhatIsTheirs) {
    TestRoom room(1);
    room.Join(
        {.name = "room", .rights = RoomRights{.ofHost = {OfOwner("owner_", "called_")}, .away = {AsPing("ping")}}});
    Stranger owner(room), other(room);
    const int number = owner.EnterRoom("room", "first");
    other.EnterRoom("room", "second");
    struct Write {
        Stranger& by;
        engine::ValueTable changes;
        bool isAllowed;
    };
    const auto expect = [&](std::initializer_list<Write> writes) {
        for (const auto& [by, changes, isAllowed] : writes) {
            by.Listen();
            by.received.clear();
            by.Say(RoomPropertiesMessage(changes));
            by.Listen();
            EXPECT_EQ(by.Heard(FromRoom::RoomProperties) > 0, isAllowed)
                << changes.begin()->first.To<std::string>().value_or("");
        }
    };
    expect({{owner, {{"owner_3", "first"}, {"called_3", "First"}}, true},
            {other, {{"owner_3", "second"}, {"called_3", "Second"}}, false},
            {other, {{"owner_3", ""}, {"called_3", ""}}, false},
            {other, {{"called_3", "a fool"}}, false},
            {other, {{"owner_4", "first"}}, false},
            {other, {{"called_4", "a fool"}}, false},
            {owner, {{"owner_3", "second"}}, false},
            {owner, {{"called_3", "The first"}}, true},
            {other, {{"owner_4", ""}, {"called_4", ""}}, true}});

    // Players can't claim a better ping than the server has measured.
    const auto claims = [&](int milliseconds) {
        auto change = Start(ToRoom::PlayerProperties);
        change.Whole(number);
        change.Write(engine::ValueTable{{"ping", milliseconds}});
        change.Write(engine::ValueTable());
        owner.Say(change);
        room.Settle();
    };
    const auto known = [&] { return room.Client(0).CurrentRoom()->Find(number)->Get<int>("ping"); };
    claims(0);
    EXPECT_EQ(known(), 0) << "it is not measured yet";
    for (int i = 0; i < 24; ++i) owner.Listen(), other.Listen();
    EXPECT_GT(known(), 0);
    for (const auto& [claimed, isKnown] : {std::pair(0, false), {9000, true}, {-5, true}}) {
        claims(claimed);
        EXPECT_EQ(known() == claimed, isKnown) << claimed;
    }

    // Each player can own one thing, and may change it for another.
    expect({{owner, {{"owner_5", "first"}}, false},
            {other, {{"owner_4", "second"}, {"owner_5", "second"}}, false},
            {owner, {{"owner_3", ""}, {"called_3", ""}}, true},
            {owner, {{"owner_5", "first"}}, true},
            {owner, {{"owner_5", ""}, {"owner_3", "first"}}, true}});

    owner.Disconnect();
    room.RunSeconds(1);
    expect({{other, {{"owner_3", "second"}, {"called_3", "Second"}}, true}});
}

TEST(RoomServer, LetsNobodyClearTheWorldAway) {
    room_server::Settings settings;
    settings.limits.takenAtOnce = 20;
    settings.limits.takenPerSecond = 10;
    TestRoom room(1, settings);
    room.Join({.name = "room", .rights = RoomRights{.removal = {"DestroyMe"}}});
    Stranger builder(room, "127.0.0.2"), thief(room, "127.0.0.3"), again(room, "127.0.0.3");
    const int first = builder.EnterRoom("room", "builder") * viewsPerPlayer + 1;
    const int number = thief.EnterRoom("room", "thief");
    again.EnterRoom("room", "again");
    for (int i = 0; i < 200; ++i) builder.Say(InstantiateMessage(first + i));
    room.Settle();
    auto counted = [](FromRoom kind, Stranger& who) {
        who.Listen();
        return who.Heard(kind);
    };
    for (int i = 0; i < 100; ++i) thief.Say(OwnMessage(first + i, number));
    EXPECT_NEAR(counted(FromRoom::Owned, builder), 20, 5);
    builder.received.clear();
    for (int i = 100; i < 200; ++i)
        again.Say(i % 2 ? CallMessage(first + i, "DestroyMe", {})
                        : CallMessage(first + i, "SendRpcToChildWithoutParams", {"DestroyMe"}));
    EXPECT_LE(counted(FromRoom::Call, builder), 5) << "it is one address";
    room.RunSeconds(1);
    for (int i = 100; i < 200; ++i) again.Say(CallMessage(first + i, "DestroyMe", {}));
    EXPECT_NEAR(counted(FromRoom::Call, builder), 13, 6);
    // Players can remove any number of their own things, and the host any number of all things.
    thief.Listen();
    thief.received.clear();
    for (int i = 100; i < 200; ++i) builder.Say(DestroyMessage({first + i}));
    EXPECT_EQ(counted(FromRoom::Destroyed, thief), 100);
    auto as = room.As(0);
    for (int i = 0; i < 100; ++i) Realtime().DestroyObjectsOf(first / viewsPerPlayer);
    EXPECT_EQ(counted(FromRoom::DestroyedOf, thief), 100);
}

TEST(RoomServer, KeepsSpaceForThePropertiesOfTheHost) {
    TestRoom room(1);
    room.Join();
    auto& hall = *room.Client(0).CurrentRoom();
    for (int i = 0; i < 12; ++i) {
        Stranger greedy(room, "127.0.0." + std::to_string(2 + i % 6));
        greedy.EnterRoom("room", "greedy " + std::to_string(i));
        for (int j = 0; j < 300; ++j)
            greedy.Say(RoomPropertiesMessage({{i * 1000 + j, std::string(size_t(i % 3) * 100, 'x')}}));
        room.Settle();
    }
    EXPECT_GT(hall.Properties().Size(), 50u);
    EXPECT_LT(hall.Properties().Size(), 510u);
    Stranger modest(room, "127.0.0.9");
    modest.EnterRoom("room", "modest");
    EXPECT_FALSE(modest.Ask(RoomPropertiesMessage({{"score", 1}}), FromRoom::RoomProperties).empty());
    auto as = room.As(0);
    for (int i = 0; i < 400; ++i) Realtime().CurrentRoom()->Set("own " + std::to_string(i), i);
    room.RunSeconds(2);
    EXPECT_EQ(hall.Get<int>("own 399"), 399);
}

TEST(RoomServer, LetsNobodyReplaceWhatTheHostHadStored) {
    TestRoom room(1);
    room.Join();
    AddEar(room, 0);
    Stranger guest(room);
    guest.EnterRoom("room");
    auto as = room.As(0);
    Realtime().FindView(1)->Call("Hit", Target::Others.LatestOnly(), 1.0f, std::vector<int>{1});
    room.Settle();
    for (int i = 2; i < 5; ++i)
        guest.Say(CallMessage(1, "Hit", {float(i), ValueList{}}, ToOthers | Buffered | LatestOnly));
    auto stored = [&] {
        room.Settle();
        Stranger newcomer(room);
        newcomer.EnterRoom("room", "newcomer");
        room.Settle();
        newcomer.Receive();
        std::vector<int> flags;
        for (auto& message : newcomer.received)
            if (message[0] == uint8_t(FromRoom::Call)) flags.push_back(message[1]);
        return flags;
    };
    EXPECT_THAT(stored(), ElementsAre(FromHost | FromOwner | Replayed, Replayed));
    // The host can replace them all.
    Realtime().FindView(1)->Call("Hit", Target::Others.LatestOnly(), 9.0f, std::vector<int>{1});
    EXPECT_THAT(stored(), ElementsAre(FromHost | FromOwner | Replayed));
}

TEST(RoomServer, RemovesWhomTheHostRemoves) {
    TestRoom room(1);
    room.Join();
    Stranger stubborn(room), other(room);
    const int number = stubborn.EnterRoom("room", "stubborn"), others = other.EnterRoom("room", "other");
    auto remove = Start(ToRoom::Remove);
    remove.Whole(number);
    EXPECT_FALSE(other.Ask(remove, FromRoom::Refused).empty());
    auto as = room.As(0);
    EXPECT_TRUE(Realtime().CurrentRoom()->Remove(*Realtime().CurrentRoom()->Find(number)));
    auto isIn = [&](Stranger& who) {
        who.Receive();
        return who.IsOpen();
    };
    room.RunSeconds(1.5);
    EXPECT_TRUE(isIn(stubborn)) << "he may say goodbye";
    room.RunSeconds(1);
    EXPECT_FALSE(isIn(stubborn));
    EXPECT_TRUE(isIn(other));
    EXPECT_EQ(Realtime().CurrentRoom()->Find(number), nullptr);
    EXPECT_NE(Realtime().CurrentRoom()->Find(others), nullptr);
    stubborn.Connect(room.Server().Port());
    EXPECT_GT(stubborn.EnterRoom("room", "stubborn"), 0);
}

// The brother shares the address of a player who is voted out twice, the second time after he has left.
TEST(RoomServer, KeepsOutWhomThePlayersVoteOut) {
    room_server::Settings settings;
    settings.limits.unreadBytes = 1 << 20;
    TestRoom room(1, settings);
    room.Join();
    Room& hall = *room.Client(0).CurrentRoom();
    Stranger rude(room, "127.0.0.2"), brother(room, "127.0.0.2"), newcomer(room, "127.0.0.2");
    Stranger other(room, "127.0.0.3");
    int visits = 0;
    const auto come = [&](Stranger& who) {
        for (Stranger* each : {&brother, &newcomer}) each->Say(EventMessage("still here"));
        who.Connect(room.Server().Port());
        return who.EnterRoom("room", "visitor " + std::to_string(++visits));
    };
    const auto voteOut = [&](int number) {
        {
            auto as = room.As(0);
            EXPECT_TRUE(hall.VoteOut(number));
        }
        room.RunSeconds(2.5);
    };
    ASSERT_GT(come(brother), 0);
    for (const bool leavesBefore : {false, true}) {
        const int number = come(rude);
        ASSERT_GT(number, 0);
        if (leavesBefore) {
            rude.Disconnect();
            room.RunSeconds(5);
            ASSERT_GT(come(rude), 0);
        }
        voteOut(number);
        EXPECT_TRUE(rude.IsDropped()) << leavesBefore;
        EXPECT_FALSE(brother.IsDropped());
        EXPECT_EQ(come(rude), 0);
        if (leavesBefore) continue;
        EXPECT_GT(come(other), 0) << "he lives elsewhere";
        room.PassSeconds(290);
        EXPECT_EQ(come(rude), 0);
        room.PassSeconds(10);
    }
    // The brother's line is cut. Until that is certain, another player from his address has to wait.
    brother.CloseSocket();
    room.RunSeconds(4);
    newcomer.Connect(room.Server().Port());
    newcomer.Login("brother");
    newcomer.AskIn(newcomer.Join("room"));
    const auto isIn = [&] {
        newcomer.Listen();
        return newcomer.Heard(FromRoom::Entered) > 0;
    };
    EXPECT_FALSE(isIn());
    for (int i = 0; i < 300 && !isIn(); ++i) {
        auto as = room.As(0);
        for (int j = 0; j < 10; ++j) Realtime().RaiseEvent(1, std::string(4000, 'x'));
        other.Listen();
    }
    EXPECT_TRUE(isIn());
    EXPECT_EQ(come(rude), 0);
}

TEST(RoomServer, ReleasesTheNamesOfThoseWhoNeverEnter) {
    TestRoom room(1);
    Stranger spoiler(room);
    spoiler.Login("absent", "his own key");
    const auto ticket = spoiler.Create({.name = "taken"});
    spoiler.Connect(ticket.port);
    auto enter = Start(ToRoom::Enter);
    enter.Text(ticket.code);
    enter.Byte(200);
    spoiler.Say(enter);
    EXPECT_TRUE(spoiler.IsDropped());
    room.Settle();
    Stranger absent(room);
    ASSERT_TRUE(absent.Login("absent", "his own key"));
    const auto old = absent.Create({.name = "taken"});
    EXPECT_NE(old.port, 0);

    // A player can enter a room that he has made closed. It ends when he leaves.
    EXPECT_GT(absent.Enter(old), 0);
    absent.Disconnect();
    room.Settle();
    absent.Connect(room.Server().Port());
    absent.Login("absent", "his own key");
    EXPECT_GT(absent.Enter(absent.Create({.name = "closed", .open = false})), 0);
    absent.Disconnect();
    room.Settle();
    absent.Connect(room.Server().Port());
    absent.Login("absent", "his own key");
    const auto again = absent.Create({.name = "closed"});
    EXPECT_NE(again.port, 0);
    ASSERT_GT(absent.Enter(again), 0);

    // A ticket for this room is not valid for a later one with the same name.
    Stranger early(room);
    early.Login("early");
    const auto ticketForThis = early.Join("closed");
    ASSERT_NE(ticketForThis.port, 0);
    absent.Disconnect();
    room.Settle();
    absent.Connect(room.Server().Port());
    absent.Login("absent", "his own key");
    ASSERT_GT(absent.Enter(absent.Create({.name = "closed", .password = "new"})), 0);
    EXPECT_EQ(early.Enter(ticketForThis), 0);
}

// Nobody else can take a user's id while he goes from a room to the lobby, or while his line is broken.
TEST(RoomServer, KeepsTheIdsOfThoseWhoLeft) {
    room_server::Settings settings;
    settings.limits.userIdsKept = 20;
    TestRoom room(1, settings);
    Stranger owner(room, "127.0.0.2"), thief(room, "127.0.0.3");
    ASSERT_TRUE(owner.Login("owner", "his key"));
    ASSERT_GT(owner.Enter(owner.Create({.name = "room"})), 0);
    owner.Disconnect();
    room.RunSeconds(100);
    thief.Connect(room.Server().Port());
    EXPECT_FALSE(thief.Login("owner", "another key"));
    owner.Connect(room.Server().Port());
    EXPECT_TRUE(owner.Login("owner", "his key"));
    owner.Disconnect();
    // However many ids an address has used, only the last ones are kept, and no other address loses any.
    for (int i = 0; i < 40; ++i) {
        thief.Connect(room.Server().Port());
        ASSERT_TRUE(thief.Login("id " + std::to_string(i), "key"));
        thief.Disconnect();
        room.Settle();
    }
    auto isFree = [&](const std::string& id) {
        thief.Connect(room.Server().Port());
        return thief.Login(id, "some key");
    };
    EXPECT_TRUE(isFree("id 3"));
    EXPECT_FALSE(isFree("id 30"));
    EXPECT_FALSE(isFree("owner"));
    room.RunSeconds(121);
    EXPECT_TRUE(isFree("owner"));
}

// All players send each newcomer the state of their things, so only a few from one address may enter at once.
TEST(RoomServer, LetsNewcomersOfOneAddressWait) {
    room_server::Settings settings;
    settings.limits.newcomersAtOnce = 5;
    TestRoom room(1, settings);
    room.Join();
    auto& hall = *room.Client(0).CurrentRoom();
    std::vector<std::unique_ptr<Stranger>> crowd;
    auto come = [&](int number, const char* address) {
        auto& each = *crowd.emplace_back(std::make_unique<Stranger>(room, address));
        each.Login("newcomer " + std::to_string(number));
        each.AskIn(each.Join("room"));
    };
    auto isIn = [&](const char* userId) {
        return std::any_of(hall.Players().begin(), hall.Players().end(),
                           [=](auto* player) { return player->UserId() == userId; });
    };
    for (int i = 0; i < 10; ++i) come(i, "127.0.0.2");
    room.Settle();
    EXPECT_TRUE(isIn("newcomer 4"));
    EXPECT_FALSE(isIn("newcomer 8"));
    come(10, "127.0.0.3");
    room.Settle();
    EXPECT_TRUE(isIn("newcomer 10")) << "others don't wait for them";
    crowd[8]->Disconnect();  // leaves while he waits
    for (int i = 0; i < 8; ++i) {
        room.RunSeconds(0.5);
        for (auto& each : crowd) each->Receive();
    }
    EXPECT_TRUE(isIn("newcomer 9"));
    EXPECT_FALSE(isIn("newcomer 8"));
}

// Without a limit, many rooms that change all the time would fill the lines of all clients in the lobby.
TEST(RoomServer, TellsTheLobbyOfChangesAtARate) {
    TestRoom room(0);
    std::vector<std::unique_ptr<Stranger>> makers;
    auto make = [&](const std::string& name, const char* address) {
        auto& maker = *makers.emplace_back(std::make_unique<Stranger>(room, address));
        maker.Login(name);
        ASSERT_GT(maker.Enter(maker.Create({.name = name, .lobbyKeys = {"x"}})), 0);
    };
    for (int i = 0; i < 28; ++i) make("busy " + std::to_string(i), "127.0.0.2");
    make("quiet", "127.0.0.3");
    Stranger visitor(room, "127.0.0.4");
    visitor.Login("visitor");
    visitor.Say(Start(ToFront::JoinLobby));
    visitor.Listen();
    visitor.received.clear();
    size_t bytes = 0;
    double heardAt = 0;
    for (int turn = 0; turn < 50; ++turn) {  // ten seconds
        for (auto& maker : makers)
            if (maker != makers.back())
                maker->Say(RoomPropertiesMessage({{"x", std::string(1900, char('a' + turn % 20))}}));
        if (turn == 25) makers.back()->Say(RoomPropertiesMessage({{"x", "news"}}));
        room.RunSeconds(0.2);
        visitor.Receive();
        for (auto& maker : makers) maker->Receive(), maker->received.clear();
        for (auto& message : visitor.received) {
            bytes += message.size();
            const std::string text(message.begin(), message.end());
            if (text.find("news") != text.npos && heardAt == 0) heardAt = turn;
        }
        visitor.received.clear();
    }
    EXPECT_NEAR(double(bytes) / 10, 32 << 10, 6 << 10);
    EXPECT_GE(heardAt, 25);
    EXPECT_LE(heardAt, 28) << "who seldom says something is heard at once";
}

// A refused player is told the reason, and it also stands in the server's log.
TEST(RoomServer, TellsWhoIsOneTooManyWhy) {
    room_server::Settings settings;
    settings.limits.connectionsPerAddress = 2;
    settings.limits.roomsPerAddress = 1;
    TestRoom room(2, settings);
    room.Join();
    const int late = room.AddPlayer();
    struct Ears : Component, RealtimeListener {
        std::string why;
        void OnJoinRoomFailed(int code, const std::string& text) override { Failed(code, text); }
        void OnCreateRoomFailed(int code, const std::string& text) override { Failed(code, text); }
        void Failed(int code, const std::string& text) { why = code == RealtimeError::TooMuch ? text : "?"; }
    };
    room.Connect(late);
    auto as = room.As(late);
    auto& ears = GameObject::Create("ears").AddComponent<Ears>();
    Realtime().JoinRoom("room");
    EXPECT_TRUE(room.RunUntil([&] { return !ears.why.empty() && Realtime().IsOnMaster(); }));
    EXPECT_EQ(ears.why, "Too many players are connected from your network");
    ears.why.clear();
    Realtime().CreateRoom({.name = "another"});
    EXPECT_TRUE(room.RunUntil([&] { return !ears.why.empty(); }));
    EXPECT_EQ(ears.why, "Too many rooms were made from your network");
    for (const char* line : {"its address has too many connections", "its address has too many (127.0.0.1)"}) {
        auto asFirst = room.As(0);
        EXPECT_TRUE(room[0].Logged(LogKind::Warning, line) || room[late].Logged(LogKind::Warning, line)) << line;
    }
}

// The address may be forged: then the answers go to a machine that has asked for nothing.
TEST(RoomServer, SaysLittleToWhoDoesNotConfirm) {
    room_server::Settings settings;
    settings.address = "127.0.0.1";
    settings.port = 0;
    settings.threads = 1;
    room_server::RoomServer server(settings);
    server.Start();
    ENetAddress own{}, address{};
    enet_address_set_host_ip(&own, "127.0.0.2");
    enet_address_set_host_ip(&address, "127.0.0.1");
    address.port = server.Port();
    // Records the first datagram of a client, and sends it from a socket that never confirms the connection.
    ENetSocket ear = enet_socket_create(ENET_SOCKET_TYPE_DATAGRAM);
    ASSERT_EQ(enet_socket_bind(ear, &own), 0);
    enet_socket_get_address(ear, &own);
    ENetHost* client = OpenEndpoint(nullptr, 1);
    enet_host_connect(client, &own, Channels, version);
    enet_host_flush(client);
    uint8_t first[1500];
    ENetBuffer buffer{first, sizeof first};
    ENetAddress from{};
    enet_uint32 readable = ENET_SOCKET_WAIT_RECEIVE;
    enet_socket_wait(ear, &readable, 1000);
    const int length = enet_socket_receive(ear, &from, &buffer, 1);
    ASSERT_GT(length, 0);
    buffer = {first, size_t(length)};
    enet_socket_send(ear, &address, &buffer, 1);
    int answered = 0;
    for (const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(4);
         std::chrono::steady_clock::now() < end;) {
        uint8_t answer[1500];
        ENetBuffer place{answer, sizeof answer};
        readable = ENET_SOCKET_WAIT_RECEIVE;
        enet_socket_wait(ear, &readable, 100);
        if (readable & ENET_SOCKET_WAIT_RECEIVE) answered += enet_socket_receive(ear, &from, &place, 1);
    }
    enet_host_destroy(client);
    enet_socket_destroy(ear);
    server.Stop();
    EXPECT_GT(answered, 0);
    EXPECT_LE(answered, 3 * length);
}

TEST(RoomServer, AnswersWhetherAnybodyReadsItsLogOrNot) {
    for (const bool isService : {false, true}) {
        int ends[2];
        ASSERT_EQ(isService ? socketpair(AF_UNIX, SOCK_STREAM, 0, ends) : pipe(ends), 0);
        const int before = dup(STDERR_FILENO);
        dup2(ends[1], STDERR_FILENO);
        close(ends[1]);
        Log::DontDependOnReader();
        TestRoom room(1);
        const auto writesAndAnswers = [&](const char* name) {
            for (int i = 0; i < 400; ++i) Log::Error(std::string(1000, 'x'));  // more than a pipe or socket holds
            return Stranger(room).Login(name);
        };
        EXPECT_TRUE(writesAndAnswers("his reader hangs"));
        close(ends[0]);
        EXPECT_TRUE(writesAndAnswers("his reader has gone"));
        dup2(before, STDERR_FILENO);
        close(before);
    }
}

// Somebody who knows a player's address and port could otherwise end his connection with forged datagrams: the other
// numbers in them are easily guessed.
TEST(RoomServer, HearsNobodyWhoSpeaksInAnothersName) {
    TestRoom room(2);
    room.Join();
    Ear& ear = AddEar(room, 0);
    ENetAddress any{};
    enet_address_set_host_ip(&any, "127.0.0.2");
    Stranger victim(room, "127.0.0.2");
    ASSERT_GT(victim.EnterRoom("room"), 0);
    const uint16_t port = victim.Port(), own = victim.OwnPort();
    victim.CloseSocket();  // frees the port for the forger
    ENetAddress forged{any.host, own}, server{};
    enet_address_set_host_ip(&server, "127.0.0.1");
    server.port = port;
    ENetSocket socket = enet_socket_create(ENET_SOCKET_TYPE_DATAGRAM);
    ASSERT_EQ(enet_socket_bind(socket, &forged), 0);
    for (uint16_t peer = 0; peer < 16; ++peer) {
        for (uint16_t session = 0; session < 4; ++session) {
            // A header with the place of the connection, then a command that ends it; with and without a checksum.
            for (const bool withChecksum : {false, true}) {
                WireWriter datagram;
                auto number = [&](uint16_t value) {
                    datagram.Byte(uint8_t(value >> 8));
                    datagram.Byte(uint8_t(value));
                };
                number(uint16_t(peer | session << 12));
                if (withChecksum) datagram.Raw(Bytes{1, 2, 3, 4});
                datagram.Raw(
                    Bytes{uint8_t(int(ENET_PROTOCOL_COMMAND_DISCONNECT) | int(ENET_PROTOCOL_COMMAND_FLAG_UNSEQUENCED)),
                          0xff, 0, 0, 0, 0, 0, 0});
                ENetBuffer buffer{datagram.bytes.data(), datagram.bytes.size()};
                enet_socket_send(socket, &server, &buffer, 1);
            }
        }
    }
    room.Settle();
    enet_socket_destroy(socket);
    EXPECT_EQ(ear.gone, 0);
}

// Logs are read in terminals, so control characters in names must not get there.
TEST(RoomServer, WritesNamesOnOneCleanLine) {
    TestRoom room(1);
    Stranger rude(room);
    rude.Login("me\x1b[31m\xc2\x9b\r\x80");
    rude.Say(Start(ToFront::Login));
    ASSERT_TRUE(rude.IsDropped());
    EXPECT_TRUE(room[0].Logged(LogKind::Warning, "room server: me?[31m?? was dropped"));
}

TEST(RoomServer, SlowsDownWhoGuesses) {
    TestRoom room(1);
    auto as = room.As(0);
    room.Join({.name = "vault", .visible = false, .password = "4711"});
    Stranger guesser(room, "127.0.0.2");
    guesser.Login("guesser");
    int tried = 0, refusal = 0;
    for (; tried < 50 && refusal != RealtimeError::TooMuch; ++tried)
        refusal = guesser.Join(tried % 2 ? "vault" : "vaults", std::to_string(tried)).refusal;
    EXPECT_GT(tried, 3) << "a mistyped password costs nothing";
    EXPECT_LT(tried, 12);
    EXPECT_TRUE(room[0].Logged(LogKind::Warning, "a wrong password for a room (127.0.0.2)"));
    EXPECT_EQ(guesser.Join("vault", "4711").refusal, RealtimeError::TooMuch);
    Stranger again(room, "127.0.0.2");
    again.Login("the same under another name");
    EXPECT_EQ(again.Join("vault", "4711").refusal, RealtimeError::TooMuch);
    // A friend at another address does not have to wait.
    Stranger friendly(room, "127.0.0.3");
    friendly.Login("friend");
    EXPECT_GT(friendly.Enter(friendly.Join("vault", "4711")), 0);
    room.RunSeconds(300);
    EXPECT_NE(again.Join("vault", "4711").port, 0);
}

TEST(RoomServer, KeepsPlacesForThoseWhoPlay) {
    room_server::Settings settings;
    settings.limits.connectionsPerAddress = 10;
    TestRoom room(1, settings);
    std::vector<std::unique_ptr<Stranger>> crowd;
    for (int i = 0; i < 12; ++i) crowd.push_back(std::make_unique<Stranger>(room, "127.0.0.2"));
    room.Settle();
    auto open = [&] {
        for (auto& each : crowd) each->Receive();
        return std::count_if(crowd.begin(), crowd.end(), [](auto& each) { return each->IsOpen(); });
    };
    EXPECT_EQ(open(), 10);
    Stranger elsewhere(room, "127.0.0.3");
    EXPECT_TRUE(elsewhere.Login("elsewhere"));

    // One logs in, one only asks for the regions, the others say nothing.
    ASSERT_TRUE(crowd[0]->Login("listener"));
    crowd[1]->Say(Start(ToFront::AskRegions));
    for (int i = 0; i < 20; ++i) room.RunSeconds(1), open(), elsewhere.Receive();
    EXPECT_EQ(open(), 2);
    for (int i = 0; i < 60; ++i) room.RunSeconds(1), open(), elsewhere.Receive();
    EXPECT_EQ(open(), 1);
    EXPECT_TRUE(crowd[0]->IsOpen() && elsewhere.IsOpen());
}

TEST(RoomServer, BoundsWhatEverybodyHasToRead) {
    TestRoom room(1);
    room.Connect(0);
    // Too many lobby keys, too many properties, in a room and of a player.
    Stranger maker(room);
    maker.Login("maker");
    RoomOptions wide{.name = "wide"}, full{.name = "full"}, hollow{.name = "hollow"}, strict{.name = "strict"};
    for (int i = 0; i < 300; ++i) wide.lobbyKeys.emplace_back(i);
    for (int i = 0; i < 1200; ++i) full.properties.Set(i, 1);
    EXPECT_EQ(maker.Create(wide).refusal, RealtimeError::TooMuch);
    EXPECT_EQ(maker.Create(full).refusal, RealtimeError::TooMuch);
    hollow.properties.Set("few bytes, much memory", ValueList(20000));
    EXPECT_EQ(maker.Create(hollow).refusal, RealtimeError::TooMuch);
    strict.rights.emplace().away = std::vector<Value>(100, AsPing("ping"));
    EXPECT_EQ(maker.Create(strict).refusal, RealtimeError::TooMuch);
    full.properties = {};
    for (int i = 0; i < 900; ++i) full.properties.Set(i, std::string(20, 'x'));
    full.lobbyKeys.assign(60, 0);
    ASSERT_GT(maker.Enter(maker.Create(full)), 0);

    // All guests have as many properties as they may. The last one still gets in.
    ValueTable verbose;
    for (int i = 0; i < 900; ++i) verbose.Set(i, true);
    std::vector<std::unique_ptr<Stranger>> guests;
    for (int i = 0; i < 30; ++i) {
        auto& guest = *guests.emplace_back(std::make_unique<Stranger>(room));
        guest.Login("guest " + std::to_string(i));
        ASSERT_GT(guest.Enter(guest.Join("full"), verbose), 0) << i;
    }
    // A nickname that would cover the screens of all others is refused.
    const ValueTable longName{{Player::nicknameKey, std::string(3000, 'W')}};
    Stranger boaster(room);
    boaster.Login("boaster");
    EXPECT_EQ(boaster.Enter(boaster.Join("full"), longName), 0);
    auto as = room.As(0);
    Realtime().JoinRoom("full");
    EXPECT_TRUE(room.RunUntil([&] { return Realtime().InRoom(); }));
    EXPECT_EQ(Realtime().CurrentRoom()->PlayerCount(), 32);
    auto rename = Start(protocol::ToRoom::PlayerProperties);
    rename.Whole(3);  // number of the second guest
    rename.Write(longName);
    rename.Write(ValueTable());
    guests[1]->Say(rename);
    room.Settle();
    EXPECT_EQ(Realtime().CurrentRoom()->Find(3)->Nickname(), "");

    // A client that sends a call with thousands of values is dropped.
    AddEar(room, 0);
    room.RunSeconds(2);
    guests[0]->Say(CallMessage(1, "Hit", {1.0f, ValueList(60000, "x")}));
    bool isDropped = false;  // a long message takes its time
    for (int i = 0; i < 20 && !isDropped; ++i) isDropped = guests[0]->IsDropped();
    EXPECT_TRUE(isDropped);
}

// An unconfirmed connection may come from a forged address, so its place is soon free again.
TEST(RoomServer, ForgetsWhoDoesNotConfirmInTime) {
    TestRoom room(1);
    for (const double seconds : {2.5, 3.5}) {
        int turn = 0;
        BareClient late([&] { ++turn == 2 ? room.RunSeconds(seconds) : room.Step(); });
        late.Connect(room.Server().Port());
        EXPECT_EQ(!late.Ask(Start(ToFront::AskRegions), FromFront::Regions).empty(), seconds < 3) << seconds;
    }
}

// One address can't take the places of all others with connections that it never confirms.
TEST(RoomServer, LetsOthersInWhileSomebodyOnlyKnocks) {
    room_server::Settings settings;
    settings.limits.connectionsPerAddress = 20;
    TestRoom room(1, settings);
    ENetAddress own{}, server{};
    enet_address_set_host_ip(&own, "127.0.0.2");
    enet_address_set_host_ip(&server, "127.0.0.1");
    server.port = room.Server().Port();
    ENetHost* knocking = engine::OpenEndpoint(&own, 3000);
    for (int turn = 0; turn < 10; ++turn) {
        for (int i = 0; i < 300; ++i) enet_host_connect(knocking, &server, Channels, version);
        enet_host_flush(knocking);
        room.Step();
    }
    Stranger elsewhere(room, "127.0.0.3");
    EXPECT_TRUE(elsewhere.Login("elsewhere"));
    enet_host_destroy(knocking);
}

TEST(RoomServer, ListsManyRoomsInSeveralMessages) {
    TestRoom room(1);
    room.Connect(0);
    std::vector<std::unique_ptr<Stranger>> makers;
    for (int i = 0; i < 24; ++i) {
        auto& maker = *makers.emplace_back(std::make_unique<Stranger>(room));
        maker.Login("maker " + std::to_string(i));
        RoomOptions options{.name = std::to_string(i), .properties = {{"map", std::string(1900, 'x')}}};
        options.lobbyKeys = {"map"};
        if (i == 7) options.password = "4711";
        ASSERT_GT(maker.Enter(maker.Create(options)), 0) << i;
    }
    room.Settle();
    // The rooms come in several messages that are not too long, and the player gets the whole list at once.
    Stranger visitor(room);
    visitor.Login("visitor");
    visitor.Say(Start(ToFront::JoinLobby));
    room.Settle();
    visitor.Receive();
    size_t longest = 0, messages = 0;
    for (auto& message : visitor.received) {
        if (message[0] != uint8_t(FromFront::Rooms)) continue;
        ++messages;
        longest = std::max(longest, message.size());
    }
    EXPECT_GE(messages, 3u);
    EXPECT_LT(longest, 20000u);

    struct Lobby : Component, RealtimeListener {
        std::vector<std::vector<RoomInfo>> lists;
        void OnRoomList(const std::vector<RoomInfo>& rooms) override { lists.push_back(rooms); }
    };
    auto as = room.As(0);
    auto& lobby = GameObject::Create("lobby").AddComponent<Lobby>();
    Realtime().JoinLobby();
    room.Settle();
    ASSERT_EQ(lobby.lists.size(), 1u);
    EXPECT_EQ(lobby.lists[0].size(), makers.size());
    for (auto& each : lobby.lists[0]) {
        EXPECT_EQ(each.hasPassword, each.name == "7") << each.name;
        EXPECT_EQ(each.properties.Size(), 1u) << "only what the room shows";
    }
}

TEST(RoomServer, PassesOnNewObjectsAtARate) {
    room_server::Settings settings;
    settings.limits.objectsPerSecond = 10;
    settings.limits.objectsAtOnce = 30;
    TestRoom room(1, settings);
    room.Join();
    Stranger maker(room, "127.0.0.2"), other(room, "127.0.0.3");
    const int number = maker.EnterRoom("room", "maker"), others = other.EnterRoom("room", "other");
    int next = 1;
    auto built = [&] {
        other.received.clear();
        for (int i = 0; i < 100; ++i) maker.Say(InstantiateMessage(number * viewsPerPlayer + next++));
        room.Settle();
        other.Receive();
        return std::count_if(other.received.begin(), other.received.end(),
                             [](auto& message) { return message[0] == uint8_t(FromRoom::Instantiated); });
    };
    EXPECT_NEAR(built(), 30, 5);  // as many as are allowed at once, such as for a plot that is restored
    room.RunSeconds(1);
    EXPECT_NEAR(built(), 10, 5);
    // Players at other addresses do not have to wait.
    maker.received.clear();
    other.Say(InstantiateMessage(others * viewsPerPlayer + 1));
    EXPECT_FALSE(maker.Await(uint8_t(FromRoom::Instantiated)).empty());
}

TEST(RoomServer, LetsNobodyDrownOutTheOthers) {
    room_server::Settings settings;
    settings.limits.bytesPerSecond = 10 << 20;
    settings.limits.roomBytesPerSecond = 200 << 10;
    TestRoom room(1, settings);
    room.Join();
    Ear& ear = AddEar(room, 0);
    Stranger loud(room, "127.0.0.2"), quiet(room, "127.0.0.3");
    loud.EnterRoom("room", "loud");
    quiet.EnterRoom("room", "quiet");
    for (int i = 0; i < 300; ++i) loud.Say(EventMessage(std::string(1000, 'x')));
    for (int i = 0; i < 60; ++i) room.Step(), loud.Receive(), quiet.Receive();
    EXPECT_NEAR(ear.events, 100, 40);
    quiet.received.clear();
    const int before = ear.events;
    quiet.Say(EventMessage(1, ToAll));
    for (int i = 0; i < 3; ++i) room.Step();
    quiet.Receive();
    bool isHeard = false;
    for (auto& message : quiet.received) isHeard |= message.size() < 10;
    EXPECT_TRUE(isHeard);
    EXPECT_LT(ear.events, before + 30);
}

TEST(RoomServer, DropsWhoDoesNotReadBeforeItFillsTheMemory) {
    room_server::Settings settings;
    settings.limits.unreadBytes = 1 << 20;
    TestRoom room(1, settings);
    room.Join();
    Ear& ear = AddEar(room, 0);
    // One of two clients at the same address has gone without a word.
    Stranger gone(room, "127.0.0.2"), reads(room, "127.0.0.2"), speaker(room, "127.0.0.3");
    ASSERT_GT(gone.EnterRoom("room", "gone"), 0);
    ASSERT_GT(reads.EnterRoom("room", "reads"), 0);
    ASSERT_GT(speaker.EnterRoom("room", "speaker"), 0);
    for (int i = 0; i < 200 && ear.gone == 0; ++i) {
        speaker.Say(EventMessage(std::string(4000, 'x')));
        for (int j = 0; j < 3; ++j) room.Step(), reads.Receive(), speaker.Receive();
    }
    EXPECT_EQ(ear.gone, 1);
    EXPECT_TRUE(room[0].Logged(LogKind::Warning, "gone was dropped: it does not read what it gets"));
    room.Settle();
    EXPECT_FALSE(reads.IsDropped());
    EXPECT_FALSE(speaker.IsDropped());
}

TEST(RoomServer, SaysFewLinesAboutWhoMisbehavesOften) {
    TestRoom room(1);
    for (int i = 0; i < 20; ++i) {
        Stranger rude(room, "127.0.0.2");
        rude.Say(Start(ToFront::JoinLobby));
        ASSERT_TRUE(rude.IsDropped());
    }
    Stranger other(room, "127.0.0.3");
    other.Say(Start(ToFront::JoinLobby));
    ASSERT_TRUE(other.IsDropped());
    EXPECT_TRUE(room[0].Logged(LogKind::Warning, "(127.0.0.3)"));
    EXPECT_FALSE(room[0].Logged(LogKind::Warning, "were left out"));
    room.RunSeconds(60);
    EXPECT_TRUE(room[0].Logged(LogKind::Warning, "14 more such lines were left out"));
}

// A game that is closed in the frame in which its player leaves still tells the server.
TEST(RoomServer, HearsOfWhoEndsHisGame) {
    TestRoom room(1);
    room.Join();
    Ear& ear = AddEar(room, 0);
    {
        TestWorld world;
        auto& client = Realtime();
        client.settings.server = room.Address();
        client.settings.appId = "test";
        client.settings.userId = "hasty";
        client.Connect();
        bool asked = false;
        for (int i = 0; i < 3000 && !client.InRoom(); ++i) {
            world.Step(0.01);
            if (!asked && client.IsOnMaster()) asked = client.JoinRoom("room");
            room.Step();
        }
        ASSERT_TRUE(client.InRoom());
    }
    room.Settle();
    EXPECT_EQ(ear.gone, 1);
}

TEST(RoomServer, WorksOnThreadsOfItsOwn) {
    room_server::Settings settings;
    settings.address = "127.0.0.1";
    settings.port = 0;
    settings.threads = 2;
    settings.clientsPerThread = 16;
    room_server::RoomServer server(settings);
    server.Start();
    std::vector<std::unique_ptr<TestWorld>> worlds;
    auto runUntil = [&](auto condition) {
        for (int i = 0; i < 5000 && !condition(); ++i) {
            for (auto& world : worlds) world->Step(0.01);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return condition();
    };
    std::vector<RealtimeClient*> clients;
    for (int i = 0; i < 4; ++i) {
        worlds.push_back(std::make_unique<TestWorld>());
        auto& client = *clients.emplace_back(&Realtime());
        client.settings.server = "127.0.0.1:" + std::to_string(server.Port());
        client.settings.userId = "user " + std::to_string(i);
        client.Connect();
        ASSERT_TRUE(runUntil([&] { return client.IsOnMaster(); }));
        const std::string name = i < 2 ? "first" : "second";  // one on each thread
        if (i % 2 == 0)
            client.CreateRoom({.name = name});
        else
            client.JoinRoom(name);
        ASSERT_TRUE(runUntil([&] { return client.InRoom(); }));
    }
    EXPECT_TRUE(runUntil([&] { return clients[2]->CurrentRoom()->PlayerCount() == 2; }));
    server.Stop();
    EXPECT_TRUE(runUntil([&] { return clients[0]->State() == ClientState::Disconnected; }));
    while (!worlds.empty()) worlds.pop_back();
}

// Without a word from the server, its players would wait for a quarter of a minute.
TEST(RoomServer, TakesLeaveWhenItsTerminalIsClosed) {
    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "room_server";
    const int port = 10000 + getpid() % 20000;  // below those that the system gives to other tests
    const pid_t server = fork();
    if (server == 0) {
        std::signal(SIGHUP, SIG_DFL);
        execl(program.c_str(), "room_server", "--port", std::to_string(port).c_str(), "--threads", "1", "--address",
              "127.0.0.1", nullptr);
        _exit(1);
    }
    BareClient player([] { std::this_thread::sleep_for(std::chrono::milliseconds(1)); });
    const bool came = player.Connect(uint16_t(port));
    kill(server, SIGHUP);
    int status = 0;
    waitpid(server, &status, 0);
    player.Receive();
    EXPECT_TRUE(came);
    EXPECT_FALSE(player.IsOpen());
    EXPECT_EQ(status, 0);
}

// `besiege` does the same for a minute and looks at times and memory.
TEST(RoomServer, LetsPlayersPlayOnUnderSiege) {
    Log::PrintFrom(LogKind::Error);
    room_server::Settings settings;
    settings.address = "127.0.0.1";
    settings.port = 0;
    settings.threads = 2;
    room_server::RoomServer server(settings);
    server.Start();
    const SiegeReport report = Besiege(server.Port(), 3, 4);
    server.Stop();
    Log::PrintFrom(LogKind::Info);
    EXPECT_EQ(report.dropped, 0);
    EXPECT_EQ(report.turnedAway, 0);
    EXPECT_GT(report.newcomers, 0);
    EXPECT_GT(report.messages, 100);
    EXPECT_GT(report.attacks, 0);
}
