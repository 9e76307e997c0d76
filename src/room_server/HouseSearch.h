#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace room_server {

// Looks for the room servers of this house: on this machine and in its local network. A game without a configured
// server plays on the oldest of them, so that all of the house meet. If there is none, it starts one.
class HouseSearch {
public:
    static inline bool onlyThisMachine = false;  // for trials, which bother nobody else
    static constexpr float patience = 0.5f;      // seconds after which all have answered

    HouseSearch();  // asks at once
    ~HouseSearch();
    HouseSearch(const HouseSearch&) = delete;

    void Ask();
    // Those that have answered by now, as "host:port"; the oldest first.
    const std::vector<std::string>& Servers();

    // A process of its own: it stays when the game that started it ends, and goes a minute after its last client.
    static void StartServer();  // throws std::runtime_error

private:
    struct Server {
        std::string address;
        double startedAt;  // see Doorbell::Now
    };

    int socket;
    std::map<uint64_t, Server> found;  // by the server's id: one may answer on several ways
    std::vector<std::string> servers;
};

}  // namespace room_server
