#pragma once

#include <map>
#include <set>
#include <unordered_map>

#include "engine/net/RealtimeRecords.h"
#include "room_server/Host.h"

namespace room_server {

class Room;
class RoomHost;
struct RoomSummary;

// A player of a room.
struct Member : Peer {
    Room* room = nullptr;
    int number = 0;
    std::string userId;
    std::string user;  // with its scope
    engine::ValueTable properties;
};

// A room: puts the messages of its players into one order, passes them on, and stores what later joiners need.
// It vouches for who sent a message; what a message says is checked by its receivers.
class Room {
public:
    Room(RoomHost& host, std::string name, const engine::RoomOptions& options);

    const std::string& Name() const { return name; }  // with its scope
    bool IsEmpty() const { return members.empty(); }
    bool IsFull() const;
    bool AcceptsPlayers() const;
    RoomSummary Summary() const;

    void Enter(Member& member);
    void Leave(Member& member);
    void Receive(Member& from, WireReader& message, bool reliable);

private:
    // A message that is replayed to those who join later.
    struct Stored {
        enum Kind : uint8_t { Instantiation, Ownership, Call, Destruction } kind;
        int view;
        int sender;
        std::string latest;  // the key under which only the latest is kept, or empty
        Bytes message;
    };
    // What the server knows of a view. Views of scenes are noted once they change hands.
    struct View {
        int creator = 0;
        int owner = 0;
        int controller = 0;  // 0: the owner, or the host
        int ownerBefore = 0;
        uint64_t changedAt = 0;       // the number of the last change of its owner
        int first = 0, together = 1;  // the views of one instantiation
    };
    struct Receivers {
        uint8_t flags;
        std::vector<int> listed;
        std::string about;  // of LatestOnly
    };

    void PassEvent(Member& from, WireReader& message, bool reliable);
    void PassCall(Member& from, WireReader& message);
    void PassStream(Member& from, WireReader& message, bool reliable);
    void Instantiate(Member& from, WireReader& message);
    void Destroy(Member& from, WireReader& message);
    void DestroyOf(Member& from, WireReader& message);
    void Own(Member& from, WireReader& message);
    void NoteOwner(Member& from, WireReader& message);
    void ForgetCalls(Member& from);
    void SetRoomProperties(Member& from, WireReader& message);
    void SetPlayerProperties(Member& from, WireReader& message);
    void SetHost(Member& from, WireReader& message);
    void Refuse(Member& member, int code, std::string_view text);

    Member* Find(int number) const;
    Receivers ReadReceivers(WireReader& message) const;
    void Send(const Member& from, const Receivers& receivers, const WireWriter& message, bool reliable);
    void SendToAll(const WireWriter& message, const Member* except = nullptr, bool reliable = true);
    // Who controlled the view for a player who had heard of this many changes.
    int ControllerOf(int view, uint64_t changesSeen) const;
    uint8_t FlagsOf(const Member& sender, int view, uint64_t changesSeen) const;

    void Store(Stored entry);
    void Unstore(uint64_t number);
    void RemoveView(int view);
    template <class T> T Service(protocol::RoomKey key) const { return properties.Get<T>(uint8_t(key)); }
    // Makes the changes if the expected values stand and the table does not grow too large.
    bool Apply(Member& from, engine::ValueTable& properties, const engine::ValueTable& changes,
               const engine::ValueTable& expected);

    RoomHost& host;
    const std::string name;
    engine::ValueTable properties;
    WireWriter out;  // the message that is being passed on

    std::vector<Member*> members;  // by number
    int lastNumber = 0;
    int hostNumber = 0;

    std::map<uint64_t, Stored> log;
    uint64_t lastStored = 0;
    size_t storedBytes = 0;
    bool logFull = false;
    std::unordered_map<int, std::set<uint64_t>> storedOfView;
    std::unordered_map<std::string, uint64_t> latest;
    std::unordered_map<int, View> views;
    uint64_t changes = 0;  // of owners, counted for ControllerOf
};

}  // namespace room_server
