#pragma once

#include <enet/enet.h>

#include <cstdint>
#include <deque>

namespace room_server {

class Peer;

// An allowance that grows back.
class Budget {
public:
    // Adds `perSecond` for the time that has passed, up to `most`. The first call fills it.
    void Refill(double now, double perSecond, double most);
    bool Has(double amount) const { return left >= amount; }
    void Take(double amount) { left -= amount; }  // may go below 0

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
    Budget taken;    // things of other players that it may take or remove
    Budget replays;  // bytes of kept messages for players who have just entered

    std::deque<Peer*> turns;    // clients in turn, one entry for each packet that waits
    size_t waitingBytes = 0;    // of these packets
    int64_t unread = 0;         // bytes that wait for its clients
    int64_t unreadCounted = 0;  // bytes of these that Common::unread counts already
    bool isToCount = false;     // `unread` has changed since then
    double workTime = 0;        // seconds that the server may still give it in this round; a debt when below 0
    bool isBusy = false;        // the origin waits for its next round

    // Counts a wrong password, or the name of a room that does not exist. Each doubles the time before the next attempt
    // from this address, as somebody may be trying them all.
    void Fail(double now);
    double MustWait(double now) const;  // seconds
    bool isAsking = false;              // a password of it is being checked

    // Whether the address can be forgotten, as nothing that is known of it matters any more.
    bool IsForgotten(double now) const;

private:
    int failures = 0;
    double failedAt = 0;
};

}  // namespace room_server
