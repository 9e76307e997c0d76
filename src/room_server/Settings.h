#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/net/RealtimeRecords.h"

namespace room_server {

// What one client and one room may ask of the server.
struct Limits {
    int messagesPerSecond = 20000;  // a call per object and frame is normal play
    int bytesPerSecond = 2 << 20;
    int roomsPerUser = 5;
    int storedMessages = 100000;  // that a room keeps for later joiners
    int storedBytes = 8 << 20;
    int propertyBytes = 64 << 10;  // of a room or a player
};

struct Settings {
    std::string address;    // to listen on; empty: all
    uint16_t port = 27400;  // of the front; the rooms take the next ones, one a thread. 0: any free ones
    int threads = 0;        // for rooms; 0: one a core
    int clientsPerThread = 4000;
    std::string region = "local";
    std::vector<engine::Region> otherRegions;  // an entry without a server is another name for this one
    Limits limits;
    std::function<double()> clock;  // seconds; empty: real time since the start
};

}  // namespace room_server
