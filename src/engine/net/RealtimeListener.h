#pragma once

#include "engine/net/RealtimeRecords.h"

namespace engine {

class NetworkView;
class Player;

// Reports of the realtime service. A component that is one hears the game's client for as long as it is enabled;
// other clients and other listeners are joined with RealtimeClient::AddListener.
class RealtimeListener {
public:
    virtual ~RealtimeListener() = default;

    // --- Connection ---
    virtual void OnConnectedToMaster() {}  // also after every room that was left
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
    virtual void OnPlayerLeft(Player&) {}  // he is no longer listed; his record can still be read

    // --- In the room ---
    virtual void OnRoomProperties(const ValueTable& /*changed*/) {}
    virtual void OnPlayerProperties(Player&, const ValueTable& /*changed*/) {}
    virtual void OnOwnershipAsked(NetworkView&, Player& /*by*/) {}  // another player takes what was ours
    virtual void OnOwnershipPassed(NetworkView&, int /*previousOwner*/) {}
    virtual void OnOwnershipFailed(int /*view*/) {}  // the object that we asked for is gone or not to be had
    virtual void OnRefused(int /*code*/, const std::string& /*text*/) {}  // also a login, before the disconnection
};

}  // namespace engine
