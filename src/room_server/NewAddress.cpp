#include "room_server/NewAddress.h"

#include <enet/enet.h>

#include <array>
#include <cstddef>
#include <cstring>
#include <random>
#include <span>
#include <string>

#include "engine/base/Digest.h"
#include "engine/base/Value.h"

namespace room_server {

namespace {

using engine::Bytes;

// Milliseconds without an answer from the old address, and between two questions.
constexpr enet_uint32 silence = 1000;

// Returns the datagram with its checksum at `place`. Only the two ends of the connection know the number that goes into
// it.
Bytes Signed(Bytes datagram, size_t place, const ENetHost& host, const ENetPeer& peer) {
    std::memcpy(&datagram[place], &peer.connectID, sizeof peer.connectID);
    const ENetBuffer whole{datagram.data(), datagram.size()};
    const enet_uint32 checksum = host.checksum(&whole, 1);
    std::memcpy(&datagram[place], &checksum, sizeof checksum);
    return datagram;
}

// Two numbers that only somebody at this address can know.
using Numbers = std::array<enet_uint16, 2>;

Numbers NumbersFor(const ENetPeer& peer, const ENetAddress& address) {
    static const std::string key = std::to_string(std::random_device()()) + std::to_string(std::random_device()());
    const auto signature = engine::Sign(
        key, std::to_string(address.host) + ' ' + std::to_string(address.port) + ' ' + std::to_string(peer.connectID));
    Numbers numbers;
    std::memcpy(&numbers, signature.data(), sizeof numbers);
    return numbers;
}

// A ping of the network layer. The client's answer repeats its sequence number and its time.
struct Question {
    ENetProtocolHeader header;
    enet_uint32 checksum = 0;
    ENetProtocolCommandHeader ping;

    Question(const ENetPeer& peer, const Numbers& numbers)
        : ping{ENET_PROTOCOL_COMMAND_PING | int(ENET_PROTOCOL_COMMAND_FLAG_ACKNOWLEDGE), 0xFF, numbers[0]} {
        const int receiver = peer.outgoingPeerID | peer.outgoingSessionID << ENET_PROTOCOL_HEADER_SESSION_SHIFT;
        header = {ENET_HOST_TO_NET_16(enet_uint16(receiver | ENET_PROTOCOL_HEADER_FLAG_SENT_TIME)), numbers[1]};
    }
};

}  // namespace

bool FollowToNewAddress(const ENetHost& host) {
    const std::span data(host.receivedData, host.receivedDataLength);
    if (data.size() < sizeof(ENetProtocolHeader) + sizeof(enet_uint32)) return false;
    const int receiver = data[0] << 8 | data[1];
    const size_t place = receiver & ENET_PROTOCOL_MAXIMUM_PEER_ID;
    if (place >= host.peerCount) return false;
    ENetPeer& peer = host.peers[place];
    const ENetAddress& from = host.receivedAddress;
    const bool isKnown = from.host == peer.address.host && from.port == peer.address.port;
    if (isKnown || peer.state != ENET_PEER_STATE_CONNECTED) return false;
    const size_t checksum = receiver & ENET_PROTOCOL_HEADER_FLAG_SENT_TIME ? 4 : 2;
    const Bytes datagram(data.begin(), data.end());
    if (Signed(datagram, checksum, host, peer) != datagram) return false;
    const Numbers numbers = NumbersFor(peer, from);
    const size_t answer =
        checksum + sizeof(enet_uint32) + offsetof(ENetProtocolAcknowledge, receivedReliableSequenceNumber);
    if (data.size() >= answer + sizeof numbers && std::memcmp(&data[answer], &numbers, sizeof numbers) == 0) {
        peer.address = from;
        return true;  // the network layer would take one of the numbers for a time
    }
    // Waits for the answer before it asks again. Answers to further questions would arrive when the new address is
    // known already: the network layer would take their numbers for times, and believe that a trip takes up to a
    // minute.
    const enet_uint32 now = enet_time_get();
    if (now - peer.lastReceiveTime < silence) return false;
    peer.lastReceiveTime = now;
    const Question question(peer, numbers);
    const auto* bytes = reinterpret_cast<const uint8_t*>(&question);
    Bytes ping = Signed({bytes, bytes + sizeof question}, offsetof(Question, checksum), host, peer);
    const ENetBuffer whole{ping.data(), ping.size()};
    enet_socket_send(host.socket, &from, &whole, 1);
    return false;
}

}  // namespace room_server
