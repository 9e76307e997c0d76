#include "engine/net/Connection.h"

#include <enet/enet.h>
#include <enet/time.h>

#include <atomic>
#include <charconv>
#include <limits>

#include "engine/base/Log.h"
#include "engine/net/Endpoint.h"
#include "engine/net/Network.h"
#include "engine/net/Protocol.h"
#include "engine/net/Wire.h"

namespace engine {

namespace {

constexpr auto backgroundTurn = std::chrono::milliseconds(250);
constexpr size_t packetSize = 16 * 1024;

}  // namespace

// A name can take seconds to look up, so another thread does it and may outlive the connection.
struct Connection::Lookup {
    ENetAddress address{};
    enum { UnderWay, Found, Failed };
    std::atomic<int> result = UnderWay;
};

Connection::Connection(std::string itsServer, float keepAlive)
    : server(std::move(itsServer)),
      lookup(std::make_shared<Lookup>()),
      quality(Network::Current().line),
      toServer{{true, quality.seed * 4}, {false, quality.seed * 4 + 1}},
      fromServer{{true, quality.seed * 4 + 2}, {false, quality.seed * 4 + 3}} {
    const size_t colon = server.rfind(':');
    const std::string name = server.substr(0, colon);
    uint16_t port = 0;
    if (colon != std::string::npos) std::from_chars(server.data() + colon + 1, server.data() + server.size(), port);
    lookup->address.port = port;
    if (port == 0) {
        lookup->result = Lookup::Failed;
    } else if (enet_address_set_host_ip(&lookup->address, name.c_str()) == 0) {
        lookup->result = Lookup::Found;
    } else {
        std::thread([lookup = lookup, name] {
            const bool found = enet_address_set_host(&lookup->address, name.c_str()) == 0;
            lookup->result = found ? Lookup::Found : Lookup::Failed;
        }).detach();
    }
    Open();
    if (keepAlive > 0) background = std::thread([this, keepAlive] { KeepAlive(keepAlive); });
}

Connection::~Connection() {
    {
        std::lock_guard lock(mutex);
        stopping = true;
    }
    wake.notify_all();
    if (background.joinable()) background.join();
    if (!host) return;
    enet_peer_disconnect_now(peer, 0);
    enet_host_destroy(host);
}

void Connection::Open() {
    if (lookup->result == Lookup::UnderWay) return;
    if (lookup->result == Lookup::Found) {
        std::lock_guard lock(mutex);
        host = OpenEndpoint(nullptr, 1);
        if (host) peer = enet_host_connect(host, &lookup->address, protocol::Channels, protocol::version);
        workedAt = TimeWithSleep();
        if (peer) return BearSilence(*peer);
    }
    state = State::Closed;
}

int Connection::RoundTripTime() const {
    std::lock_guard lock(mutex);
    return peer ? int(peer->roundTripTime + quality.RoundTrip() * 1000) : 0;
}

bool Connection::IsBehind() const {
    std::lock_guard lock(mutex);
    return peer && !enet_list_empty(&peer->outgoingCommands);  // those under way are in other lists
}

void Connection::Receive() {
    if (state == State::Closed) return;
    if (!host) Open();
    if (!host) return;
    std::lock_guard lock(mutex);
    unattended = 0;
    const double now = Time().RealNow();
    NoticeSleep();
    RepeatSoon(*peer);
    ENetEvent event;
    while (state != State::Closed && enet_host_service(host, &event, 0) > 0) {
        switch (event.type) {
            case ENET_EVENT_TYPE_CONNECT: state = State::Open; break;
            case ENET_EVENT_TYPE_RECEIVE: {
                const std::span<const uint8_t> packet(event.packet->data, event.packet->dataLength);
                Line& line = fromServer[event.channelID];
                if (quality.IsPerfect() && line.IsEmpty())
                    Split(packet);
                else
                    line.Put(Bytes(packet.begin(), packet.end()), quality, now);
                enet_packet_destroy(event.packet);
                break;
            }
            case ENET_EVENT_TYPE_DISCONNECT:
                EmptyLines(std::numeric_limits<double>::infinity());
                state = State::Closed;
                oneTooMany = event.data == protocol::tooManyConnections;
                cause = finishing                                              ? DisconnectCause::OwnWish
                        : event.data == protocol::votedOut                     ? DisconnectCause::VotedOut
                        : event.data == protocol::closedByServer || oneTooMany ? DisconnectCause::Server
                                                                               : DisconnectCause::Other;
                break;
            case ENET_EVENT_TYPE_NONE: break;
        }
    }
    EmptyLines(now);
}

void Connection::EmptyLines(double now) {
    for (int channel : {protocol::Reliable, protocol::Unreliable}) {
        while (fromServer[channel].HasArrived(now)) Split(fromServer[channel].Take());
        if (!toServer[channel].HasArrived(now)) continue;
        while (toServer[channel].HasArrived(now)) PassOn(channel, toServer[channel].Take());
        enet_host_flush(host);
    }
}

void Connection::Split(std::span<const uint8_t> packet) {
    try {
        WireReader messages(packet);
        const double serverTime = messages.Double();
        if (!std::isfinite(serverTime)) throw MalformedMessage("the time is wrong");
        while (!messages.AtEnd()) {
            auto message = messages.Frame();
            if (!message.empty()) received.push_back({Bytes(message.begin(), message.end()), serverTime});
        }
    } catch (const MalformedMessage& broken) {
        Log::Warning(std::string("a packet of the room server could not be read: ") + broken.what());
    }
}

void Connection::Queue(std::span<const uint8_t> message, bool reliable) {
    Bytes& queue = queued[reliable ? protocol::Reliable : protocol::Unreliable];
    const size_t limit = reliable ? packetSize : protocol::unreliablePacket;
    if (!queue.empty() && queue.size() + message.size() > limit) Send();
    WireWriter framed;
    framed.bytes.swap(queue);
    framed.Frame(message);
    framed.bytes.swap(queue);
}

void Connection::Send() {
    if (!IsOpen()) return;
    std::lock_guard lock(mutex);
    for (int channel : {protocol::Reliable, protocol::Unreliable}) {
        Bytes& queue = queued[channel];
        if (queue.empty()) continue;
        uploaded = std::max(uploaded, Time().RealNow());
        if (quality.upload > 0) uploaded += double(queue.size()) / quality.upload;
        if (quality.IsPerfect() && toServer[channel].IsEmpty())
            PassOn(channel, queue);
        else
            toServer[channel].Put(queue, quality, uploaded);
        queue.clear();
    }
    enet_host_flush(host);
}

void Connection::PassOn(int channel, std::span<const uint8_t> bytes) {
    const auto flags = channel == protocol::Reliable ? ENET_PACKET_FLAG_RELIABLE : ENET_PACKET_FLAG_UNRELIABLE_FRAGMENT;
    ENetPacket* packet = enet_packet_create(bytes.data(), bytes.size(), flags);
    if (enet_peer_send(peer, uint8_t(channel), packet) < 0) enet_packet_destroy(packet);
}

void Connection::Finish() {
    Send();
    finishing = true;
    std::lock_guard lock(mutex);
    if (state == State::Open) {
        EmptyLines(std::numeric_limits<double>::infinity());
        enet_peer_disconnect_later(peer, 0);
        enet_host_flush(host);  // Receive may never be called again
    } else {
        state = State::Closed;
        cause = DisconnectCause::OwnWish;
    }
}

// Answers the server while no frames come: the application is asleep or loads for long.
void Connection::KeepAlive(float seconds) {
    std::unique_lock lock(mutex);
    const int most = int(seconds / std::chrono::duration<float>(backgroundTurn).count());
    while (!wake.wait_for(lock, backgroundTurn, [this] { return stopping; }))
        if (host && ++unattended > 1 && unattended <= most) {
            NoticeSleep();
            enet_host_service(host, nullptr, 0);
        }
}

// While this machine sleeps or the game is stopped, the server gives the player up. He would play on alone for as long
// again, so the server now has to answer within a second. It does if it has slept, too, on the same machine.
void Connection::NoticeSleep() {
    constexpr uint32_t patience = 1000, trial = 3000;  // milliseconds
    const uint32_t now = TimeWithSleep();
    if (ENET_TIME_DIFFERENCE(now, workedAt) > longestSilence) wokeAt = now;
    workedAt = now;
    BearSilence(*peer, ENET_TIME_DIFFERENCE(now, wokeAt) < trial ? patience : longestSilence);
}

}  // namespace engine
