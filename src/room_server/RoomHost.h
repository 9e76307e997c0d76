#pragma once

#include <unordered_map>

#include "room_server/Front.h"
#include "room_server/Room.h"

namespace room_server {

// A port for rooms. All players of a room are here, so that rooms need no locks.
class RoomHost : public Host {
public:
    RoomHost(const Settings& settings, Common& common, uint16_t port)
        : Host(settings, common, port, settings.clientsPerThread) {}

    void SetFront(Front& itsFront) { front = &itsFront; }
    // Called by the front, through Post: a client will come with this ticket.
    void Expect(const Ticket& ticket);

protected:
    std::unique_ptr<Peer> NewPeer() override { return std::make_unique<Member>(); }
    void Receive(Peer& from, WireReader& message, bool reliable) override;
    void Left(Peer& peer) override;
    void Turn() override;

private:
    friend class Room;
    struct Expected {
        Ticket ticket;
        double until;
    };

    void Enter(Member& member, WireReader& message);
    void Refuse(Member& member, const Ticket& ticket, int code, std::string_view text);
    // Lets a client into its room, or refuses it. False if it has to wait and the host must try again.
    bool LetIn(Member& member, const Ticket& ticket);
    void Forget(const Ticket& ticket);

    Front* front = nullptr;
    std::unordered_map<std::string, Expected> expected;  // by code
    std::unordered_map<std::string, std::unique_ptr<Room>> rooms;
    struct Newcomer {
        Member* member;
        Ticket ticket;
    };
    std::deque<Newcomer> newcomers;  // players who wait to be let in
    std::set<std::string> changed;   // rooms that the front has to hear of
    double expiredAt = 0, toldAt = 0;
};

}  // namespace room_server
