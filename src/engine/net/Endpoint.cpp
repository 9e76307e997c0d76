#include "engine/net/Endpoint.h"

#include <enet/enet.h>
#include <enet/time.h>

#include <algorithm>
#include <atomic>
#include <ctime>
#include <random>

#include "engine/net/Protocol.h"

// The clock of the network layer. These two functions replace the library's own, whose clock is the date of the
// machine: when a time service set the date forward, all connections were lost.
static std::atomic<enet_uint32> networkStart = 0;  // milliseconds
std::atomic<bool> engine::networkClockStands = false;

static enet_uint32 Milliseconds(clockid_t clock) {
    if (engine::networkClockStands) return 0;
    timespec now{};
    clock_gettime(clock, &now);
    return enet_uint32(int64_t(now.tv_sec) * 1000 + now.tv_nsec / 1000000);
}

enet_uint32 enet_time_get() { return Milliseconds(CLOCK_MONOTONIC) - networkStart; }
void enet_time_set(enet_uint32 now) { networkStart = Milliseconds(CLOCK_MONOTONIC) - now; }

namespace engine {

_ENetHost* OpenEndpoint(const _ENetAddress* address, size_t connections) {
    ENetHost* host = enet_host_create(address, connections, protocol::Channels, 0, 0);
    if (!host) return nullptr;
    host->checksum = enet_crc32;
    host->randomSeed = std::random_device()();
    return host;
}

uint32_t TimeWithSleep() { return Milliseconds(CLOCK_BOOTTIME) - networkStart; }

void BearSilence(ENetPeer& peer, uint32_t longest) {
    enet_peer_timeout(&peer, ENET_PEER_TIMEOUT_LIMIT, longest, longest);
}

void RepeatSoon(ENetPeer& peer) {
    constexpr enet_uint32 usual = 500;  // milliseconds
    // On a slower line the answer may still be under way, and repeating much would fill it.
    enet_uint32 trip = peer.roundTripTime + 4 * peer.roundTripTimeVariance;
    // After a device has stood still, trips seem to take seconds, and a single lost packet would hold up all others as
    // long. While little is under way, twice the shortest trip of the last seconds is enough.
    if (peer.reliableDataInTransit <= peer.mtu)
        trip = std::min(trip, 2 * std::min(peer.lastRoundTripTime, peer.lowestRoundTripTime));
    const enet_uint32 longest = std::max(usual, trip);
    for (ENetListIterator each = enet_list_begin(&peer.sentReliableCommands);
         each != enet_list_end(&peer.sentReliableCommands); each = enet_list_next(each)) {
        auto& sent = *reinterpret_cast<ENetOutgoingCommand*>(each);
        sent.roundTripTimeout = std::min(sent.roundTripTimeout, longest);
        const enet_uint32 due = sent.sentTime + sent.roundTripTimeout;
        if (ENET_TIME_LESS(due, peer.nextTimeout)) peer.nextTimeout = due;
    }
}

}  // namespace engine
