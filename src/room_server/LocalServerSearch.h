#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace room_server {

// Finds the room servers on this machine and in its local network. A game without a configured server plays on the one
// that has run longest, so that all games of the network meet there. If there is none, it starts one.
class LocalServerSearch {
public:
    static inline bool onlyThisMachine = false;  // for tests: other machines are not asked
    static constexpr float patience = 0.5f;      // seconds in which servers answer

    LocalServerSearch();  // sends the first question
    ~LocalServerSearch();
    LocalServerSearch(const LocalServerSearch&) = delete;

    void Ask();
    // Servers that have answered so far, as "host:port"; the one that has run longest comes first.
    const std::vector<std::string>& Servers();

    // Starts one as a process of its own. It outlives this game, and ends a minute after its last client has left.
    static void StartServer();  // throws std::runtime_error

private:
    struct Server {
        std::string address;
        double startedAt;  // see Doorbell::Now
    };

    int socket;
    std::map<uint64_t, Server> found;  // by the server's id: one can answer through several networks
    std::vector<std::string> servers;
};

}  // namespace room_server
