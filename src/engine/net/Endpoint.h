#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>

struct _ENetAddress;
struct _ENetHost;
struct _ENetPeer;

namespace engine {

// Opens a port for up to `connections` connections. Returns null if the port is taken. Without an address, opens any
// free port. Both ends of a connection are opened like this: the checksum of each datagram then depends on the
// connection's random id, so that nobody else can send in a client's name or disconnect it.
_ENetHost* OpenEndpoint(const _ENetAddress* address, size_t connections);

// Keeps a connection through silences of up to 10 s; after 15 s at most, both ends know that it is lost. Each end calls
// this when the connection begins.
constexpr uint32_t longestSilence = 13000;  // milliseconds
void BearSilence(_ENetPeer& peer, uint32_t longest = longestSilence);
// Repeats lost packets about every half second. By itself the network layer waits twice as long before each repetition,
// so that messages would come seconds after a silence. Each end calls this several times a second.
void RepeatSoon(_ENetPeer& peer);

// True: only enet_time_set moves the clock of the network layer on. For tests.
extern std::atomic<bool> networkClockStands;
// The clock of the network layer in milliseconds, plus the time for which this machine has slept.
uint32_t TimeWithSleep();

}  // namespace engine
