#pragma once

#include "engine/net/RealtimeRecords.h"

namespace engine {

class NetworkView;
class Player;

// Receives the reports of a realtime client. A component that derives from this hears the game's own client while it is
// enabled; for other clients and listeners there is RealtimeClient::AddListener.
class RealtimeListener {
public:
    virtual ~RealtimeListener() = default;

    // --- Connection ---
    virtual void OnConnectedToMaster() {}  // also each time after a room
    virtual void OnDisconnected(DisconnectCause) {}
    virtual void OnRegions(const std::vector<Region>&) {}        // the name server's list
    virtual void OnRegionsPinged(const std::vector<Region>&) {}  // the answer to PingRegions

    // --- Lobby ---
    virtual void OnJoinedLobby() {}
    virtual void OnLeftLobby() {}
    virtual void OnRoomList(const std::vector<RoomInfo>&) {}  // all rooms after joining, then what changed
    virtual void OnFriends(const std::vector<FriendInfo>&) {}

    // --- Coming and going ---
    virtual void OnCreatedRoom() {}  // before OnJoinedRoom
    virtual void OnCreateRoomFailed(int /*code*/, const std::string& /*text*/) {}
    virtual void OnJoinedRoom() {}
    virtual void OnJoinRoomFailed(int /*code*/, const std::string& /*text*/) {}
    virtual void OnLeftRoom() {}
    virtual void OnPlayerEntered(Player&) {}
    virtual void OnHostSwitched(Player& /*host*/) {}
    virtual void OnPlayerLeft(Player&) {}  // no longer in Room::Players, but still readable

    // --- In the room ---
    virtual void OnRoomProperties(const ValueTable& /*changed*/) {}
    virtual void OnPlayerProperties(Player&, const ValueTable& /*changed*/) {}
    virtual void OnOwnershipAsked(NetworkView&, Player& /*by*/) {}  // another player takes an object from this device
    virtual void OnOwnershipPassed(NetworkView&, int /*previousOwner*/) {}
    virtual void OnOwnershipFailed(int /*view*/) {}  // the object that this device asked for is gone or refused
    virtual void OnRefused(int /*code*/, const std::string& /*text*/) {}  // also for a login, before OnDisconnected
};

}  // namespace engine
