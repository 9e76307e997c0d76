#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Value.h"

namespace engine {

// The address of the service, and the user that the client logs in as.
struct RealtimeSettings {
    std::string server;   // "host:port" of any room server; it names the regions
    std::string appId;    // rooms are seen only by clients with the same id
    std::string version;  // rooms are seen only by clients of the same version
    std::string userId;
    std::string key;     // secret by which servers recognise the user, each by its own digest; empty: new in each run
    std::string region;  // empty or unknown: the first one that the server names
    float keepAliveInBackground = 120;  // seconds that the connection outlives the last frame
};

enum class ClientState {
    Disconnected,
    ConnectingToNameServer,
    ConnectedToNameServer,
    ConnectingToMaster,
    ConnectedToMaster,
    EnteringRoom,
    InRoom,
    LeavingRoom,
    Disconnecting,
};
enum class ServerStage { None, NameServer, Master, Room };
enum class DisconnectCause {
    Server,  // the server closed it on purpose
    OwnWish,
    Other,     // lost, timed out or never reached
    VotedOut,  // the player, or somebody from his address, was voted out of the room
};

// The codes of failed and refused requests.
namespace RealtimeError {
enum : int {
    RoomNotFound = 32758,  // also for closed rooms
    RoomFull = 32765,
    RoomExists = 32766,
    WrongPassword = 1,
    ValueChanged = 2,  // an expected value was not there any more
    NotAllowed = 3,
    TooMuch = 4,  // beyond a limit of the server
    UserIdInUse = 5,
};
}  // namespace RealtimeError

struct Region {
    std::string code;
    std::string server;  // "host:port"
    int ping = -1;       // milliseconds; -1: not known
};

// Rights of the players of a room. The server enforces them; it knows nothing else about the game. Everything that is
// not named here is open to every player.
struct RoomRights {
    std::vector<Value> ofHost = {};  // properties of the room that only the host may write; see also OfOwner
    struct OfView {
        int view;
        std::vector<Value> properties;  // of the room; only the controller of the view may write them
    };
    std::vector<OfView> ofViews = {};
    // Ids of the views of managers and matches. Only their controller and the host can change the owner. Any player may
    // take them while their controller is away.
    struct Views {
        int first, last;
    };
    std::vector<Views> managers = {};
    std::vector<Value> away = {};           // properties of players; one of them is true while its player is away
    std::vector<std::string> removal = {};  // methods that remove things: the server limits how often they are called
};

struct RoomOptions {
    std::string name;
    int capacity = 0;  // up to 255 players; 0: no limit
    bool open = true;
    bool visible = true;  // listed in the lobby; a hidden room can still be joined by its name
    ValueTable properties = {};
    std::vector<Value> lobbyKeys = {};  // the properties that the lobby shows
    std::string password = {};          // asked of everyone who joins; empty: none
    // Without a value, the room gets RealtimeClient::rights.
    std::optional<RoomRights> rights = {};
};

// A room as the lobby lists it.
struct RoomInfo {
    std::string name;
    bool removed = false;  // gone from the list; the rest is empty
    int players = 0;
    int capacity = 0;
    bool hasPassword = false;  // JoinRoom asks for it, and only the server knows whether it is right
    ValueTable properties;     // all that the room shows in the lobby
};

struct FriendInfo {
    std::string userId;
    bool online = false;
    std::string room;  // empty outside a room
};

// A message that players get once, if they are in the room: later joiners never hear of it. RealtimeClient::Receive
// says who may send it.
struct RoomEvent {
    uint8_t code = 0;
    Value data;             // of any shape: receivers check it
    int sender = 0;         // actor number, vouched for by the server
    double serverTime = 0;  // when the server passed it on
};

}  // namespace engine
