#pragma once

#include <span>

namespace room_server {

// All limits of the server. Normal play never reaches the defaults, and with them a machine with little memory can
// stand on the open internet. A pair "…PerSecond" and "…AtOnce" means: after a pause so many at once, then so many a
// second.
//
// Many players can share one address, such as a family or a school. What several addresses have to share is divided by
// FairShare.
struct Limits {
    // --- For one client. Messages beyond these limits wait. ---
    int messagesPerSecond = 20000;  // one call for each object and frame is normal play
    int bytesPerSecond = 256 << 10;
    int textsPerSecond = 5;  // in the chat
    int textsAtOnce = 20;

    // --- For one address, on each port ---
    int connectionsPerAddress = 200;
    int busyClientsPerAddress = 3;  // all clients of the address together may send as much as this many clients
    int newcomersAtOnce = 30;       // players who enter one room; the others wait
    int newcomersPerSecond = 1;
    int userIdSeconds = 120;  // after a user has left, nobody else can take his id for so long
    int userIdsKept = 1000;   // how many such ids are remembered
    int roomsPerUser = 5;
    int roomsPerAddress = 30;
    int objectsPerSecond = 100;  // every device of the room has to build them
    int objectsAtOnce = 5000;    // as many as one address can have in a room: a plot is restored at once
    int takenPerSecond = 10;     // things of other players that are taken or removed; no limit for the host
    int takenAtOnce = 100;

    // --- For one room ---
    int roomBytesPerSecond = 512 << 10;  // from all players; one address may send half of what the others leave
    int storedBytes = 8 << 20;           // messages that each player who joins later has to load
    int objects = 20000;
    int propertyBytes = 32 << 10;       // properties of the room; guests together may fill half of it
    int playerPropertyBytes = 8 << 10;  // properties of each player
    int properties = 1000;              // number of the properties of the room, and of each player
    int lobbyKeys = 64;                 // number of the properties that the lobby shows
    int lobbyBytes = 2 << 10;           // size of these

    int lobbyBytesPerSecond = 32 << 10;  // changes of the list of rooms, sent to each visitor of the lobby

    // --- For the whole server ---
    int allStoredBytes = 64 << 20;  // memory for messages that all rooms keep for players who join later
    int unreadBytes = 48 << 20;     // messages that wait for clients which read slowly
    int logLinesPerMinute = 60;     // about clients; each address causes a tenth of them at most
};

// A limit as an option of the program.
struct LimitOption {
    const char* name;
    int Limits::*limit;
    const char* meaning;
};
std::span<const LimitOption> LimitOptions();

}  // namespace room_server
