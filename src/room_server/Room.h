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
    int household = 0;  // see engine::Player::Household
    std::string userId;
    std::string user;  // the user id with the application and version that it belongs to
    std::string key;   // secret key that recognises a player who comes back
    std::vector<int> formerNumbers;
    engine::ValueTable properties;
    uint64_t replayed = 0, replayedUpTo = 0;  // numbers of the kept messages that he has got, and that he is to get
    std::vector<int> streamed;                // ids of scene views whose state the player has sent, sorted
    Budget texts;                             // how much he may still write in the chat
    double enteredAt = 0;
    double heardAt = 0;        // when his last message came
    bool hasTruePing = false;  // CorrectPings has checked his ping
    size_t said = 0;           // bytes that came from him since saysPerSecond was measured
    double saysPerSecond = 0;  // bytes
    int votedOut = 0;          // number of the player who was voted out, as this player's game says; 0: none

    bool MustLeave() const;
    using Peer::BeginCatchingUp;
    bool CatchUp(WireWriter& packet) override;
    void Said(size_t bytes) override;
    bool MustLetOthersSpeak() override;
};

// Passes on the messages of its players, in one order for all, and stores what players who join later need. The server
// guarantees who has sent a message and enforces the rights of the room; all else is checked by the receivers.
class Room {
public:
    Room(RoomHost& host, const Ticket& ticket);
    // Whether a room may begin like this, or a player enter with these properties.
    static bool Fits(const engine::RoomOptions& options, const Limits& limits);
    static bool FitsPlayer(const engine::ValueTable& properties, const Limits& limits);

    const std::string& Name() const { return name; }  // with the application and version that it belongs to
    uint64_t Id() const { return id; }
    bool IsEmpty() const { return members.empty(); }
    bool IsFull() const;
    // Limits how fast players from one address can enter. Answers whether one more may, and counts him then.
    bool TakesNewcomer(uint32_t address);
    // Whether the newcomer has to stay out because somebody from his address was voted out within the last minutes. The
    // room still takes as many players from that address as were left in it after the vote. The player who opened the
    // room is barred only if most games say that there was a vote: the host alone could lie.
    bool IsBarred(const Member& newcomer) const;
    // Whether a player from this address has been silent for some seconds, so that his connection may be dead.
    bool HasSilentMember(uint32_t address) const;
    bool AcceptsPlayers() const;  // true while the room is open and has numbers left
    RoomSummary Summary() const;

    void Enter(Member& member);
    void Leave(Member& member);
    void Receive(Member& from, WireReader& message, bool reliable);
    // --- How much its players may send: everything that one sends goes to all others ---
    void Hear(Member& member, size_t bytes);  // counts what came from him
    // Whether the member's address has used up its share of the present tenth of a second. The rest has to wait.
    bool HasSaidEnough(const Member& member);
    // Bytes a second that the member can send without ever having to wait.
    size_t MaySay(const Member& member);

    // Drops members whose connection is dead and whose player has already come back with a new one.
    void DropReplaced();
    // Tells all the true ping of players who have claimed a better one than the server measures.
    void CorrectPings();
    // Writes the next kept messages for a player who has entered. False when he has got all of them.
    bool Replay(Member& member, WireWriter& packet) const;

private:
    // A network view, as the server knows it. Those that belong to a scene are added when their owner first changes.
    struct View {
        int creator = 0;
        int owner = 0;
        int controller = 0;  // 0: the owner, or the host
        int ownerBefore = 0;
        uint64_t changedAt = 0;     // value of Room::changes when the owner last changed
        double changedTime = 0;     // the time of that change
        bool wasGivenAway = false;  // the former controller asked for the change himself
        bool isFixed = false;
        int lockedBy = 0;             // only counts while this player controls the view
        int first = 0, together = 1;  // the views that were instantiated together: the first id and how many
        uint32_t address = 0;         // counts toward the share of this address
    };
    struct Receivers {
        uint8_t flags;
        std::vector<int> listed;
        std::string about;  // see engine::Target::LatestOnly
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
    void Recognise(Member& newcomer);      // finds his household and the numbers that he had before
    void Dismiss(Member& player);          // gives him some seconds to leave by himself
    bool HaveVotedOut(int player) const;   // whether most of the other households say so
    void Bar(int player, bool isCertain);  // for a player who was voted out: see IsBarred
    int PlayersAt(uint32_t address) const;
    void Chat(Member& from, WireReader& message);
    void Refuse(Member& member, int code, std::string_view text);

    Member* Find(int number) const;
    Receivers ReadReceivers(WireReader& message) const;
    void Send(const Member& from, const Receivers& receivers, const WireWriter& message, bool reliable);
    void SendToAll(const WireWriter& message, const Member* except = nullptr, bool reliable = true);
    // Number of the player who controls the view. A player who has seen only so many changes of owners may not know the
    // newest one yet: for him it is the controller before it.
    int ControllerOf(int view, uint64_t changesSeen = UINT64_MAX) const;
    uint8_t FlagsOf(const Member& sender, int view, uint64_t changesSeen) const;

    // --- What the room's rights say ---
    bool IsManager(int view) const;
    bool IsAway(int player) const;
    static bool HasPlaced(const Member& member, const View& view);  // also under a former number
    bool MayPassOn(const Member& from, int id, const View& view, int owner) const;
    bool MayWrite(const Member& from, const engine::Value& property, const engine::ValueTable& changes) const;
    // Whether the player enters himself as the owner of a thing although he has another one of its kind.
    bool TakesSeveral(const Member& from, const engine::ValueTable& changes) const;
    // The properties, with a ping that is at least as long as the measured one.
    engine::ValueTable WithTruePing(const Member& player, engine::ValueTable properties) const;
    // Whether the property is a setting of the room or named in its rights. All others share the guests' part of the
    // table.
    bool IsOfRoom(const engine::Value& property) const;
    bool IsRemoval(std::string_view method, WireReader arguments) const;
    // Whether the player may take or remove one more thing of another one now. If not, he is told.
    bool MayTakeMore(Member& from);

    // Stores a message for players who join later. If the sender's address has used up its share, he is told, and the
    // answer is false.
    bool Keep(Member& from, KeptMessages::Kind kind, int view, const Bytes& content, std::string latest = {},
              uint8_t rights = 0);
    // The view that this player wants to change, which is added if it belongs to a scene. Null if there is none, or if
    // his address has used up its share.
    View* Note(const Member& from, int view);
    void RemoveView(int view);
    template <class T> T Setting(protocol::RoomKey key) const { return properties.Get<T>(uint8_t(key)); }
    // Makes the changes, unless an expected value has changed or the table would grow too large: then the sender is
    // told.
    bool Apply(Member& from, engine::ValueTable& properties, int mostBytes, const engine::ValueTable& changes,
               const engine::ValueTable& expected);

    RoomHost& host;
    const std::string name;
    const uint64_t id;
    const std::string openedBy;  // key of the player who opened the room
    const engine::RoomRights rights;
    std::vector<std::pair<std::string, std::string>> ofOwners;  // entries of rights.ofHost that engine::OfOwner made
    engine::ValueTable properties;
    PropertyShares propertyShares;
    WireWriter out;        // the message that is being passed on
    uint64_t request = 0;  // number of the request that is being answered; 0: it has none

    std::vector<Member*> members;  // by number
    int lastNumber = 0;
    int hostNumber = 0;

    FairShare said;                                  // bytes that came in the present tenth of a second
    double momentEnds = 0;                           // when that ends
    double measuredAt = 0;                           // when saysPerSecond of the members was measured
    std::unordered_map<uint32_t, Budget> newcomers;  // by address
    struct Barrier {
        int most;  // number of players from the address who may be in the room
        double until;
        bool isCertain;  // also bars the player who opened the room
    };
    std::unordered_map<uint32_t, Barrier> barriers;  // by address
    struct Leaver {
        int number;
        uint32_t address;
        double leftAt;
    };
    std::unordered_map<uint32_t, int> households;  // by address
    std::deque<Leaver> leavers;                    // kept for a minute: a vote may end after its target has left
    // Keys of players who have left, by their numbers: of those who have things here, and of the one who opened the
    // room.
    std::map<int, std::string> keys;
    KeptMessages kept;
    FairShare objects;
    std::unordered_map<int, View> views;
    uint64_t changes = 0;  // counts how often any view has changed its owner
};

}  // namespace room_server
