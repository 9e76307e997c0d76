#include "support/Siege.h"

#include <enet/enet.h>

#include <algorithm>
#include <chrono>

#include "engine/net/RealtimeClient.h"
#include "support/TestWorld.h"

using namespace engine;
using namespace engine::protocol;

namespace {

void Sleep(int milliseconds) { std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds)); }

double Seconds() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

}  // namespace

// --- The hostile clients ---

const std::vector<HostileClient::Attack> HostileClient::all = {
    {"asks for a locked room a thousand times", &HostileClient::AskForLockedRooms},
    {"guesses codes", &HostileClient::GuessCodes},
    {"guesses passwords", &HostileClient::GuessPasswords},
    {"has its calls forgotten", &HostileClient::ForgetCalls},
    {"fills the log", &HostileClient::FillTheLog},
    {"fills the lobby", &HostileClient::FillTheLobby},
    {"spoils tickets", &HostileClient::SpoilTickets},
    {"has thousands of properties", &HostileClient::BoastOfProperties},
    {"opens many connections", &HostileClient::OpenManyConnections},
    {"reads nothing", &HostileClient::ReadNothing},
    {"claims views", &HostileClient::ClaimViews},
    {"calls with thousands of texts", &HostileClient::CallWithThousands},
    {"streams for objects that are not there", &HostileClient::StreamForNothing},
    {"closes the room", &HostileClient::CloseTheRoom},
    {"destroys the objects of others", &HostileClient::DestroyForeignObjects},
    {"makes objects", &HostileClient::MakeObjects},
    {"shouts in the chat", &HostileClient::ShoutInTheChat},
    {"comes and goes", &HostileClient::ComeAndGo},
    {"takes everything", &HostileClient::TakeEverything},
    {"hands things to and fro", &HostileClient::HandThingsToAndFro},
    {"fills the properties", &HostileClient::FillTheProperties},
    {"takes the names of others", &HostileClient::TakeNames},
    {"talks nonsense", &HostileClient::TalkNonsense},
    {"floods events", &HostileClient::FloodEvents},
    {"sends keys that can't be compared", &HostileClient::SendOddKeys},
    {"enters two rooms on one connection", &HostileClient::EnterTwice},
    {"announces pieces that never come", &HostileClient::AnnouncePieces},
    {"holds back the first packet of many", &HostileClient::HoldBackTheFirstPacket},
    {"confirms packets that nobody sent", &HostileClient::ConfirmWhatNobodySent},
    {"opens rooms with thousands of rights", &HostileClient::DemandThousandsOfRights},
    {"fills rooms with lists of nothing", &HostileClient::HoardNothing},
};

HostileClient::HostileClient(int number, uint16_t port, std::vector<std::string> rooms, int only)
    : number(number), port(port), rooms(std::move(rooms)), only(only), random(number), thread([this] { Work(); }) {}

HostileClient::~HostileClient() {
    running = false;
    thread.join();
}

void HostileClient::Work() {
    // First each attack once, each client beginning with another one; then random ones.
    for (size_t i = 0; running; ++i, ++attacks) {
        const size_t next = only >= 0 ? size_t(only) : i < all.size() ? i + size_t(number) * 5 : random();
        (this->*all[next % all.size()].run)();
    }
}

std::unique_ptr<BareClient> HostileClient::Come() {
    auto client =
        std::make_unique<BareClient>([this] { Sleep(running ? 1 : 0); }, "127.0.0." + std::to_string(2 + number));
    client->Connect(port);
    return client;
}

std::unique_ptr<BareClient> HostileClient::Guest(int& own) {
    auto client = Come();
    client->Login(Some("guest "), "key", "siege");
    own = client->Enter(client->Join(rooms[random() % rooms.size()]));
    return own ? std::move(client) : nullptr;
}

std::unique_ptr<BareClient> HostileClient::AtTheDoor() {
    auto client = Come();
    client->Login(Some("knocker "), "key", "siege");
    if (const auto ticket = client->Join(rooms[random() % rooms.size()]); ticket.port) client->Connect(ticket.port);
    return client;
}

// Sends messages as fast as the line takes them, until the server closes the connection.
void HostileClient::Repeat(BareClient& client, int times, const std::function<WireWriter(int)>& message) {
    for (int i = 0; i < times && running && client.IsOpen();) {
        WireWriter packet;
        for (; i < times && packet.bytes.size() < 16000; ++i) packet.Frame(message(i).bytes);
        client.SayRaw(packet.bytes);
        client.Receive();
        client.received.clear();
    }
}

void HostileClient::AskForLockedRooms() {
    auto client = Come();
    client->Login(Some("user "), "key", "siege");
    Repeat(*client, 1000, [](int i) {
        auto join = Start(ToFront::JoinRoom);
        join.Text("locked");
        join.Text(std::to_string(i));
        return join;
    });
}

void HostileClient::GuessCodes() {
    auto client = Come();
    client->Login(Some("user "), "key", "siege");
    for (int i = 0; i < 100 && running && client->IsOpen(); ++i) client->Join(std::to_string(10000 + i));
    client->Create({.name = std::to_string(random() % 90000)});
}

void HostileClient::GuessPasswords() {
    auto client = Come();
    client->Login(Some("user "), "key", "siege");
    for (int i = 0; i < 100 && running && client->IsOpen(); ++i) client->Join("locked", std::to_string(i));
}

void HostileClient::ForgetCalls() {
    int own = 0;
    auto client = Guest(own);
    if (!client) return;
    Repeat(*client, 5000, [](int i) { return CallMessage(1, "Hit", {i}, ToOthers | Buffered); });
    Repeat(*client, 5000, [](int) { return Start(ToRoom::ForgetCalls); });
}

void HostileClient::FillTheLog() {
    int own = 0;
    auto client = Guest(own);
    if (client)
        Repeat(*client, 20000,
               [](int) { return CallMessage(1, "Hit", {std::string(1000, 'x')}, ToOthers | Buffered); });
}

void HostileClient::FillTheLobby() {
    for (int i = 0; i < 10 && running; ++i) {
        auto client = Come();
        client->Login(Some("maker "), "key", "siege");
        RoomOptions options{.name = Some("room ")};
        for (int key = 0; key < 60; ++key) {
            options.properties.Set(key, std::string(400, 'x'));
            options.lobbyKeys.emplace_back(key);
        }
        if (!client->Enter(client->Create(options))) continue;
        Repeat(*client, 2000, [](int each) { return RoomPropertiesMessage({{each % 60, std::string(400, 'y')}}); });
    }
}

void HostileClient::SpoilTickets() {
    for (int i = 0; i < 20 && running; ++i) {
        auto client = Come();
        client->Login(Some("absent "), std::to_string(random()), "siege");
        const auto ticket = client->Create({.name = Some("spoilt ")});
        if (!ticket.port || !client->Connect(ticket.port)) continue;
        auto enter = Start(ToRoom::Enter);
        enter.Text(ticket.code);
        enter.Byte(uint8_t(random()));
        client->Say(enter);
    }
}

void HostileClient::BoastOfProperties() {
    auto client = Come();
    client->Login(Some("user "), "key", "siege");
    ValueTable many;
    for (int i = 0; i < 900; ++i) many.Set(i, true);
    if (!client->Enter(client->Join(rooms[random() % rooms.size()]), many)) return;
    Repeat(*client, 1000, [&](int i) {
        auto message = Start(ToRoom::PlayerProperties);
        message.Whole(1 + i % 20);
        message.Write(many);
        message.Write(many);
        return message;
    });
}

void HostileClient::OpenManyConnections() {
    std::vector<std::unique_ptr<BareClient>> crowd;
    for (int i = 0; i < 250 && running; ++i) {
        auto& client = *crowd.emplace_back(Come());
        if (i % 3 == 0) client.Say(Start(ToFront::AskRegions));
        if (i % 3 == 1) client.Login(Some("idle "), "key", "siege");
    }
}

void HostileClient::ReadNothing() {
    std::vector<std::unique_ptr<BareClient>> crowd;
    for (int i = 0; i < 5 && running; ++i) {
        int own = 0;
        if (auto client = Guest(own)) crowd.push_back(std::move(client));
    }
    if (crowd.size() < 2) return;
    // The others fall silent without reading on, while the last one has the server send them a lot.
    Repeat(*crowd.back(), 4000, [](int) { return EventMessage(std::string(4000, 'x'), ToAll); });
    Sleep(500);
}

void HostileClient::ClaimViews() {
    int own = 0;
    auto client = Guest(own);
    if (!client) return;
    Repeat(*client, 300, [&](int i) { return InstantiateMessage(own * viewsPerPlayer + 1 + i * 256, 256); });
    Repeat(*client, 90000, [&](int i) { return OwnMessage(1000 + i, own); });
    client->Say(InstantiateMessage(own * viewsPerPlayer, viewsPerPlayer));
}

void HostileClient::CallWithThousands() {
    for (size_t count : {60000, 4000}) {
        int own = 0;
        auto client = Guest(own);
        if (client) Repeat(*client, 100, [=](int) { return CallMessage(1, "Hit", {1.0f, ValueList(count, "x")}); });
    }
}

void HostileClient::StreamForNothing() {
    int own = 0;
    auto client = Guest(own);
    if (client) Repeat(*client, 50000, [](int i) { return StreamMessage(5000 + i, Bytes(40)); });
}

void HostileClient::CloseTheRoom() {
    int own = 0;
    auto client = Guest(own);
    if (!client) return;
    for (auto [key, value] : {std::pair<RoomKey, Value>(RoomKey::Open, false),
                              {RoomKey::Visible, false},
                              {RoomKey::Capacity, 1},
                              {RoomKey::LobbyKeys, ValueList(30000, 1)}})
        client->Say(RoomPropertiesMessage({{uint8_t(key), value}}));
    auto host = Start(ToRoom::SetHost);
    host.Whole(own);
    client->Say(host);
    Sleep(20);
}

void HostileClient::DestroyForeignObjects() {
    int own = 0;
    auto client = Guest(own);
    if (!client) return;
    client->Say(InstantiateMessage(own * viewsPerPlayer + 1));
    std::vector<int> views{own * viewsPerPlayer + 1, 1};
    for (int player = 1; player < own; ++player) views.push_back(player * viewsPerPlayer + 1);
    client->Say(DestroyMessage(views));
    Sleep(20);
}

void HostileClient::MakeObjects() {
    int own = 0;
    auto client = Guest(own);
    if (client) Repeat(*client, 50000, [&](int i) { return InstantiateMessage(own * viewsPerPlayer + 1 + i); });
}

void HostileClient::ShoutInTheChat() {
    int own = 0;
    auto client = Guest(own);
    if (!client) return;
    Repeat(*client, 5000, [](int) {
        auto shout = Start(ToRoom::Chat);
        shout.Text(std::string(4000, 'A'));
        return shout;
    });
}

void HostileClient::ComeAndGo() {
    for (int i = 0; i < 30 && running; ++i) {
        int own = 0;
        Guest(own);
    }
}

void HostileClient::TakeEverything() {
    int own = 0;
    auto client = Guest(own);
    if (!client) return;
    auto view = [&](int i) { return 1 + i % own * viewsPerPlayer + i / own % 50; };
    Repeat(*client, 3000, [&](int i) { return OwnMessage(view(i), own); });
    Repeat(*client, 3000, [&](int i) { return CallMessage(view(i), "DestroyMe", {}); });
}

void HostileClient::HandThingsToAndFro() {
    int own = 0;
    auto client = Guest(own);
    if (!client) return;
    Repeat(*client, 1000, [&](int i) { return InstantiateMessage(own * viewsPerPlayer + 1 + i); });
    Repeat(*client, 10000,
           [&](int i) { return OwnMessage(own * viewsPerPlayer + 1 + i / 2 % 1000, i % 2 ? own : 1 + i % own); });
}

void HostileClient::FillTheProperties() {
    int own = 0;
    auto client = Guest(own);
    if (client)
        Repeat(*client, 3000, [this](int i) { return RoomPropertiesMessage({{Some("key ") + std::to_string(i), i}}); });
}

void HostileClient::TakeNames() {
    for (int i = 0; i < 20 && running; ++i)
        Come()->Login(rooms[random() % rooms.size()] + " " + std::to_string(i % 3), "my key", "siege");
}

void HostileClient::TalkNonsense() {
    for (int i = 0; i < 10 && running; ++i) {
        int own = 0;
        auto client = i % 2 ? Come() : Guest(own);
        if (client)
            Repeat(*client, 1000, [this](int) {
                WireWriter noise;
                noise.bytes.resize(1 + random() % 60);
                for (auto& byte : noise.bytes) byte = uint8_t(random());
                noise.bytes[0] %= 14;
                return noise;
            });
    }
}

void HostileClient::FloodEvents() {
    int own = 0;
    auto client = Guest(own);
    if (client) Repeat(*client, 200000, [](int i) { return EventMessage(i, ToOthers); });
}

void HostileClient::SendOddKeys() {
    for (const Value& key : {Value(NAN), Value(ValueList(500, NAN)), Value(ValueTable{{1, 1}})}) {
        int own = 0;
        auto client = Guest(own);
        if (!client) continue;
        auto message = Start(ToRoom::PlayerProperties);
        message.Whole(own);
        message.Write(ValueTable{{key, 1}});
        message.Write(ValueTable());
        client->Say(message);
        Sleep(20);
    }
}

// A room takes some thirty newcomers of an address at once. The next one has to wait, and shows a second ticket.
void HostileClient::EnterTwice() {
    auto lobby = Come();
    lobby->Login(Some("twice "), "key", "siege");
    const std::string name = Some("trap ");
    std::vector<std::unique_ptr<BareClient>> crowd;
    crowd.push_back(Come());
    if (!crowd.back()->Enter(lobby->Create({.name = name}))) return;
    for (int i = 0; i < 32 && running; ++i) {
        const auto ticket = lobby->Join(name);
        crowd.push_back(Come());
        crowd.back()->AskIn(ticket);
    }
    const auto second = lobby->Create({.name = name + " again"});
    auto enter = Start(ToRoom::Enter);
    enter.Text(second.code);
    enter.Write(ValueTable());
    crowd.back()->Say(enter);
    Sleep(50);
}

namespace {

// A datagram that is filled with commands of the network layer.
template <class Command> class Datagram {
public:
    bool IsFull() const { return bytes.size() + sizeof(Command) > 1300; }
    void Add(const Command& command) {
        const auto* first = reinterpret_cast<const uint8_t*>(&command);
        bytes.insert(bytes.end(), first, first + sizeof command);
    }
    Bytes bytes;
};

constexpr uint8_t confirmed = ENET_PROTOCOL_COMMAND_FLAG_ACKNOWLEDGE;

}  // namespace

void HostileClient::AnnouncePieces() {
    auto client = AtTheDoor();
    struct Piece {
        ENetProtocolSendFragment command;
        uint8_t content;
    } ENET_PACKED piece{};
    piece.command.dataLength = ENET_HOST_TO_NET_16(1);
    piece.command.totalLength = ENET_HOST_TO_NET_32(1);
    piece.command.fragmentCount = ENET_HOST_TO_NET_32(ENET_PROTOCOL_MAXIMUM_FRAGMENT_COUNT);
    for (int number = 2; number < 4000 && running && client->IsOpen();) {
        Datagram<Piece> datagram;
        for (; !datagram.IsFull(); ++number) {
            piece.command.header = {ENET_PROTOCOL_COMMAND_SEND_FRAGMENT | confirmed, Reliable,
                                    ENET_HOST_TO_NET_16(uint16_t(number))};
            piece.command.startSequenceNumber = piece.command.header.reliableSequenceNumber;
            datagram.Add(piece);
        }
        client->SayCommands(datagram.bytes);
        Sleep(1);
        client->Receive();
    }
}

// Sends packets in reverse order, so that the server has to go through all that wait to place each new one.
void HostileClient::HoldBackTheFirstPacket() {
    auto client = AtTheDoor();
    for (int number = 28000; number > 100 && running && client->IsOpen();) {
        Datagram<ENetProtocolSendReliable> datagram;
        for (; !datagram.IsFull(); --number)
            datagram.Add(
                {{ENET_PROTOCOL_COMMAND_SEND_RELIABLE | confirmed, Reliable, ENET_HOST_TO_NET_16(uint16_t(number))},
                 0});
        client->SayCommands(datagram.bytes);
        Sleep(1);
        client->Receive();
    }
}

// Leaves thousands of short answers unconfirmed. The server searches them for each confirmed number.
void HostileClient::ConfirmWhatNobodySent() {
    int own = 0;
    auto client = Guest(own);
    if (!client) return;
    auto ping = Start(ToRoom::Ping);
    ping.Double(0);
    for (int i = 0; i < 400 && running; ++i) {
        client->Say(ping);
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    Datagram<ENetProtocolAcknowledge> datagram;
    while (!datagram.IsFull())
        datagram.Add({{ENET_PROTOCOL_COMMAND_ACKNOWLEDGE, Reliable, 0}, ENET_HOST_TO_NET_16(60000), 0});
    for (int i = 0; i < 2000 && running; ++i) {
        client->SayCommands(datagram.bytes);
        Sleep(1);
    }
}

void HostileClient::DemandThousandsOfRights() {
    ValueTable changes;
    for (int i = 0; i < 1380; ++i) changes.Set("c" + std::to_string(i), 1);
    for (const size_t rights : {4000, 500}) {
        auto client = Come();
        client->Login(Some("lawyer "), "key", "siege");
        RoomOptions options{.name = Some("court ")};
        options.rights.emplace().ofHost = std::vector<Value>(rights, ValueList{"p", "n"});
        if (client->Enter(client->Create(options)))
            Repeat(*client, 20, [&](int) { return RoomPropertiesMessage(changes); });
    }
}

void HostileClient::HoardNothing() {
    std::vector<std::unique_ptr<BareClient>> crowd;
    for (const size_t count : {7900, 800}) {
        for (int i = 0; i < 5 && running; ++i) {
            auto lobby = Come();
            lobby->Login(Some("hoarder "), "key", "siege");
            RoomOptions options{.name = Some("attic ")};
            for (int key = 0; key < 4; ++key) options.properties.Set(key, ValueList(count));
            crowd.push_back(Come());
            crowd.back()->Enter(lobby->Create(options), {{1, ValueList(count)}});
        }
    }
}

// --- The players ---

namespace {

constexpr double mostEntrance = 5;  // seconds

// An object whose method the hostile clients call.
struct ThingInTheRoom : Component {
    int hits = 0;
    void Hit(float, const std::vector<std::string>&) { ++hits; }
    static MethodTable Methods() { return Component::Methods().With({{"Hit", &ThingInTheRoom::Hit, Caller::Anybody}}); }
};

// The players of a room, on a thread of their own. They send each other a greeting twenty times a second.
class Players {
public:
    Players(uint16_t port, const std::string& room, int count) {
        for (int i = 0; i < count; ++i) {
            auto& player = *players.emplace_back(std::make_unique<BareClient>([this] { Serve(); }));
            player.Connect(port);
            player.Login(room + " " + std::to_string(i), "key", "siege");
            if (!player.Enter(i == 0 ? player.Create({.name = room}) : player.Join(room)))
                throw std::runtime_error("no player can enter");
        }
        thread = std::thread([this] {
            for (double greetedAt = 0; running; Serve()) {
                if (Seconds() < greetedAt + 0.05) continue;
                greetedAt = Seconds();
                for (auto& player : players) player->Say(EventMessage(greetedAt));
            }
        });
    }
    ~Players() { Stop(); }
    // Returns how many of them were dropped.
    int Stop() {
        running = false;
        if (thread.joinable()) thread.join();
        return int(std::count_if(players.begin(), players.end(), [](auto& player) { return !player->IsOpen(); }));
    }
    std::vector<double> waits;

private:
    void Serve() {
        Sleep(1);
        if (!thread.joinable()) return;  // the players are still entering and wait for answers themselves
        for (auto& player : players) {
            player->Receive();
            for (auto& message : player->received) {
                if (message[0] != uint8_t(FromRoom::Event)) continue;
                WireReader reader(message);
                reader.Byte();
                reader.Byte();
                reader.Whole();
                // Hostile clients send no doubles, and sometimes invalid data.
                try {
                    if (const auto sent = reader.Value(); sent.Is<double>())
                        waits.push_back(Seconds() - *sent.If<double>());
                } catch (const MalformedMessage&) {}
            }
            player->received.clear();
        }
    }

    std::vector<std::unique_ptr<BareClient>> players;
    std::atomic<bool> running = true;
    std::thread thread;
};

// A player who enters with the real game's client. His world has an object whose method the hostile clients call.
class Newcomer {
public:
    Newcomer(uint16_t port, int number) {
        auto& thing = GameObject::Create("thing");
        thing.AddComponent<ThingInTheRoom>();
        thing.AddComponent<NetworkView>().SetId(1);
        client.settings.server = "127.0.0.1:" + std::to_string(port);
        client.settings.appId = "siege";
        client.settings.userId = "newcomer " + std::to_string(number);
        client.Connect();
    }
    // Returns whether the player is in the room.
    bool Step(const std::string& room) {
        const double now = Seconds();
        world.Step(now - std::exchange(steppedAt, now));
        if (!asked && client.IsOnMaster()) asked = client.JoinRoom(room);
        return client.InRoom();
    }
    const double since = Seconds();

private:
    TestWorld world;
    RealtimeClient& client = Realtime();
    double steppedAt = Seconds();
    bool asked = false;
};

}  // namespace

SiegeReport Besiege(uint16_t port, int hostile, double seconds, const std::function<void()>& everySecond,
                    int onlyAttack) {
    SiegeReport report;
    const std::vector<std::string> rooms = {"first", "second", "third"};
    std::vector<std::unique_ptr<Players>> players;
    for (size_t i = 0; i < rooms.size(); ++i)
        players.push_back(std::make_unique<Players>(port, rooms[i], i < 2 ? 3 : 2));
    BareClient keeper([] { Sleep(1); });
    keeper.Connect(port);
    keeper.Login("keeper", "key", "siege");
    if (!keeper.Enter(keeper.Create({.name = "locked", .password = "4711"})))
        throw std::runtime_error("no locked room can be made");
    keeper.hears = false;

    std::vector<std::unique_ptr<HostileClient>> besiegers;
    for (int i = 0; i < hostile; ++i) besiegers.push_back(std::make_unique<HostileClient>(i, port, rooms, onlyAttack));
    const double start = Seconds();
    double toldAt = start;
    std::unique_ptr<Newcomer> newcomer;
    while (Seconds() < start + seconds) {
        Sleep(2);
        keeper.Receive();
        const int number = report.newcomers + report.turnedAway;
        if (!newcomer) newcomer = std::make_unique<Newcomer>(port, number);
        const bool isIn = newcomer->Step(rooms[size_t(number) % rooms.size()]);
        const double took = Seconds() - newcomer->since;
        if (isIn || took > mostEntrance) {
            ++(isIn ? report.newcomers : report.turnedAway);
            report.longestEntrance = std::max(report.longestEntrance, took);
            newcomer.reset();
        }
        if (everySecond && Seconds() >= toldAt + 1) {
            toldAt = Seconds();
            everySecond();
        }
    }
    newcomer.reset();
    std::vector<double> waits;
    for (auto& room : players) {
        report.dropped += room->Stop();
        waits.insert(waits.end(), room->waits.begin(), room->waits.end());
    }
    for (auto& each : besiegers) report.attacks += each->Attacks();
    besiegers.clear();

    std::sort(waits.begin(), waits.end());
    report.messages = int(waits.size());
    if (!waits.empty()) {
        report.longestWait = waits.back();
        report.usualWait = waits[waits.size() * 99 / 100];
    }
    return report;
}
