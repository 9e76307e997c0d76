#include "room_server/Host.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/base/Log.h"

namespace room_server {

namespace {

constexpr size_t packetSize = 16 * 1024;  // what is queued beyond this leaves at once
constexpr double burstSeconds = 3;        // how much of its rate a client can save up
constexpr double strangerSeconds = 10;    // to say who it is

// A name from outside, fit for one line of the log.
std::string Printable(std::string name) {
    for (char& c : name)
        if (uint8_t(c) < ' ' || c == 127) c = '?';
    return name;
}

}  // namespace

void Peer::Send(std::span<const uint8_t> message, bool reliable) {
    if (closed) return;
    Bytes& queue = queued[reliable ? protocol::Reliable : protocol::Unreliable];
    const size_t limit = reliable ? packetSize : protocol::unreliablePacket;
    if (!queue.empty() && queue.size() + message.size() > limit) SendPacket(reliable);
    if (queue.empty()) {
        const auto* time = reinterpret_cast<const uint8_t*>(&host->now);
        queue.assign(time, time + sizeof host->now);
    }
    size_t length = message.size();
    for (; length >= 0x80; length >>= 7) queue.push_back(uint8_t(length) | 0x80);
    queue.push_back(uint8_t(length));
    queue.insert(queue.end(), message.begin(), message.end());
    if (!waiting) {
        waiting = true;
        host->waiting.push_back(this);
    }
}

void Peer::SendPacket(bool reliable) {
    const auto channel = reliable ? protocol::Reliable : protocol::Unreliable;
    Bytes& queue = queued[channel];
    if (queue.empty()) return;
    ENetPacket* packet = enet_packet_create(
        queue.data(), queue.size(), reliable ? ENET_PACKET_FLAG_RELIABLE : ENET_PACKET_FLAG_UNRELIABLE_FRAGMENT);
    if (enet_peer_send(connection, channel, packet) < 0) enet_packet_destroy(packet);
    queue.clear();
}

Host::Host(const Settings& settings, uint16_t port, int clients) : settings(settings) {
    ENetAddress address{ENET_HOST_ANY, port};
    if (!settings.address.empty() && enet_address_set_host(&address, settings.address.c_str()) != 0)
        throw std::runtime_error("the address " + settings.address + " is not known");
    connections = enet_host_create(&address, clients, protocol::Channels, 0, 0);
    if (!connections) throw std::runtime_error("port " + std::to_string(port) + " cannot be opened");
    connections->maximumPacketSize = protocol::longestMessage + packetSize;
    connections->maximumWaitingData = 4 * connections->maximumPacketSize;
}

Host::~Host() {
    for (size_t i = 0; i < connections->peerCount; ++i) enet_peer_disconnect_now(&connections->peers[i], 0);
    for (size_t i = 0; i < connections->peerCount; ++i) delete static_cast<Peer*>(connections->peers[i].data);
    enet_host_destroy(connections);
}

void Host::Post(std::function<void()> function) {
    std::lock_guard lock(mutex);
    posted.push_back(std::move(function));
}

void Host::Step(int milliseconds) {
    if (milliseconds > 0) {
        enet_uint32 wanted = ENET_SOCKET_WAIT_RECEIVE;
        enet_socket_wait(connections->socket, &wanted, milliseconds);
    }
    now = settings.clock();
    std::vector<std::function<void()>> functions;
    {
        std::lock_guard lock(mutex);
        functions.swap(posted);
    }
    for (auto& function : functions) function();

    ENetEvent event;
    for (int more = enet_host_service(connections, &event, 0); more > 0;
         more = enet_host_check_events(connections, &event))
        Handle(event);
    if (now > strangersSoughtAt + 1) DropStrangers();
    Turn();
    if (waiting.empty()) return;
    for (Peer* peer : waiting) {
        for (bool reliable : {true, false}) peer->SendPacket(reliable);
        peer->waiting = false;
    }
    waiting.clear();
    enet_host_flush(connections);
}

void Host::Handle(const ENetEvent& event) {
    Peer* peer = static_cast<Peer*>(event.peer->data);
    switch (event.type) {
        case ENET_EVENT_TYPE_CONNECT: {
            peer = NewPeer().release();
            peer->host = this;
            peer->connection = event.peer;
            peer->connectedAt = peer->countedAt = now;
            peer->messagesLeft = burstSeconds * settings.limits.messagesPerSecond;
            peer->bytesLeft = burstSeconds * settings.limits.bytesPerSecond;
            event.peer->data = peer;
            if (event.data != protocol::version) Drop(*peer, "it speaks another version");
            break;
        }
        case ENET_EVENT_TYPE_RECEIVE:
            if (peer && !peer->closed) ReceivePacket(*peer, *event.packet, event.channelID == protocol::Reliable);
            enet_packet_destroy(event.packet);
            break;
        case ENET_EVENT_TYPE_DISCONNECT:
            if (!peer) break;
            if (!std::exchange(peer->closed, true)) Left(*peer);
            std::erase(waiting, peer);
            event.peer->data = nullptr;
            delete peer;
            break;
        case ENET_EVENT_TYPE_NONE: break;
    }
}

void Host::ReceivePacket(Peer& peer, const ENetPacket& packet, bool reliable) {
    const auto& limits = settings.limits;
    const double seconds = now - std::exchange(peer.countedAt, now);
    peer.messagesLeft =
        std::min(peer.messagesLeft + seconds * limits.messagesPerSecond, burstSeconds * limits.messagesPerSecond);
    peer.bytesLeft = std::min(peer.bytesLeft + seconds * limits.bytesPerSecond, burstSeconds * limits.bytesPerSecond);
    peer.bytesLeft -= double(packet.dataLength);
    try {
        WireReader messages({packet.data, packet.dataLength});
        while (!messages.AtEnd() && !peer.closed) {
            auto message = messages.Frame();
            if (message.size() > protocol::longestMessage) throw engine::MalformedMessage("a message is too long");
            WireReader reader(message);
            Receive(peer, reader, reliable);
            --peer.messagesLeft;
        }
        if (!peer.closed && (peer.messagesLeft < 0 || peer.bytesLeft < 0)) Drop(peer, "it sends too much");
    } catch (const std::exception& broken) {
        Drop(peer, broken.what());
    }
}

void Host::Charge(Peer& peer, double messages) { peer.messagesLeft -= messages; }

void Host::Drop(Peer& peer, std::string_view reason) {
    if (peer.closed) return;
    engine::Log::Warning("room server: " + Printable(peer.name) + " was dropped: " + std::string(reason));
    peer.closed = true;
    enet_peer_disconnect(peer.connection, protocol::closedByServer);
    Left(peer);
}

void Host::DropStrangers() {
    strangersSoughtAt = now;
    for (size_t i = 0; i < connections->peerCount; ++i) {
        Peer* peer = static_cast<Peer*>(connections->peers[i].data);
        if (peer && !peer->known && now > peer->connectedAt + strangerSeconds) Drop(*peer, "it did not say who it is");
    }
}

}  // namespace room_server
