#pragma once

#include <map>
#include <set>
#include <unordered_map>
#include <unordered_set>

#include "engine/net/RealtimeRecords.h"
#include "room_server/Host.h"
#include "room_server/KeptMessages.h"
#include "room_server/PropertyShares.h"

namespace room_server {

class Room;
class RoomHost;
struct RoomSummary;
struct Ticket;

// A player of a room.
struct Member : Peer {
    Room* room = nullptr;
    int number = 0;
    int house = 0;  // all who come from one address have the same: the number of who came first
    std::string userId;
    std::string user;  // with its scope
    std::string key;   // by which he is known when he comes back
    std::vector<int> formerNumbers;
    engine::ValueTable properties;
    uint64_t replayed = 0, replayedUpTo = 0;  // of the room's kept messages
    std::unordered_set<int> streamed;         // the views of scenes whose state he has sent
    Budget texts;                             // of the chat
    double enteredAt = 0;
    double heardAt = 0;       // when he last said something
    bool isMeasured = false;  // his line
    size_t said = 0;          // bytes since that was measured
    double saysPerSecond = 0;

    bool MustLeave() const;
    using Peer::BeginCatchingUp;
    bool CatchUp(WireWriter& packet) override;
    void Said(size_t bytes) override;
    bool MustLetOthersSpeak() override;
};

// A room: puts the messages of its players into one order, passes them on, and stores what later joiners need.
// It vouches for who sent a message; what a message says is checked by its receivers.
class Room {
public:
    Room(RoomHost& host, const Ticket& ticket);
    // Whether a room may begin like this, or a player enter with these properties.
    static bool Fits(const engine::RoomOptions& options, const Limits& limits);
    static bool FitsPlayer(const engine::ValueTable& properties, const Limits& limits);

    const std::string& Name() const { return name; }  // with its scope
    uint64_t Id() const { return id; }
    bool IsEmpty() const { return members.empty(); }
    bool IsFull() const;
    // Whether one more may enter now from this address; he is counted then.
    bool TakesNewcomer(uint32_t address);
    // Whether the players have voted somebody out from his address lately, and as many are here as were left of them.
    // Who has opened the room can always come back: that there was a vote only the host says.
    bool IsBarred(const Member& newcomer) const;
    // Whether the line of one of them may be cut: he is known to have gone within seconds.
    bool HasSilent(uint32_t address) const;
    bool AcceptsPlayers() const;
    RoomSummary Summary() const;

    void Enter(Member& member);
    void Leave(Member& member);
    void Receive(Member& from, WireReader& message, bool reliable);
    void Hear(Member& member, size_t bytes);
    // Whether his address has said its share of what the others can hear in this moment.
    bool HasSaidEnough(const Member& member);
    // What he may say in a second without ever having to wait.
    size_t MaySay(const Member& member);
    // Whose game has died need not be awaited any longer when he is back.
    void MissTheDead();
    // Says how slow the lines of those are who were too good at first to be true.
    void MeasureLines();
    // Writes the next of the kept messages for one who entered. False when he has them all.
    bool Replay(Member& member, WireWriter& packet) const;

private:
    // What the server knows of a view. Views of scenes are noted once they change hands.
    struct View {
        int creator = 0;
        int owner = 0;
        int controller = 0;  // 0: the owner, or the host
        int ownerBefore = 0;
        uint64_t changedAt = 0;     // the number of the last change of its owner
        double changedTime = 0;     // and when that was
        bool wasGivenAway = false;  // then, by the one who had it
        bool isFixed = false;
        int lockedBy = 0;             // counts while he controls it
        int first = 0, together = 1;  // the views of one instantiation
        uint32_t address = 0;         // to whose share it counts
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
    void Lock(Member& from, WireReader& message);
    void NoteOwner(Member& from, WireReader& message);
    void ForgetCalls(Member& from);
    void SetRoomProperties(Member& from, WireReader& message);
    void SetPlayerProperties(Member& from, WireReader& message);
    void SetHost(Member& from, WireReader& message);
    void Remove(Member& from, WireReader& message);
    // Tells who he was before, and who lives with him.
    void Recognise(Member& newcomer);
    void Dismiss(Member& player);
    void Bar(int player);
    int PlayersAt(uint32_t address) const;
    void Chat(Member& from, WireReader& message);
    void Refuse(Member& member, int code, std::string_view text);

    Member* Find(int number) const;
    Receivers ReadReceivers(WireReader& message) const;
    void Send(const Member& from, const Receivers& receivers, const WireWriter& message, bool reliable);
    void SendToAll(const WireWriter& message, const Member* except = nullptr, bool reliable = true);
    // Who controlled the view for a player who had heard of this many changes.
    int ControllerOf(int view, uint64_t changesSeen = UINT64_MAX) const;
    uint8_t FlagsOf(const Member& sender, int view, uint64_t changesSeen) const;

    // --- What the room's rights say ---
    bool IsManager(int view) const;
    bool IsAway(int player) const;
    static bool HasPlaced(const Member& member, const View& view);  // also when he was here before
    bool MayPassOn(const Member& from, int id, const View& view, int owner) const;
    bool MayWrite(const Member& from, const engine::Value& property, const engine::ValueTable& changes) const;
    // Whether he names himself the owner of a thing and would then have more than one of its kind.
    bool TakesSeveral(const Member& from, const engine::ValueTable& changes) const;
    // With nobody's pings better than what is measured.
    engine::ValueTable WithoutBoasts(const Member& player, engine::ValueTable properties) const;
    // Whether the property is the room's own, and takes nothing from the guests' part of the table.
    bool IsOfRoom(const engine::Value& property) const;
    bool IsRemoval(std::string_view method, WireReader arguments) const;
    // Whether he may take or remove one more thing of others now; he is told if not.
    bool MayTakeMore(Member& from);

    // False, and he is told, when his address has used up its share of what the room keeps.
    bool Keep(Member& from, KeptMessages::Kind kind, int view, const Bytes& content, std::string latest = {},
              uint8_t rights = 0);
    // The view that this player wants to change; null when there is none and no more may be noted for him.
    View* Note(const Member& from, int view);
    void RemoveView(int view);
    template <class T> T Service(protocol::RoomKey key) const { return properties.Get<T>(uint8_t(key)); }
    // Makes the changes if the expected values stand and the table does not grow too large.
    bool Apply(Member& from, engine::ValueTable& properties, int mostBytes, const engine::ValueTable& changes,
               const engine::ValueTable& expected);

    RoomHost& host;
    const std::string name;
    const uint64_t id;
    const std::string openedBy;  // his key
    const engine::RoomRights rights;
    engine::ValueTable properties;
    PropertyShares propertyShares;
    WireWriter out;        // the message that is being passed on
    uint64_t request = 0;  // the number of the one that is being answered, if it has one

    std::vector<Member*> members;  // by number
    int lastNumber = 0;
    int hostNumber = 0;

    FairShare said;  // bytes, in this moment
    double momentEnds = 0;
    double measuredAt = 0;                           // how much each of them says
    std::unordered_map<uint32_t, Budget> newcomers;  // by address
    struct Barrier {
        int most;  // players that it lets in
        double until;
    };
    std::unordered_map<uint32_t, Barrier> barriers;  // by address
    struct Leaver {
        int number;
        uint32_t address;
        double leftAt;
    };
    std::unordered_map<uint32_t, int> houses;  // by address
    std::deque<Leaver> leavers;                // a vote may end after its target has left
    std::map<int, std::string> keys;           // by number: of leavers who have things here, and of who opened the room
    KeptMessages kept;
    FairShare objects;
    std::unordered_map<int, View> views;
    uint64_t changes = 0;  // of owners, counted for ControllerOf
};

}  // namespace room_server
