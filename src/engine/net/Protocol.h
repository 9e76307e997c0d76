#pragma once

#include <cstdint>

// Messages between clients and the room server. A packet holds one or more messages, each with its length in front; a
// message starts with its kind. Packets from the server begin with its time. A client is connected either to the front
// (name server and lobby) or to the port of its room.
namespace engine::protocol {

constexpr uint32_t version = 3;  // sent when connecting; the server refuses other versions

enum Channel : uint8_t { Reliable, Unreliable, Channels };

// Reasons that the server gives when it closes a connection.
constexpr uint32_t closedByServer = 1;
constexpr uint32_t tooManyConnections = 2;  // because its address has too many
constexpr uint32_t votedOut = 3;            // the player, or somebody from his address, was voted out of the room

constexpr int longestMessage = 256 * 1024;  // bytes
constexpr int unreliablePacket = 1100;      // bytes that surely fit one datagram
constexpr int longestName = 128;            // bytes of a user id, a room's or channel's name, an application id
constexpr int mostListed = 512;             // names in one request
constexpr int mostCallValues = 4096;        // in the arguments of a call, with those in lists
constexpr int longestText = 4 * 1024;       // bytes of the chat
constexpr int viewsPerObject = 256;         // in one object that is instantiated
constexpr int mostFormerNumbers = 100;      // earlier numbers of one player that others are told

// Ids of views: those below this number belong to objects of scenes; above it, each player has as many of his own.
constexpr int viewsPerPlayer = 100000;
constexpr int mostPlayerNumbers = INT32_MAX / viewsPerPlayer - 1;
constexpr bool IsOfScene(int view) { return view < viewsPerPlayer; }

enum class ToFront : uint8_t {
    AskRegions,   //
    Login,        // application, version, user id, key
    JoinLobby,    //
    LeaveLobby,   //
    FindFriends,  // count, user ids
    CreateRoom,   // name, password, capacity, open, visible, properties, lobby keys, rights
    JoinRoom,     // name, password
    Ping,         // double, sent back
};

enum class FromFront : uint8_t {
    Regions,   // count, (code, server)
    LoggedIn,  //
    Refused,   // code, text: of the login, the creation or the joining that was asked for last
    JoinedLobby,
    LeftLobby,
    Rooms,      // more follow, then a frame a room: name, removed, players, capacity, has a password, properties
    Friends,    // count, (user id, online, room)
    EnterRoom,  // port, ticket
    Pong,       // the double of the ping
};

enum class ToRoom : uint8_t {
    Enter,             // ticket, own properties
    Ping,              // double, sent back
    Event,             // receivers, code, value
    Call,              // receivers, changes seen, view, method, arguments
    Stream,            // sent time, view, frames
    Instantiate,       // first view, number of views, Placing, template, position, rotation, data
    Destroy,           // count, views
    DestroyOf,         // player
    Own,               // view, new owner
    Lock,              // view, on
    NoteOwner,         // view, owner, controller: as the host has set them on its device
    ForgetCalls,       //
    RoomProperties,    // changes, expected values, perhaps a number for the answer
    PlayerProperties,  // player, changes, expected values
    SetHost,           // player
    Remove,            // player, perhaps 1: voted out, so that he must stay away for a while; he may have left already
    Chat,              // text
};

enum class FromRoom : uint8_t {
    Refused,           // code, text, the request's number if it had one
    Present,           // as in PlayerEntered: each player, before Entered
    Entered,           // own number, host, changes so far, name, room properties
    Pong,              // the double of the ping, bytes a second that the client may send from now on
    PlayerEntered,     // number, user id, properties, household, count, former numbers: see Player
    PlayerLeft,        // number, host from now on
    HostSwitched,      // player
    Event,             // code, sender, value
    Call,              // flags, server time (only in a replay), view, sender, method, arguments
    Stream,            // sender, sent time, view, frames
    Instantiated,      // creator, then as in ToRoom
    Destroyed,         // count, views
    DestroyedOf,       // player
    Owned,             // view, owner, owner before, who asked, number of this change
    OwnFailed,         // view
    RoomProperties,    // changes; for the player who asked for them also his request's number, if it had one
    PlayerProperties,  // player, who wrote them, changes
    Chat,              // sender, text
};

// Receivers of calls and events: a group with options. After ToListed the players follow, after LatestOnly what the
// call is about (see Target::LatestOnly).
enum Receivers : uint8_t {
    ToAll = 0,
    ToOthers = 1,
    ToHost = 2,
    ToListed = 3,
    GroupMask = 3,
    ViaServer = 4,
    Buffered = 8,
    LatestOnly = 16,
};

// How an object is instantiated. Only its controller and the host can give a fixed one a new owner.
enum Placing : uint8_t { ForRoom = 1, Fixed = 2 };

// The flags of calls.
enum Flags : uint8_t { FromHost = 1, FromOwner = 2, Replayed = 4 };

// Properties of a room that the service itself reads. Players who ask for new rooms of the same kind at the same moment
// get one together; a room without a kind is shared with nobody.
enum RoomKey : uint8_t { Capacity = 1, Open = 2, Visible = 3, LobbyKeys = 4, Kind = 5 };

}  // namespace engine::protocol
