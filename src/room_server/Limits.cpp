#include "room_server/Limits.h"

namespace room_server {

std::span<const LimitOption> LimitOptions() {
    static constexpr LimitOption options[] = {
        {"messages", &Limits::messagesPerSecond, "messages a second from a client"},
        {"bytes", &Limits::bytesPerSecond, "bytes a second from a client"},
        {"connections", &Limits::connectionsPerAddress, "connections from one address"},
        {"busy-clients", &Limits::busyClientsPerAddress, "clients at one address that may send that much at once"},
        {"texts", &Limits::textsPerSecond, "texts a second that a player says in the chat"},
        {"texts-at-once", &Limits::textsAtOnce, "the same after a quiet time"},
        {"newcomers", &Limits::newcomersPerSecond, "newcomers a second from one address to a room"},
        {"newcomers-at-once", &Limits::newcomersAtOnce, "the same after a quiet time"},
        {"id-seconds", &Limits::userIdSeconds, "seconds for which the id of a user who left stays his"},
        {"ids", &Limits::userIdsKept, "such ids for each address"},
        {"user-rooms", &Limits::roomsPerUser, "rooms made by one user"},
        {"address-rooms", &Limits::roomsPerAddress, "rooms made from one address"},
        {"new-objects", &Limits::objectsPerSecond, "new objects a second from one address"},
        {"new-objects-at-once", &Limits::objectsAtOnce, "new objects from one address after a quiet time"},
        {"taken", &Limits::takenPerSecond, "things of others a second that one address takes or removes"},
        {"taken-at-once", &Limits::takenAtOnce, "the same after a quiet time"},
        {"room-bytes", &Limits::roomBytesPerSecond, "bytes a second that are said in a room"},
        {"room-stored", &Limits::storedBytes, "bytes that a room keeps for later joiners"},
        {"room-objects", &Limits::objects, "objects in a room"},
        {"room-properties", &Limits::propertyBytes, "bytes of the properties of a room"},
        {"player-properties", &Limits::playerPropertyBytes, "bytes of the properties of a player"},
        {"properties", &Limits::properties, "number of the properties of a room or a player"},
        {"lobby-keys", &Limits::lobbyKeys, "properties of a room that the lobby shows"},
        {"lobby-bytes", &Limits::lobbyBytes, "their bytes"},
        {"lobby-changes", &Limits::lobbyBytesPerSecond, "bytes a second of changes that the lobby tells of its rooms"},
        {"stored", &Limits::allStoredBytes, "bytes that all rooms keep for later joiners"},
        {"unread", &Limits::unreadBytes, "bytes that wait for clients which read slowly"},
        {"log-lines", &Limits::logLinesPerMinute, "lines a minute in the log about clients"},
    };
    return options;
}

}  // namespace room_server
