#include "room_server/Host.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <stdexcept>
#include <utility>

#include "engine/net/Endpoint.h"
#include "room_server/NewAddress.h"

namespace room_server {

namespace {

constexpr size_t packetSize = 16 * 1024;  // bytes; a longer queue is sent at once
constexpr double burstSeconds = 0.25;     // how much of its rate a client can save up
constexpr double mostWait = 5;            // seconds that a packet waits because of the rate
constexpr double strangerSeconds = 10;    // for a new client to log in, ask for regions or enter a room
constexpr double halfOpenSeconds = 3;     // to confirm a connection: its address may be forged
constexpr double halfOpenInACrowd = 0.5;  // the same while most connections are unconfirmed
constexpr double lookInterval = 0.25;     // between two looks at all connections
constexpr double roundSeconds = 0.001;    // of work for an address before it is the next one's turn
constexpr double turnSeconds = 0.005;     // of work before answers are sent
constexpr double valueCost = 1.0 / 16;    // of reading a value, in messages
constexpr double glanceCost = 64;         // charges until the clock is read again
constexpr double replayRate = 1 << 20, replayBurst = 2 << 20;  // kept messages for an address: bytes a second, at once
constexpr int socketBuffer = 4 << 20;                          // bytes that have come and are not read yet
constexpr int clientWindow = 32 * 1024;                        // bytes that a client has under way
constexpr size_t fewestPlaces = 128;                           // for connections: see UsePlaces
constexpr size_t toldTheyAreTooMany = 4;                       // connections over an address's limit that are told why
constexpr double silentSeconds = 0.5;              // without an answer, after which a client gets nothing more
constexpr size_t mostUnderWay = 64 * 1024;         // bytes that the network layer holds for a client
constexpr size_t mostUnhandled = 4 * 1024 * 1024;  // bytes that one address may have waiting here
constexpr size_t usualQueue = 4 * 1024;            // bytes that are queued for a client in a usual turn
constexpr size_t packetOverhead = 128;             // bytes that a packet takes besides its content
constexpr size_t mostOutOfOrder = 1000;            // packets that wait for a missing one; no game has as many
constexpr size_t leastPiece = 500;                 // bytes, of a packet that comes in pieces

// Whether the network layer may read the datagram. It reserves memory for as many pieces as a sender announces, and
// goes through all packets that are out of order whenever another one comes. So datagrams that no game sends are left
// out.
bool IsSound(const ENetHost& host) {
    const std::span data(host.receivedData, host.receivedDataLength);
    uint16_t receiver = 0;
    if (data.size() < sizeof receiver) return true;
    std::memcpy(&receiver, data.data(), sizeof receiver);
    receiver = ENET_NET_TO_HOST_16(receiver);
    if (const size_t place = receiver & ENET_PROTOCOL_MAXIMUM_PEER_ID; place < host.peerCount) {
        size_t waiting = 0;
        for (const ENetChannel& channel : std::span(host.peers[place].channels, host.peers[place].channelCount))
            for (auto* list : {&channel.incomingReliableCommands, &channel.incomingUnreliableCommands})
                for (auto* each = list->sentinel.next; each != &list->sentinel; each = each->next)
                    if (++waiting > mostOutOfOrder) return false;
    }
    size_t at = receiver & ENET_PROTOCOL_HEADER_FLAG_SENT_TIME ? 8 : 6;  // with the checksum
    while (at + sizeof(ENetProtocolCommandHeader) <= data.size()) {
        ENetProtocol command{};
        std::memcpy(&command, &data[at], std::min(sizeof command, data.size() - at));
        const uint8_t kind = command.header.command & ENET_PROTOCOL_COMMAND_MASK;
        if (kind == ENET_PROTOCOL_COMMAND_NONE || kind >= ENET_PROTOCOL_COMMAND_COUNT) break;
        at += enet_protocol_command_size(kind);
        switch (kind) {
            case ENET_PROTOCOL_COMMAND_SEND_RELIABLE: at += ENET_NET_TO_HOST_16(command.sendReliable.dataLength); break;
            case ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE:
            case ENET_PROTOCOL_COMMAND_SEND_UNSEQUENCED:
                at += ENET_NET_TO_HOST_16(command.sendUnreliable.dataLength);
                break;
            case ENET_PROTOCOL_COMMAND_SEND_FRAGMENT:
            case ENET_PROTOCOL_COMMAND_SEND_UNRELIABLE_FRAGMENT:
                at += ENET_NET_TO_HOST_16(command.sendFragment.dataLength);
                if (ENET_NET_TO_HOST_32(command.sendFragment.fragmentCount) >
                    1 + ENET_NET_TO_HOST_32(command.sendFragment.totalLength) / leastPiece)
                    return false;
        }
    }
    return true;
}

// Also frees the memory of a large queue: thousands of clients must not keep what one busy moment took.
void EmptyQueue(Bytes& queue) {
    queue.clear();
    if (queue.capacity() > usualQueue) Bytes().swap(queue);
}

}  // namespace

// --- Peer ---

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
    if (closed || !connection) {
        EmptyQueue(queue);
    } else if (!reliable && (underWay >= mostUnderWay || !held.empty())) {
        EmptyQueue(queue);
    } else if (!reliable) {
        ENetPacket* packet = enet_packet_create(queue.data(), queue.size(), ENET_PACKET_FLAG_UNRELIABLE_FRAGMENT);
        if (enet_peer_send(connection, channel, packet) < 0) enet_packet_destroy(packet);
        EmptyQueue(queue);
    } else if (!catchingUp && held.empty() && underWay < mostUnderWay && Answers()) {
        Ship(queue);
        EmptyQueue(queue);
    } else {
        CountUnread(queue.size(), true);
        queue.shrink_to_fit();
        held.push_back({std::exchange(queue, {}), host->now});
        if (!std::exchange(isSlow, true)) host->slow.push_back(this);
    }
}

void Peer::Ship(std::span<const uint8_t> bytes) {
    ENetPacket* packet = enet_packet_create(bytes.data(), bytes.size(), ENET_PACKET_FLAG_RELIABLE);
    packet->userData = this;
    packet->freeCallback = [](ENetPacket* sent) {
        Peer& peer = *static_cast<Peer*>(sent->userData);
        peer.underWay -= sent->dataLength + packetOverhead;
        peer.answeredAt = peer.host->now;
        peer.CountUnread(sent->dataLength, false);
    };
    if (underWay == 0) answeredAt = host->now;
    underWay += packet->dataLength + packetOverhead;
    CountUnread(packet->dataLength, true);
    if (enet_peer_send(connection, protocol::Reliable, packet) < 0) enet_packet_destroy(packet);
}

// False for a client that seems to have gone without a word. It is sent nothing more, though the network layer still
// waits for it.
bool Peer::Answers() const { return underWay == 0 || host->now < answeredAt + silentSeconds; }

void Peer::CountUnread(size_t packet, bool waits) {
    const auto change = int64_t(packet + packetOverhead) * (waits ? 1 : -1);
    unread += size_t(change);
    origin->unread += change;
    if (!std::exchange(origin->isToCount, true)) host->toCount.push_back(origin);
}

void Peer::BeginCatchingUp() {
    SendPacket(true);
    // Ships the packets that were held back, even if too much is under way. They contain the message that lets the
    // client enter the room, and the client ignores all objects of the room that arrive before this message.
    for (auto& packet : std::exchange(held, {})) {
        CountUnread(packet.bytes.size(), false);
        Ship(packet.bytes);
    }
    catchingUp = true;
    if (!std::exchange(isSlow, true)) host->slow.push_back(this);
}

void Peer::ShipHeld() {
    while (connection && underWay < mostUnderWay && Answers()) {
        if (catchingUp) {
            // Limited for each address, so that entering again and again does not keep the line busy.
            origin->replays.Refill(host->now, replayRate, replayBurst);
            if (!origin->replays.Has(0)) return;
            WireWriter packet;
            packet.Double(host->now);
            const size_t empty = packet.bytes.size();
            catchingUp = CatchUp(packet);
            if (packet.bytes.size() > empty) {
                origin->replays.Take(double(packet.bytes.size()));
                Ship(packet.bytes);
            }
        } else if (!held.empty()) {
            const Bytes packet = std::move(held.front().bytes);
            held.pop_front();
            CountUnread(packet.size(), false);
            Ship(packet);
        } else {
            isSlow = false;
            return;
        }
    }
}

void Peer::ForgetHeld() {
    for (auto& packet : std::exchange(held, {})) CountUnread(packet.bytes.size(), false);
    catchingUp = false;
}

// --- Host ---

Host::Host(const Settings& settings, Common& common, uint16_t port, int clients)
    : settings(settings), common(common), openings(clients) {
    ENetAddress address{ENET_HOST_ANY, port};
    if (!settings.address.empty() && enet_address_set_host(&address, settings.address.c_str()) != 0)
        throw std::runtime_error("the address " + settings.address + " is not known");
    connections = engine::OpenEndpoint(&address, size_t(clients));
    if (!connections) {  // the message names the port that was asked for, even if one of the next is taken
        const std::string reason = std::strerror(errno),
                          place = settings.address.empty() ? "" : " of " + settings.address;
        throw std::runtime_error("port " + std::to_string(settings.port) + place + " cannot be opened: " + reason);
    }
    // As large as the system allows: packets that a flood pushes out of this buffer have to be sent again by all
    // others.
    enet_socket_set_option(connections->socket, ENET_SOCKOPT_RCVBUF, socketBuffer);
    // Clients are told this and wait for an answer after so many bytes, instead of sending at once what would only wait
    // here.
    connections->incomingBandwidth = clientWindow / ENET_PROTOCOL_MINIMUM_WINDOW_SIZE * ENET_PEER_WINDOW_SIZE_SCALE;
    UsePlaces(0);
    // Counts connections that an address never confirms, too, so that it can't take the places of all others.
    connections->duplicatePeers = size_t(settings.limits.connectionsPerAddress) + toldTheyAreTooMany;
    connections->maximumPacketSize = protocol::longestMessage + packetSize;
    connections->maximumWaitingData = 4 * connections->maximumPacketSize;
    connections->intercept = [](ENetHost* host, ENetEvent*) {
        return IsSound(*host) && !FollowToNewAddress(*host) ? 0 : 1;
    };
}

Host::~Host() {
    for (size_t i = 0; i < connections->peerCount; ++i) enet_peer_disconnect_now(&connections->peers[i], 0);
    for (auto& peer : peers) {
        peer->ForgetHeld();
        for (auto& packet : peer->packets) Forget(*peer, packet);
    }
    connections->peerCount = openings.size();
    enet_host_destroy(connections);
}

// The network layer goes through all places again and again, so it gets to see only those in use, which are the first
// ones, and as many free ones.
void Host::UsePlaces(size_t used) {
    connections->peerCount = std::min(openings.size(), std::max(fewestPlaces, 2 * used));
}

void Host::Post(std::function<void()> function) {
    std::lock_guard lock(mutex);
    posted.push_back(std::move(function));
}

void Host::Step(int milliseconds) {
    if (milliseconds > 0 && busy.empty()) {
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

    if (connections->peers[connections->peerCount - 1].state != ENET_PEER_STATE_DISCONNECTED)
        UsePlaces(connections->peerCount);
    connections->recalculateBandwidthLimits = 0;  // a client's rate must not depend on their number
    ENetEvent event;
    for (int more = enet_host_service(connections, &event, 0); more > 0;
         more = enet_host_check_events(connections, &event))
        Handle(event);
    EndWaits();
    Work();
    if (now > lookedAt + lookInterval) LookAfterConnections();
    Turn();
    if (waiting.empty() && slow.empty()) return DropWhoReadsTooLittle();
    for (Peer* peer : waiting) {
        for (bool reliable : {true, false}) peer->SendPacket(reliable);
        peer->waiting = false;
    }
    waiting.clear();
    for (Peer* peer : slow) peer->ShipHeld();
    std::erase_if(slow, [](Peer* peer) { return !peer->isSlow; });
    enet_host_flush(connections);
    DropWhoReadsTooLittle();
}

// If too much waits for the clients of one address, drops those whose packets wait longest: most likely they are gone.
void Host::DropWhoReadsTooLittle() {
    // Counts for all ports of the server. False if the address has more than its share.
    auto tell = [this](Origin& origin) {
        return common.unread.Add(origin.address, origin.unread - std::exchange(origin.unreadCounted, origin.unread));
    };
    for (Origin* origin : std::exchange(toCount, {})) {
        origin->isToCount = false;
        if (tell(*origin)) continue;
        std::vector<std::pair<double, Peer*>> readers;
        for (auto& peer : peers)
            if (peer->origin == origin && !peer->closed && !peer->held.empty())
                readers.emplace_back(peer->held.front().since, peer.get());
        std::sort(readers.begin(), readers.end());
        for (auto& [since, peer] : readers) {
            if (common.unread.Allows(origin->address, 1)) break;
            Drop(*peer, "it does not read what it gets");
            tell(*origin);
        }
    }
}

Origin& Host::From(uint32_t address) { return origins.try_emplace(address, address).first->second; }

void Host::Handle(const ENetEvent& event) {
    Peer* peer = static_cast<Peer*>(event.peer->data);
    switch (event.type) {
        case ENET_EVENT_TYPE_CONNECT: Add(event); break;
        case ENET_EVENT_TYPE_RECEIVE:
            if (peer)
                Queue(*peer, event.packet, event.channelID == protocol::Reliable);
            else
                enet_packet_destroy(event.packet);
            break;
        case ENET_EVENT_TYPE_DISCONNECT:
            if (!peer) break;
            event.peer->data = nullptr;
            peer->connection = nullptr;
            Queue(*peer, nullptr, true);
            break;
        case ENET_EVENT_TYPE_NONE: break;
    }
}

void Host::Add(const ENetEvent& event) {
    Peer& peer = *peers.emplace_back(NewPeer());
    ++common.clients;
    peer.host = this;
    peer.connection = event.peer;
    peer.origin = &From(event.peer->address.host);
    peer.mayStayUntil = now + strangerSeconds;
    peer.origin->usedAt = now;
    event.peer->data = &peer;
    engine::BearSilence(*event.peer);
    // Keeps the network layer from dropping most unreliable packets whenever a trip takes longer. SendPacket drops them
    // when the line is really too slow.
    enet_peer_throttle_configure(event.peer, ENET_PEER_PACKET_THROTTLE_INTERVAL, ENET_PEER_PACKET_THROTTLE_ACCELERATION,
                                 0);
    if (++peer.origin->connections > settings.limits.connectionsPerAddress) {
        peer.farewell = protocol::tooManyConnections;
        Drop(peer, "its address has too many connections");
    } else if (event.data != protocol::version) {
        Drop(peer, "it speaks another version");
    }
}

void Host::Queue(Peer& peer, ENetPacket* content, bool reliable) {
    Origin& origin = *peer.origin;
    origin.usedAt = now;
    peer.packets.push_back({content, reliable, now});
    ++peer.turns;
    origin.turns.push_back(&peer);
    if (!std::exchange(origin.isBusy, true)) busy.push_back(&origin);
    if (!content) return;
    origin.waitingBytes += content->dataLength + packetOverhead;
    if (origin.waitingBytes > mostUnhandled) Drop(peer, "it sends too much");
}

void Host::Forget(Peer& peer, Peer::Packet& packet) {
    if (!packet.content) return;
    peer.origin->waitingBytes -= packet.content->dataLength + packetOverhead;
    enet_packet_destroy(packet.content);
}

void Host::Work() {
    double before = settings.clock();
    const double end = before + turnSeconds;
    while (!busy.empty() && before <= end) {
        Origin& origin = *busy.front();
        busy.pop_front();
        origin.workTime += roundSeconds;
        while (!origin.turns.empty() && origin.workTime > 0) {
            WorkOn(origin);
            const double after = settings.clock();
            origin.workTime -= after - std::exchange(before, after);
        }
        origin.isBusy = !origin.turns.empty();
        if (origin.isBusy)
            busy.push_back(&origin);
        else
            origin.workTime = std::min(0.0, origin.workTime);
    }
}

// Handles the next packet, or as much of it as is done in an instant.
void Host::WorkOn(Origin& origin) {
    Peer& peer = *origin.turns.front();
    origin.turns.pop_front();
    --peer.turns;
    if (peer.closed) return;
    if (MustWait(peer)) {
        ++peer.turnsToCome;
        if (!std::exchange(peer.isPaced, true)) paced.push_back(&peer);
        return;
    }
    // Handling it may close the client, which forgets all its packets.
    Peer::Packet packet = peer.packets.front();
    peer.packets.pop_front();
    if (!packet.content) return Close(peer);
    if (Read(peer, packet)) return Forget(peer, packet);
    peer.packets.push_front(packet);
    ++peer.turns;
    origin.turns.push_front(&peer);
}

bool Host::Read(Peer& peer, Peer::Packet& packet) {
    const std::span whole(packet.content->data, packet.content->dataLength);
    if (packet.read == 0) {
        for (Budget* bytes : {&peer.bytes, &peer.origin->bytes}) bytes->Take(double(whole.size()));
        peer.Said(whole.size());
    }
    spent = 0;
    try {
        WireReader messages(whole.subspan(packet.read));
        while (!messages.AtEnd() && !peer.closed && spent < glanceCost) {
            Charge(peer, 1);
            auto message = messages.Frame();
            if (message.size() > protocol::longestMessage) throw engine::MalformedMessage("a message is too long");
            WireReader reader(message);
            Receive(peer, reader, packet.reliable);
            Charge(peer, double(reader.ValuesRead()) * valueCost);
        }
        packet.read = whole.size() - messages.Rest().size();
        return messages.AtEnd() || peer.closed;
    } catch (const std::exception& broken) {
        Drop(peer, broken.what());
        return true;
    }
}

bool Host::MustWait(Peer& peer) {
    const auto& limits = settings.limits;
    Origin& origin = *peer.origin;
    bool isUsedUp = false;
    auto refill = [&](Budget& budget, double perSecond) {
        budget.Refill(now, perSecond, burstSeconds * perSecond);
        isUsedUp |= !budget.Has(0);
    };
    refill(peer.messages, limits.messagesPerSecond);
    refill(peer.bytes, limits.bytesPerSecond);
    refill(origin.messages, double(limits.busyClientsPerAddress) * limits.messagesPerSecond);
    refill(origin.bytes, double(limits.busyClientsPerAddress) * limits.bytesPerSecond);
    return isUsedUp || peer.MustLetOthersSpeak();
}

void Host::EndWaits() {
    std::erase_if(paced, [this](Peer* peer) {
        if (!peer->closed && now > peer->packets.front().cameAt + mostWait) Drop(*peer, "it sends too much");
        if (!peer->closed && !peer->connection) Close(*peer);  // has left while its packets had to wait
        if (!peer->closed && MustWait(*peer)) return false;
        Origin& origin = *peer->origin;
        const int turns = std::exchange(peer->turnsToCome, 0);
        if (!peer->closed && turns > 0) {
            peer->turns += turns;
            origin.turns.insert(origin.turns.end(), size_t(turns), peer);
            if (!std::exchange(origin.isBusy, true)) busy.push_back(&origin);
        }
        peer->isPaced = false;
        return true;
    });
}

void Host::Charge(Peer& peer, double messages) {
    spent += messages;
    peer.messages.Take(messages);
    peer.origin->messages.Take(messages);
}

void Host::Complain(const Peer& peer, const std::string& text) {
    common.complaints.Say(peer.origin->address, peer.name + " " + text, now);
}

void Host::Drop(Peer& peer, std::string_view reason) {
    if (peer.closed) return;
    Complain(peer, "was dropped: " + std::string(reason));
    Close(peer);
}

void Host::Close(Peer& peer) {
    if (peer.connection) {
        // Frees the client's place at once, whether the client answers or not.
        peer.connection->data = nullptr;
        enet_peer_disconnect_now(peer.connection, peer.farewell);
        peer.connection = nullptr;
    }
    if (std::exchange(peer.closed, true)) return;
    --peer.origin->connections;
    --common.clients;
    peer.ForgetHeld();
    for (auto& packet : std::exchange(peer.packets, {})) Forget(peer, packet);
    Left(peer);
}

void Host::LookAfterConnections() {
    lookedAt = now;
    size_t halfOpen = 0, used = 0;
    std::unordered_map<Origin*, size_t> unfinished;  // bytes of messages that have come in part
    for (size_t i = 0; i < connections->peerCount; ++i) {
        ENetPeer& connection = connections->peers[i];
        if (connection.state == ENET_PEER_STATE_DISCONNECTED) continue;
        used = i + 1;
        // Only confirmed connections: until then the address may be forged, and its owner has asked for nothing.
        if (connection.state == ENET_PEER_STATE_CONNECTED) engine::RepeatSoon(connection);
        if (Peer* peer = static_cast<Peer*>(connection.data)) {
            if (now > peer->mayStayUntil)
                Drop(*peer, peer->whyNotLonger);
            else if (connection.totalWaitingData > 0 &&
                     (unfinished[peer->origin] += connection.totalWaitingData) > mostUnhandled)
                Drop(*peer, "it sends too much");
        } else if (connection.state == ENET_PEER_STATE_ACKNOWLEDGING_CONNECT) {
            Opening& opening = openings[i];
            if (opening.id != connection.connectID) opening = {connection.connectID, now};
            ++halfOpen;
        }
    }
    const double patience = halfOpen > openings.size() / 2 ? halfOpenInACrowd : halfOpenSeconds;
    for (size_t i = 0; halfOpen > 0 && i < connections->peerCount; ++i) {
        ENetPeer& connection = connections->peers[i];
        if (connection.state != ENET_PEER_STATE_ACKNOWLEDGING_CONNECT) continue;
        --halfOpen;
        if (now > openings[i].since + patience) enet_peer_reset(&connection);
    }
    UsePlaces(used);

    std::erase_if(peers, [this](auto& peer) {
        if (!peer->closed || peer->turns > 0 || peer->isPaced) return false;
        std::erase(waiting, peer.get());
        std::erase(slow, peer.get());
        return true;
    });
    std::erase_if(origins, [this](auto& entry) { return entry.second.IsForgotten(now); });
    common.complaints.Turn(now);
}

}  // namespace room_server
