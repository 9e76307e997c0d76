#include "engine/net/Endpoint.h"

#include <enet/enet.h>
#include <enet/time.h>

#include <algorithm>
#include <random>

#include "engine/net/Protocol.h"

namespace engine {

_ENetHost* OpenEndpoint(const _ENetAddress* address, size_t connections) {
    ENetHost* host = enet_host_create(address, connections, protocol::Channels, 0, 0);
    if (!host) return nullptr;
    host->checksum = enet_crc32;
    host->randomSeed = std::random_device()();
    return host;
}

void BearSilence(ENetPeer& peer) {
    constexpr enet_uint32 longest = 13000;  // milliseconds
    enet_peer_timeout(&peer, ENET_PEER_TIMEOUT_LIMIT, longest, longest);
}

void RepeatSoon(ENetPeer& peer) {
    constexpr enet_uint32 usual = 500;  // milliseconds
    for (ENetListIterator each = enet_list_begin(&peer.sentReliableCommands);
         each != enet_list_end(&peer.sentReliableCommands); each = enet_list_next(each)) {
        auto& sent = *reinterpret_cast<ENetOutgoingCommand*>(each);
        // On a slower line the answer may still be under way.
        const enet_uint32 first = sent.roundTripTimeoutLimit / peer.timeoutLimit;
        sent.roundTripTimeout = std::min(sent.roundTripTimeout, std::max(usual, first));
        const enet_uint32 due = sent.sentTime + sent.roundTripTimeout;
        if (ENET_TIME_LESS(due, peer.nextTimeout)) peer.nextTimeout = due;
    }
}

}  // namespace engine
