#include <enet/enet.h>
#include <gtest/gtest.h>

#include <deque>
#include <map>

#include "actors/CombatActorHealth.h"
#include "engine/input/Input.h"
#include "game/online/BuildersRoom.h"
#include "online/session/chat/Chat.h"
#include "support/BareClient.h"
#include "support/NetworkClock.h"

// Tests what becomes of players whose line is silent for a while, or for good.
namespace game {
namespace {

// Stands between a game and the room server. The network layer notices packets that get lost here. A relay has the
// server's ports at an address of its own, and passes on in each frame what has come.
class Relay {
public:
    bool silent = false;
    bool holds = false;     // everything waits, as if the player's device stood still
    enet_uint32 delay = 0;  // milliseconds that each packet takes

    Relay(std::string itsAddress, std::initializer_list<uint16_t> itsPorts) : address(std::move(itsAddress)) {
        for (const uint16_t port : itsPorts) ports.push_back({port, Open(address, port), {}});
    }
    ~Relay() {
        for (auto& port : ports) {
            enet_socket_destroy(port.socket);
            for (auto& [client, way] : port.clients) enet_socket_destroy(way);
        }
    }
    std::string Server() const { return address + ":" + std::to_string(ports.front().number); }
    void Pass() {
        if (holds) return;
        for (auto& port : ports) {
            const ENetAddress server = At("127.0.0.1", port.number);
            ENetAddress from;
            while (const int length = Receive(port.socket, from)) {
                auto [way, isNew] = port.clients.try_emplace({from.host, from.port});
                if (isNew) way->second = Open("127.0.0.1", 0);
                Send(way->second, server, length);
            }
            for (auto& [client, way] : port.clients)
                while (const int length = Receive(way, from)) Send(port.socket, {client.first, client.second}, length);
        }
        for (; !underWay.empty() && underWay.front().arrival <= enet_time_get(); underWay.pop_front()) {
            auto& [arrival, socket, to, bytes] = underWay.front();
            const ENetBuffer buffer{bytes.data(), bytes.size()};
            enet_socket_send(socket, &to, &buffer, 1);
        }
    }

private:
    static ENetAddress At(const std::string& address, uint16_t port) {
        ENetAddress place{0, port};
        enet_address_set_host_ip(&place, address.c_str());
        return place;
    }
    static ENetSocket Open(const std::string& address, uint16_t port) {
        const ENetSocket socket = enet_socket_create(ENET_SOCKET_TYPE_DATAGRAM);
        const ENetAddress place = At(address, port);
        if (enet_socket_bind(socket, &place) < 0) throw std::runtime_error("a port of the relay is taken");
        enet_socket_set_option(socket, ENET_SOCKOPT_NONBLOCK, 1);
        return socket;
    }
    int Receive(ENetSocket socket, ENetAddress& from) {
        ENetBuffer buffer{datagram.data(), datagram.size()};
        return std::max(0, enet_socket_receive(socket, &from, &buffer, 1));
    }
    void Send(ENetSocket socket, const ENetAddress& to, int length) {
        if (silent) return;
        underWay.push_back({enet_time_get() + delay, socket, to, {datagram.begin(), datagram.begin() + length}});
    }

    struct Port {
        uint16_t number;
        ENetSocket socket;
        // Sockets to the server, by the client's address and port.
        std::map<std::pair<uint32_t, uint16_t>, ENetSocket> clients;
    };
    struct Packet {
        enet_uint32 arrival;  // in milliseconds of the network layer
        ENetSocket socket;
        ENetAddress to;
        Bytes bytes;
    };
    std::string address;
    std::vector<Port> ports;
    std::deque<Packet> underWay;
    std::array<uint8_t, 4096> datagram{};
};

// The first player has a perfect line, the other two have lines that can be cut. The clock of the network layer follows
// that of the test.
class CutRoom : public BuildersRoom {
public:
    CutRoom() : BuildersRoom(1) {
        BareClient scout([this] { Step(); });
        scout.Connect(Server().Port());
        scout.Login("scout");
        const uint16_t rooms = scout.Create({.name = "another"}).port;
        for (const char* address : {"127.0.0.2", "127.0.0.3"})
            lines.push_back(std::make_unique<Relay>(address, std::initializer_list<uint16_t>{Server().Port(), rooms}));
        {
            auto as = As(0);
            GameObject::Create("Wires").AddComponent<Wires>().room = this;
        }
        for (const auto& line : lines) ComeLate([&] { Realtime().settings.server = line->Server(); });
        for (const int player : {1, 2}) {
            auto as = As(player);
            Navigation().BuildNow();
        }
    }
    Relay& LineOf(int player) { return *lines[size_t(player) - 1]; }

private:
    struct Wires : Component {
        CutRoom* room = nullptr;
        NetworkClock clock;
        void Update() override {
            clock.Add(Time().RealDelta() * 1000);
            for (const auto& line : room->lines) line->Pass();
        }
    };
    std::vector<std::unique_ptr<Relay>> lines;
};

// A second after the silence, all players know what each of them has said, hit and placed meanwhile, and see where the
// player runs.
TEST(SilentLines, LoseNobodyAndNothing) {
    using TarnwickOnline::Chat;
    CutRoom room;
    const int monster = room.Place(0, GameObjectType::CameraMan, {0, 0, 10});
    ASSERT_TRUE(monster);
    const auto health = [&](int player) { return room.Thing(player, monster)->GetComponent<CombatActorHealth>(); };
    const float whole = health(0)->currentHp;
    int said = 0;
    for (const int host : {0, 1})
        for (const int seconds : {4, 10}) {
            SCOPED_TRACE((host ? "the host, " : "a guest, ") + std::to_string(seconds) + " s");
            {
                auto as = room.As(0);
                if (host && Realtime().IsHost()) Realtime().CurrentRoom()->SetHost(*Realtime().CurrentRoom()->Find(2));
            }
            room.RunSeconds(0.5);
            ASSERT_EQ(room.Client(1).IsHost(), host == 1);
            room.LineOf(1).silent = true;
            for (int second = 0; second < seconds; ++second) {
                for (const int player : {0, 1}) {
                    auto as = room.As(player);
                    health(player)->TakeHit({.amount = 1, .by = room.Own(player)});
                    Chat::Instance()->SendGlobalChatMessage(std::to_string(++said));
                    const Vector3 place(float(second) * 2 - 9, 0.1f, player ? 20.0f : -20.0f);
                    GameObjectManager::Instance()->SpawnNewObjectInRealtimeNetwork(GameObjectType::Fridge, place, {},
                                                                                   false, false, "");
                }
                room.PassSeconds(1);
            }
            room.LineOf(1).silent = false;
            room.RunSeconds(1);
            for (const int player : {0, 1, 2}) {
                SCOPED_TRACE(player);
                ASSERT_TRUE(room.Client(player).InRoom());
                EXPECT_EQ(room.Client(player).CurrentRoom()->PlayerCount(), 3);
                EXPECT_EQ(room.Shells(player).size(), size_t(said) + 1);
                auto as = room.As(player);
                EXPECT_EQ(health(player)->currentHp, whole - float(said));
                const auto& lines = Chat::Instance()->Messages();
                EXPECT_EQ(std::ranges::count_if(lines, [](auto& line) { return std::isdigit(line.Message.front()); }),
                          said);
            }
            const auto run = [&](bool on) {
                auto as = room.As(1);
                on ? Input().Press(Key::W) : Input().Release(Key::W);
            };
            run(true);
            room.RunSeconds(0.7);
            EXPECT_LT(Vector3::Distance(room.Own(1).transform.Position(), room.Seen(1, 0).transform.Position()), 1.3f);
            run(false);
        }
}

TEST(SilentLines, HoldNobodyUpForLongAfterHisDeviceHasStoodStill) {
    using TarnwickOnline::Chat;
    CutRoom room;
    for (const int seconds : {2, 4, 7}) {
        room.LineOf(1).holds = true;
        room.PassSeconds(seconds);
        room.LineOf(1).holds = false;
        room.RunSeconds(0.1);
        const std::string words = "lost at first, after " + std::to_string(seconds) + " s";
        room.LineOf(1).silent = true;
        {
            auto as = room.As(0);
            Chat::Instance()->SendGlobalChatMessage(words);
        }
        room.RunSeconds(0.1);
        room.LineOf(1).silent = false;
        room.RunSeconds(1);
        auto as = room.As(1);
        ASSERT_FALSE(Chat::Instance()->Messages().empty());
        EXPECT_EQ(Chat::Instance()->Messages().back().Message, words);
    }
}

// Each repetition waits only as long as an answer takes, also on a slow line.
TEST(SilentLines, SoonBringWhatWasLostTwice) {
    using TarnwickOnline::Chat;
    CutRoom room;
    room.LineOf(1).delay = 400;
    room.RunSeconds(20);
    room.LineOf(1).silent = true;
    {
        auto as = room.As(0);
        Chat::Instance()->SendGlobalChatMessage("lost twice");
    }
    room.RunSeconds(1.2);
    room.LineOf(1).silent = false;
    room.RunSeconds(1.4);
    auto as = room.As(1);
    ASSERT_FALSE(Chat::Instance()->Messages().empty());
    EXPECT_EQ(Chat::Instance()->Messages().back().Message, "lost twice");
}

// The line is dead for good, or leads to no server.
TEST(SilentLines, AreKnownToBeDeadWithin15Seconds) {
    CutRoom room;
    const int late = room.AddPlayer();
    {
        auto as = room.As(late);
        Realtime().settings.server = room.LineOf(1).Server();
        Realtime().Connect();
    }
    for (const int player : {1, 2}) room.LineOf(player).silent = true;
    room.PassSeconds(10.5);
    for (const int player : {1, 2}) EXPECT_TRUE(room.Client(player).InRoom()) << player;
    EXPECT_EQ(room.Client(0).CurrentRoom()->PlayerCount(), 3);
    room.PassSeconds(4.5);
    for (const int player : {1, 2, late}) EXPECT_EQ(room.Client(player).State(), ClientState::Disconnected) << player;
    EXPECT_EQ(room.Client(0).CurrentRoom()->PlayerCount(), 1);
}

}  // namespace
}  // namespace game
