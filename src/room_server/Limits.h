#pragma once

#include <span>

namespace room_server {

// All that the server grants, in one place. The defaults leave room for the liveliest play and let a machine with
// little memory stand on the open internet.
//
// An address is often shared, by a family or a school. What many addresses draw on is shared out by FairShare.
struct Limits {
    // One client. What comes faster waits.
    int messagesPerSecond = 20000;  // a call per object and frame is normal play
    int bytesPerSecond = 256 << 10;
    int textsPerSecond = 5;  // of the chat
    int textsAtOnce = 20;

    // One address, on each port.
    int connectionsPerAddress = 200;
    int busyClientsPerAddress = 3;  // so many times the above
    int newcomersAtOnce = 30;       // that a room takes after a quiet time; the others wait
    int newcomersPerSecond = 1;
    int userIdSeconds = 120;  // for which the id of somebody who left stays his
    int userIdsKept = 1000;   // of such ids
    int roomsPerUser = 5;
    int roomsPerAddress = 30;
    int objectsPerSecond = 100;  // each is built on every device
    int objectsAtOnce = 2000;    // a plot that is restored
    int takenPerSecond = 10;     // things of others that it takes or has removed
    int takenAtOnce = 100;       // after a quiet time; the host any number

    // One room.
    int roomBytesPerSecond = 512 << 10;  // that its players hear; an address may say half of what the others leave
    int storedBytes = 8 << 20;           // for later joiners
    int objects = 20000;
    int propertyBytes = 32 << 10;       // of the room; guests together get half of it
    int playerPropertyBytes = 8 << 10;  // of each player
    int properties = 1000;
    int lobbyKeys = 64;
    int lobbyBytes = 2 << 10;  // that the lobby shows of a room

    int lobbyBytesPerSecond = 32 << 10;  // of changes that a visitor of the lobby is told

    // The whole server.
    int allStoredBytes = 64 << 20;
    int unreadBytes = 48 << 20;  // waiting for clients that read slowly
    int logLinesPerMinute = 60;  // about clients; a tenth of them about each address
};

// A limit as an option of the program.
struct LimitOption {
    const char* name;
    int Limits::*limit;
    const char* meaning;
};
std::span<const LimitOption> LimitOptions();

}  // namespace room_server
