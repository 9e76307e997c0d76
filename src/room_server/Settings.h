#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/net/RealtimeRecords.h"
#include "room_server/Limits.h"

namespace room_server {

// Regions that players can choose. A server without a region of its own stands for all of them; they share its rooms.
inline constexpr const char* allRegions[] = {"us", "usw", "eu", "ussc", "uae", "cae",  "sa", "tr",
                                             "kr", "za",  "jp", "in",   "hk",  "asia", "au", "ru"};

struct Settings {
    std::string address;    // to listen on; empty: all
    uint16_t port = 27400;  // of the front; the rooms take the next ones, one a thread. 0: any free ones
    int threads = 0;        // for rooms; 0: one a core
    int clientsPerThread = 4000;
    std::string region;                        // the region that this server is for; empty: all of allRegions
    std::vector<engine::Region> otherRegions;  // an entry without a server is another name for this one
    Limits limits;
    std::function<double()> clock;  // seconds; empty: real time since the start
};

}  // namespace room_server
