#include "room_server/RoomHost.h"

#include <algorithm>
#include <utility>

namespace room_server {

using namespace engine;
using protocol::FromRoom;
using protocol::ToRoom;

namespace {

constexpr double ticketSeconds = 20;   // for a client's way from the front to the room
constexpr double refusedSeconds = 5;   // for a refused client to leave by itself
constexpr double tellInterval = 0.05;  // between two reports to the front

}  // namespace

void RoomHost::Expect(const Ticket& ticket) { expected[ticket.code] = {ticket, Now() + ticketSeconds}; }

void RoomHost::Receive(Peer& from, WireReader& message, bool reliable) {
    Member& member = static_cast<Member&>(from);
    if (member.room) return member.room->Receive(member, message, reliable);
    if (ToRoom(message.Byte()) != ToRoom::Enter) throw MalformedMessage("it has not entered a room");
    Enter(member, message);
}

void RoomHost::Enter(Member& member, WireReader& message) {
    if (!member.user.empty()) throw MalformedMessage("it enters twice");
    auto found = expected.find(message.Text(protocol::longestName));
    if (found == expected.end()) throw MalformedMessage("its ticket is not known");
    const Ticket ticket = std::move(found->second.ticket);
    expected.erase(found);
    try {
        member.properties = message.Table();
    } catch (...) {
        Forget(ticket);
        throw;
    }
    member.name = member.userId = ticket.userId;
    member.user = ticket.user;
    member.key = ticket.key;
    member.mayStayUntil = Peer::forGood;
    if (!Room::FitsPlayer(member.properties, settings.limits))
        return Refuse(member, ticket, RealtimeError::TooMuch, "The player has too many properties");
    if (!LetIn(member, ticket)) newcomers.push_back({&member, ticket});
}

void RoomHost::Refuse(Member& member, const Ticket& ticket, int code, std::string_view text) {
    Forget(ticket);
    member.mayStayUntil = Now() + refusedSeconds;
    WireWriter answer;
    answer.Byte(uint8_t(FromRoom::Refused));
    answer.Whole(code);
    answer.Text(text);
    member.Send(answer);
}

bool RoomHost::LetIn(Member& member, const Ticket& ticket) {
    auto room = rooms.find(ticket.room);
    if (ticket.create) {
        // The player who makes the room enters, even if it is closed to all others.
        rooms.insert_or_assign(ticket.room, std::make_unique<Room>(*this, ticket));
        room = rooms.find(ticket.room);
    } else if (room == rooms.end() || room->second->Id() != ticket.roomId || !room->second->AcceptsPlayers()) {
        Refuse(member, ticket, RealtimeError::RoomNotFound, "The room does not exist or is closed");
        return true;
    } else if (room->second->IsFull()) {
        Refuse(member, ticket, RealtimeError::RoomFull, "The room is full");
        return true;
    } else if (room->second->IsBarred(member)) {
        // The newcomer may be the silent player himself, whose line was cut: wait until that is certain.
        if (room->second->HasSilentMember(member.From().address)) return false;
        Refuse(member, ticket, RealtimeError::NotAllowed,
               "Somebody from your network was voted out of this room: try again in five minutes");
        return true;
    }
    if (!room->second->TakesNewcomer(member.From().address)) return false;
    room->second->Enter(member);
    return true;
}

void RoomHost::Left(Peer& peer) {
    Member& member = static_cast<Member&>(peer);
    if (!member.room) {
        const auto waiting = std::find_if(newcomers.begin(), newcomers.end(),
                                          [&](auto& newcomer) { return newcomer.member == &member; });
        if (waiting == newcomers.end()) return;
        Forget(waiting->ticket);
        newcomers.erase(waiting);
        return;
    }
    Room& room = *std::exchange(member.room, nullptr);
    front->Post([front = front, user = member.user, name = room.Name()] { front->UserLeft(user, name); });
    room.Leave(member);
    if (!room.IsEmpty()) return;
    front->Post([front = front, name = room.Name(), id = room.Id()] { front->RoomEnded(name, id); });
    rooms.erase(std::string(room.Name()));
}

void RoomHost::Forget(const Ticket& ticket) {
    front->Post([front = front, ticket] {
        front->UserLeft(ticket.user, ticket.room);
        if (ticket.create) front->RoomEnded(ticket.room, ticket.roomId);
    });
}

void RoomHost::Turn() {
    std::erase_if(newcomers, [this](auto& newcomer) { return LetIn(*newcomer.member, newcomer.ticket); });
    if (!changed.empty() && Now() >= toldAt + tellInterval) {
        toldAt = Now();
        for (auto& name : changed) {
            auto room = rooms.find(name);
            if (room == rooms.end()) continue;
            front->Post([front = front, summary = room->second->Summary()] { front->RoomChanged(summary); });
        }
        changed.clear();
    }
    if (Now() < expiredAt + 1) return;
    expiredAt = Now();
    for (auto& [name, room] : rooms) {
        room->DropReplaced();
        room->CorrectPings();
    }
    std::erase_if(expected, [this](auto& entry) {
        if (Now() < entry.second.until) return false;
        Forget(entry.second.ticket);
        return true;
    });
}

}  // namespace room_server
