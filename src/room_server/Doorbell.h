#pragma once

#include <cstdint>

namespace room_server {

// Lets games find a room server without knowing its address: they send a question to all machines of the local network,
// and each room server there answers. LocalServerSearch is the other end.
class Doorbell {
public:
    static inline uint16_t port = 27399;  // the same for all servers of a machine; tests use another
    static constexpr const char* question = "kelvary?";
    static constexpr const char* answer = "kelvary!";  // followed by server id, port and seconds since the start

    // For the server that listens on this port.
    explicit Doorbell(uint16_t server, bool onlyThisMachine);  // throws std::runtime_error
    ~Doorbell();
    Doorbell(const Doorbell&) = delete;

    int Socket() const { return socket; }  // readable once a question has come
    void Answer();                         // all questions that have come

    static double Now();  // seconds, on the clock that startedAt is read from

private:
    const uint16_t server;
    const bool onlyThisMachine;
    const uint64_t id;
    const double startedAt;
    int socket;
};

}  // namespace room_server
