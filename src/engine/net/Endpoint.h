#pragma once

#include <cstddef>

struct _ENetAddress;
struct _ENetHost;
struct _ENetPeer;

namespace engine {

// Opens a port for so many connections; null when it is taken. Without an address, any port. Both ends of a connection
// are opened like this: each datagram then proves that its sender knows the connection's id, which is drawn by the
// system, so nobody else can speak in his name or hang up for him.
_ENetHost* OpenEndpoint(const _ENetAddress* address, size_t connections);

// Lines are silent now and then: for 10 s nobody hangs up, within 15 s both ends know that it is for good. Each end
// says this once when a connection begins.
void BearSilence(_ENetPeer& peer);
// By itself the network layer waits twice as long before each repetition, and much of what was said in a silence would
// come seconds after it. For each end, several times a second.
void RepeatSoon(_ENetPeer& peer);

}  // namespace engine
