#include <enet/enet.h>

#include <atomic>
#include <cstdio>
#include <map>
#include <thread>

#include "Compare.h"
#include "Ticket.h"
#include "engine/net/Endpoint.h"
#include "engine/net/Protocol.h"
#include "engine/net/Wire.h"
#include "room_server/RoomServer.h"

using namespace engine;
using namespace engine::protocol;

namespace {

constexpr int rooms = 100, playersOfRoom = 8, players = rooms * playersOfRoom;
constexpr int messagesInFrame = 4;  // messages that a player sends at once
constexpr int frames = 25;
constexpr int threads = 4;  // threads that play the clients
constexpr int roomsAtOnce = 5;

WireWriter EventOfSize(int bytes) {
    auto message = Start(ToRoom::Event);
    message.Byte(ToOthers);
    message.Byte(1);
    message.Write(Value(Bytes(bytes)));
    return message;
}

// Uses the room server's checksums, and a receive buffer as large as the server's, so that bursts get through to all
// alike.
ENetHost* OpenHost(const ENetAddress* address) {
    ENetHost* host = OpenEndpoint(address, players);
    enet_socket_set_option(host->socket, ENET_SOCKOPT_RCVBUF, 4 << 20);
    return host;
}

// Connections of all players, without a game behind them. Each thread plays the players of its own rooms.
class Crowd {
public:
    // Connects every player: to a room server, whose lobby sends the player on to a room, or to a bare relay.
    Crowd(uint16_t serverPort, bool isRelay) {
        for (int i = 0; i < threads; ++i) parts.push_back({OpenHost(nullptr), !isRelay});
        for (int i = 0; i < players; ++i) {
            const int room = i / playersOfRoom;
            Part& part = parts[room % threads];
            ENetAddress address;
            enet_address_set_host_ip(&address, "127.0.0.1");
            const Ticket ticket = isRelay ? Ticket{serverPort, ""} : GetTicket(serverPort, i, playersOfRoom);
            address.port = ticket.port;
            // A bare relay is told the room instead of the version.
            peers.push_back(enet_host_connect(part.host, &address, Channels, isRelay ? room : version));
            while (peers.back()->state != ENET_PEER_STATE_CONNECTED) part.Serve();
            GoesOn();
            if (isRelay) continue;
            Send(*peers.back(), EnterMessage(ticket), 1);
            enet_host_flush(part.host);
            const int before = part.received;
            while (part.received == before) part.Serve();
        }
        for (Part& part : parts)  // receives what the server still says about players who entered
            for (int quiet = 0; quiet < 50;) quiet = part.Serve() ? 0 : quiet + 1;
    }
    ~Crowd() {
        for (ENetPeer* peer : peers) enet_peer_disconnect_now(peer, 0);
        for (Part& part : parts) enet_host_destroy(part.host);
    }

    // Returns how many messages arrived per second.
    double Play() {
        const double seconds = Measure([&] {
            std::vector<std::thread> work;
            for (int i = 0; i < threads; ++i) work.emplace_back([this, i] { PlayPart(i); });
            for (auto& thread : work) thread.join();
        });
        return players * (playersOfRoom - 1.0) * messagesInFrame * frames / seconds;
    }

private:
    struct Part {
        ENetHost* host;
        bool fromServer;  // packets of the room server begin with the time
        int received = 0;

        bool Serve() {
            ENetEvent event;
            if (enet_host_service(host, &event, 1) <= 0) return false;
            if (event.type != ENET_EVENT_TYPE_RECEIVE) return true;
            WireReader messages({event.packet->data, event.packet->dataLength});
            if (fromServer) messages.Double();
            for (; !messages.AtEnd(); ++received) messages.Frame();
            enet_packet_destroy(event.packet);
            return true;
        }
    };

    static void Send(ENetPeer& peer, const WireWriter& message, int times) {
        WireWriter packet;
        for (int i = 0; i < times; ++i) packet.Frame(message.bytes);
        enet_peer_send(&peer, Reliable,
                       enet_packet_create(packet.bytes.data(), packet.bytes.size(), ENET_PACKET_FLAG_RELIABLE));
    }
    // Plays a few rooms at a time, so that no socket's buffer overflows: their players all send and then wait for each
    // other's messages.
    void PlayPart(int number) {
        Part& part = parts[number];
        const WireWriter message = EventOfSize(40);
        for (int frame = 0; frame < frames; ++frame) {
            for (int room = number; room < rooms;) {
                part.received = 0;
                int wanted = 0;
                for (int i = 0; i < roomsAtOnce && room < rooms; ++i, room += threads) {
                    for (int player = 0; player < playersOfRoom; ++player)
                        Send(*peers[room * playersOfRoom + player], message, messagesInFrame);
                    wanted += playersOfRoom * (playersOfRoom - 1) * messagesInFrame;
                }
                while (part.received < wanted) part.Serve();
            }
        }
    }

    std::vector<Part> parts;
    std::vector<ENetPeer*> peers;
};

// A relay that only passes every packet on to the other players of its room.
class BareRelay {
public:
    BareRelay() : host(Open()), thread([this] { Work(); }) {}
    ~BareRelay() {
        running = false;
        thread.join();
        enet_host_destroy(host);
    }
    uint16_t Port() const { return host->address.port; }

private:
    static ENetHost* Open() {
        ENetAddress address{};
        enet_address_set_host_ip(&address, "127.0.0.1");
        return OpenHost(&address);
    }
    void Work() {
        std::map<ENetPeer*, int> roomOf;
        std::vector<std::vector<ENetPeer*>> members(rooms);
        ENetEvent event;
        while (running) {
            if (enet_host_service(host, &event, 5) <= 0) continue;
            if (event.type == ENET_EVENT_TYPE_CONNECT) {
                roomOf[event.peer] = int(event.data);
                members[event.data].push_back(event.peer);
            } else if (event.type == ENET_EVENT_TYPE_RECEIVE) {
                for (ENetPeer* member : members[roomOf[event.peer]])
                    if (member != event.peer) enet_peer_send(member, event.channelID, event.packet);
                if (event.packet->referenceCount == 0) enet_packet_destroy(event.packet);
            }
        }
    }

    ENetHost* host;
    std::atomic<bool> running = true;
    std::thread thread;
};

}  // namespace

// Messages a second through a room server with 100 rooms of 8 players, against a relay on bare ENet with the same
// clients and the same fan-out. Each has one thread for its rooms.
void BenchmarkRoomsRelay() {
    room_server::Settings settings;
    settings.address = "127.0.0.1";
    settings.port = 0;
    settings.threads = 1;
    settings.clientsPerThread = players;
    // All players come from one address.
    settings.limits.connectionsPerAddress = players;
    settings.limits.roomsPerAddress = rooms;
    settings.limits.busyClientsPerAddress = players;
    settings.limits.roomBytesPerSecond = 1 << 30;
    room_server::RoomServer server(settings);
    server.Start();
    Crowd ours(server.Port(), false);

    BareRelay relay;
    Crowd theirs(relay.Port(), true);

    std::vector<double> a, b;
    for (int i = 0; i < 11; ++i) {
        a.push_back(ours.Play());
        b.push_back(theirs.Play());
    }
    std::sort(a.begin(), a.end());
    std::sort(b.begin(), b.end());
    const double left = a[a.size() / 2], right = b[b.size() / 2];
    std::printf("rooms_relay %.0f %.0f %.2f\n", left, right, left / right);
}
