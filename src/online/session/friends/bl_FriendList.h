#pragma once

// No scene of the game has this component.

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/net/RealtimeListener.h"

namespace game::TarnwickOnline {

// The player's friends by their names, saved on this device for each name that the player himself uses. While he is in
// the lobby, the server is asked every second which of them are online, and in which room.
class bl_FriendList : public Singleton<bl_FriendList>, public RealtimeListener {
public:
    static constexpr size_t MaxFriendsAdded = 25;

    Event<std::vector<FriendInfo>> OnUpdated;
    Event<std::string> OnMessage;  // why a friend could not be added

    void AddFriend(const std::string& name);
    void RemoveFriend(const std::string& name);
    bool IsPlayerFriend(const std::string& name) const;
    bool CanAddMoreFriends() const { return friendsNames.size() < MaxFriendsAdded; }
    size_t FriendsCount() const { return friendsNames.size(); }
    const std::vector<FriendInfo>& GetFriends() const { return friendList; }

    void OnJoinedLobby() override { StartFriendsUpdate(); }
    void OnLeftLobby() override { updates.Stop(); }
    void OnJoinedRoom() override { updates.Stop(); }
    void OnDisconnected(DisconnectCause) override { updates.Stop(); }
    void OnFriends(const std::vector<FriendInfo>& friends) override;
    void Start() override { StartFriendsUpdate(); }

private:
    void StartFriendsUpdate();
    Routine UpdateList();
    void Ask() const;
    void SaveFriends() const;

    std::vector<std::string> friendsNames;
    std::vector<FriendInfo> friendList;  // as the server last told it
    RoutineHandle updates;
};

}  // namespace game::TarnwickOnline
