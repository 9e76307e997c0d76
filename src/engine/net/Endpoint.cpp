#include "engine/net/Endpoint.h"

#include <enet/enet.h>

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

}  // namespace engine
