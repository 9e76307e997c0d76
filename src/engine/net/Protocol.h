#pragma once

#include <cstdint>

// What clients and the room server say to each other. A packet holds one or more messages, each with its length in
// front; a message starts with its kind. Packets from the server begin with its time. Both sides also use the stages'
// own connections: the front (name server, lobby) and the rooms.
namespace engine::protocol {

constexpr uint32_t version = 3;  // told when connecting; other versions are turned away

enum Channel : uint8_t { Reliable, Unreliable, Channels };

// Told when the server closes a connection on purpose.
constexpr uint32_t closedByServer = 1;
constexpr uint32_t tooManyConnections = 2;  // because its address has too many
constexpr uint32_t votedOut = 3;            // of the room, or somebody from its address was

constexpr int longestMessage = 256 * 1024;  // bytes
constexpr int unreliablePacket = 1100;      // bytes that surely fit one datagram
constexpr int longestName = 128;            // bytes of a user id, a room's or channel's name, an application id
constexpr int mostListed = 512;             // names in one request
constexpr int mostCallValues = 4096;        // in the arguments of a call, with those in lists
constexpr int longestText = 4 * 1024;       // bytes of the chat
constexpr int viewsPerObject = 256;         // of what is instantiated at once
constexpr int mostFormerNumbers = 100;      // of one player that are told

// Ids of views: up to here they are fixed in the scenes, then each player has as many of his own.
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
    Rooms,      // more to come, then a frame each: name, removed, players, capacity, has a password, properties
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
    NoteOwner,         // view, owner, controller: as the host wrote them on his own device
    ForgetCalls,       //
    RoomProperties,    // changes, expected values, perhaps a number for the answer
    PlayerProperties,  // player, changes, expected values
    SetHost,           // player
    Remove,            // player, perhaps that he was voted out: he may have left, and must not come back soon
    Chat,              // text
};

enum class FromRoom : uint8_t {
    Refused,           // code, text, the request's number if it had one
    Present,           // as in PlayerEntered: each player, before Entered
    Entered,           // own number, host, changes so far, name, room properties
    Pong,              // the double of the ping, bytes a second that the client may say from now on
    PlayerEntered,     // number, user id, properties, household, count, former numbers: see Player
    PlayerLeft,        // number, host from now on
    HostSwitched,      // player
    Event,             // code, sender, value
    Call,              // flags, of a replay: server time, view, sender, method, arguments
    Stream,            // sender, sent time, view, frames
    Instantiated,      // creator, then as in ToRoom
    Destroyed,         // count, views
    DestroyedOf,       // player
    Owned,             // view, owner, owner before, who asked, number of this change
    OwnFailed,         // view
    RoomProperties,    // changes, for who asked for them the request's number if it had one
    PlayerProperties,  // player, who wrote them, changes
    Chat,              // sender, text
};

// The receivers of calls and events: a group with options; listed players follow it, then what a call that is stored
// alone is about.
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

// How an object is instantiated. What is fixed only its controller and the host pass on.
enum Placing : uint8_t { ForRoom = 1, Fixed = 2 };

// The flags of calls.
enum Flags : uint8_t { FromHost = 1, FromOwner = 2, Replayed = 4 };

// Properties of a room that the service itself reads.
enum RoomKey : uint8_t { Capacity = 1, Open = 2, Visible = 3, LobbyKeys = 4 };

}  // namespace engine::protocol
