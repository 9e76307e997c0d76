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
    void Take(double amount) { left -= amount; }  // also what is not there yet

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
    Budget messages, bytes, objects, rooms;
    Budget taken;    // things of others
    Budget replays;  // bytes that its clients catch up with

    std::deque<Peer*> turns;    // of its clients, one for each packet that waits
    size_t waitingBytes = 0;    // of these packets
    int64_t unread = 0;         // bytes that wait for its clients
    int64_t unreadCounted = 0;  // of these, what the whole server knows of
    bool isToCount = false;     // `unread` has changed since then
    double workTime = 0;        // seconds that the server may still give it in this round; a debt when below 0
    bool isBusy = false;        // it waits for its next round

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
