#pragma once

#include <cstdint>

namespace room_server {

// By it games find the room servers of their house, those on their own machine and in its local network: they ring at
// all machines at once, and each server there answers. See HouseSearch.
class Doorbell {
public:
    static inline uint16_t port = 27399;  // the same for all servers of a machine; a trial has its own
    static constexpr const char* question = "kelvary?";
    static constexpr const char* answer = "kelvary!";  // then the server's id, its port and its age in seconds

    // For the server that listens on this port.
    explicit Doorbell(uint16_t server, bool onlyThisMachine);  // throws std::runtime_error
    ~Doorbell();
    Doorbell(const Doorbell&) = delete;

    int Socket() const { return socket; }  // readable once somebody has rung
    void Answer();                         // all of them

    static double Now();  // seconds on the clock by which the ages count

private:
    const uint16_t server;
    const bool onlyThisMachine;
    const uint64_t id;
    const double startedAt;
    int socket;
};

}  // namespace room_server
