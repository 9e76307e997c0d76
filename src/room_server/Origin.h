#pragma once

#include <enet/enet.h>

#include <cstdint>
#include <deque>

namespace room_server {

class Peer;

// An allowance that grows back.
class Budget {
public:
    // So much a second, up to what is saved in some seconds; it begins full.
    void Refill(double now, double perSecond, double most);
    bool Has(double amount) const { return left >= amount; }
    // False when it is used up.
    bool Take(double amount) { return (left -= amount) >= 0; }

private:
    double left = 0, filledAt = -1;
};

// One address as one port sees it: what has come from it and is not handled yet, and what it has done lately. Several
// players may share an address.
class Origin {
public:
    explicit Origin(uint32_t address) : address(address) {}

    const uint32_t address;
    int connections = 0;
    double usedAt = 0;  // when it last sent something
    Budget messages, objects, rooms;

    // What its clients sent, in order. A packet of nothing: this client has left.
    struct Packet {
        Peer* from;
        ENetPacket* content;
        bool reliable;
        size_t read = 0;  // this far it has been handled
    };
    std::deque<Packet> packets;
    size_t bytes = 0;        // of them
    double workTime = 0;     // seconds that the server may still give it in this round; a debt when below 0
    bool isWaiting = false;  // for its next round

    // A wrong password, or a room that is not there. Each makes the address wait twice as long for its next attempt, as
    // somebody may be trying them all.
    void Fail(double now);
    double MustWait(double now) const;  // seconds
    bool isAsking = false;              // a password of it is being checked

    // Nothing about it is worth remembering.
    bool IsForgotten(double now) const;

private:
    int failures = 0;
    double failedAt = 0;
};

}  // namespace room_server
