#pragma once

#include <cstddef>

struct _ENetAddress;
struct _ENetHost;

namespace engine {

// Opens a port for so many connections; null when it is taken. Without an address, any port. Both ends of a connection
// are opened like this: each datagram then proves that its sender knows the connection's id, which is drawn by the
// system, so nobody else can speak in his name or hang up for him.
_ENetHost* OpenEndpoint(const _ENetAddress* address, size_t connections);

}  // namespace engine
