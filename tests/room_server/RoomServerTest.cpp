#include <enet/enet.h>
#include <gmock/gmock.h>

#include <random>
#include <thread>

#include "engine/net/Connection.h"
#include "engine/net/Protocol.h"
#include "engine/net/Wire.h"
#include "support/TestRoom.h"

using namespace engine;
using namespace engine::protocol;
using testing::ElementsAre;

namespace {

// A client that says what it likes.
class Stranger {
public:
    explicit Stranger(TestRoom& room) : room(room) { Connect(room.Address()); }

    void Connect(const std::string& server) {
        connection = std::make_unique<Connection>(server, 0);
        Wait([this] { return connection->IsOpen(); });
    }
    template <class Kind> static WireWriter Start(Kind kind) {
        WireWriter message;
        message.Byte(uint8_t(kind));
        return message;
    }
    // The first answer of this kind.
    template <class Kind> Bytes Ask(const WireWriter& message, Kind answer) {
        connection->Queue(message.bytes);
        connection->Send();
        Bytes found;
        Wait([&] {
            for (auto& each : connection->received)
                if (each.data[0] == uint8_t(answer)) found = each.data;
            return !found.empty();
        });
        connection->received.clear();
        return found;
    }
    Bytes Login(const std::string& userId, const std::string& key, FromFront answer = FromFront::LoggedIn) {
        auto login = Start(ToFront::Login);
        for (auto& text : {std::string("test"), std::string(), userId, key}) login.Text(text);
        return Ask(login, answer);
    }
    void Join(const std::string& name) {
        Login("stranger", "key");
        auto join = Start(ToFront::JoinRoom);
        join.Text(name);
        join.Text("");
        const Bytes answer = Ask(join, FromFront::EnterRoom);
        WireReader reader(answer);
        reader.Byte();
        const auto port = reader.Count();
        auto enter = Start(ToRoom::Enter);
        enter.Text(reader.Text());
        enter.Write(ValueTable());
        Connect("127.0.0.1:" + std::to_string(port));
        Ask(enter, FromRoom::Entered);
    }
    void Say(const WireWriter& message) {
        connection->Queue(message.bytes);
        connection->Send();
    }
    bool IsDropped() {
        room.Settle();
        connection->Receive();
        return connection->IsClosed();
    }

    std::unique_ptr<Connection> connection;

private:
    void Wait(const std::function<bool()>& condition) {
        const bool came = room.RunUntil([&] {
            connection->Receive();
            return condition();
        });
        if (!came) throw std::runtime_error("the server does not answer");
    }
    TestRoom& room;
};

Bytes Noise(std::mt19937& random, size_t most) {
    Bytes noise(1 + random() % most);
    for (auto& byte : noise) byte = uint8_t(random());
    return noise;
}

// Hears everything, so that every kind of message is read to its end.
class Ear : public Component, public RealtimeListener, public Streamed {
public:
    int events = 0, gone = 0;
    float state = 0;
    void OnRoomEvent(const RoomEvent&) override { ++events; }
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

}  // namespace

TEST(RoomServer, OutlivesNoise) {
    TestRoom room(2);
    room.Join();
    Ear& ear = AddEar(room, 1);
    std::mt19937 random(1);

    // Datagrams of nonsense to its ports.
    Stranger stranger(room);
    stranger.Join("room");
    ENetSocket socket = enet_socket_create(ENET_SOCKET_TYPE_DATAGRAM);
    for (const std::string& server : {room.Address(), stranger.connection->Server()}) {
        ENetAddress address;
        enet_address_set_host_ip(&address, "127.0.0.1");
        address.port = uint16_t(std::stoi(server.substr(server.rfind(':') + 1)));
        for (int i = 0; i < 5000; ++i) {
            Bytes noise = Noise(random, 60);
            ENetBuffer buffer{noise.data(), noise.size()};
            enet_socket_send(socket, &address, &buffer, 1);
            if (i % 100 == 0) room.Step();
        }
    }
    enet_socket_destroy(socket);
    ExpectThatPlayGoesOn(room, ear);

    // Messages of nonsense from clients at every stage, until each is dropped.
    for (int i = 0; i < 60; ++i) {
        Stranger other(room);
        if (i % 3 == 1) other.Login("stranger " + std::to_string(i), "key");
        if (i % 3 == 2) other.Join("room");
        for (int j = 0; j < 100; ++j) {
            WireWriter message;
            message.bytes = Noise(random, 60);
            message.bytes[0] %= 14;
            other.Say(message);
        }
        EXPECT_TRUE(other.IsDropped());
    }
    EXPECT_TRUE(room[1].Logged(LogKind::Warning, "room server: stranger was dropped"));
    ExpectThatPlayGoesOn(room, ear);
}

TEST(RoomServer, PassesOnNothingThatHarmsClients) {
    TestRoom room(2);
    room.Join();
    Ear& ear = AddEar(room, 1);
    std::mt19937 random(2);
    Stranger stranger(room);
    stranger.Join("room");
    // Well-formed as far as the server looks, and nonsense behind that.
    for (int i = 0; i < 10000; ++i) {
        WireWriter message;
        const Bytes noise = Noise(random, 40);
        switch (random() % 4) {
            case 0:
                message = Stranger::Start(ToRoom::Event);
                message.Byte(ToOthers);
                message.Byte(uint8_t(random()));
                break;
            case 1:
                message = Stranger::Start(ToRoom::Call);
                message.Byte(ToOthers);
                message.Count(0);
                message.Whole(1);
                if (random() % 2) message.Text("Hit");
                break;
            case 2:
                message = Stranger::Start(ToRoom::Stream);
                message.Double(random() % 2 ? 1 : NAN);
                message.Whole(1);
                break;
            case 3:
                message = Stranger::Start(ToRoom::Own);
                message.Whole(1);
                message.Whole(random() % 2 ? 1 : 3);  // streams are then taken from him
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
    ENetHost* host = enet_host_create(&address, 8, Channels, 0, 0);
    auto& client = Realtime();
    client.settings.server = "127.0.0.1:" + std::to_string(host->address.port);
    client.settings.userId = "user";
    client.settings.keepAliveInBackground = 0;
    // Leads it through the stages with right answers in between, so that noise comes at each of them.
    WireWriter regions = Stranger::Start(FromFront::Regions);
    regions.Whole(1);
    regions.Text("here");
    regions.Text("");
    WireWriter enter = Stranger::Start(FromFront::EnterRoom);
    enter.Count(host->address.port);
    enter.Text("ticket");
    WireWriter entered = Stranger::Start(FromRoom::Entered);
    entered.Whole(1);
    entered.Whole(1);
    entered.Count(0);
    entered.Text("room");
    entered.Write(ValueTable());
    entered.Count(1);
    entered.Whole(1);
    entered.Text("user");
    entered.Write(ValueTable());
    const WireWriter loggedIn = Stranger::Start(FromFront::LoggedIn);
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

TEST(RoomServer, VouchesForWhoIsWho) {
    TestRoom room(2);
    room.Join();
    // The name of a user who is here is his, also while he is in a room.
    Stranger stranger(room);
    const Bytes answer = stranger.Login("user 1", "another key", FromFront::Refused);
    WireReader refusal(answer);
    refusal.Byte();
    EXPECT_EQ(refusal.Int(0, INT32_MAX), RealtimeError::UserIdInUse);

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
        other.Join("room");
        WireWriter message;
        breach.write(message);
        other.Say(message);
        EXPECT_TRUE(other.IsDropped()) << breach.what;
        EXPECT_EQ(room.Client(0).CurrentRoom()->PlayerCount(), 2);
    }
}

TEST(RoomServer, BoundsWhatAClientAndARoomTake) {
    room_server::Settings settings;
    settings.limits.messagesPerSecond = 600;
    settings.limits.storedMessages = 30;
    settings.limits.roomsPerUser = 1;
    TestRoom room(3, settings);
    for (int i = 0; i < 2; ++i) room.Connect(i);
    {
        auto as = room.As(0);
        Realtime().CreateRoom({.name = "room"});
        room.Settle();
        auto asSecond = room.As(1);
        Realtime().JoinRoom("room");
    }
    room.Settle();
    Ear& ear = AddEar(room, 1);
    Ear& host = AddEar(room, 0);

    // A full log closes the room to newcomers, while play goes on.
    {
        auto as = room.As(0);
        NetworkView& view = *ViewOf(host.gameObject);
        for (int i = 0; i < 100; ++i) view.Call("Hit", Target::All.LatestOnly(), 1.0f, std::vector<int>{i});
        room.Settle();
        EXPECT_TRUE(Realtime().CurrentRoom()->IsOpen());
        for (int i = 0; i < 31; ++i) view.Call("Hit", Target::All.Buffered(), 1.0f, std::vector<int>{i});
    }
    room.Settle();
    struct Refused : Component, RealtimeListener {
        int code = 0;
        void OnJoinRoomFailed(int failed, const std::string&) override { code = failed; }
        void OnCreateRoomFailed(int failed, const std::string&) override { code = failed; }
    };
    room.Connect(2);
    {
        auto as = room.As(2);
        auto& refused = GameObject::Create("refused").AddComponent<Refused>();
        Realtime().JoinRoom("room");
        room.Settle();
        EXPECT_EQ(refused.code, RealtimeError::RoomNotFound);
        Realtime().CreateRoom({.name = "mine"});
        room.Settle();
        Stranger guest(room);
        guest.Join("mine");  // keeps the room alive
        Realtime().LeaveRoom();
        room.Settle();
        Realtime().CreateRoom({.name = "mine too"});
        room.Settle();
        EXPECT_EQ(refused.code, RealtimeError::TooMuch);
    }
    ExpectThatPlayGoesOn(room, ear);

    // Many objects may call in every frame, but nobody floods the others.
    {
        auto as = room.As(0);
        for (int i = 0; i < 10000; ++i) Realtime().RaiseEvent(1, i);
    }
    room.Settle();
    EXPECT_EQ(ear.gone, 1);
    EXPECT_TRUE(room.Client(1).IsHost());
    EXPECT_FALSE(room.Client(0).IsConnected());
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
