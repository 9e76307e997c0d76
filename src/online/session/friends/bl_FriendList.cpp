#include "online/session/friends/bl_FriendList.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/data/Preferences.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/PropertiesKeys.h"

namespace game::TarnwickOnline {

// The stored text has this letter between the names; without friends it is this word.
static constexpr char splitChar = '/';
static constexpr const char* nobody = "Null";

static std::string SaveKey() {
    return PropertiesKeys::GetUniqueKeyForPlayer("zarvek.friends", Realtime().Me().Nickname());
}

void bl_FriendList::StartFriendsUpdate() {
    if (!Realtime().IsOnMaster() || Realtime().Me().Nickname().empty()) return;
    friendsNames.clear();
    std::string stored = Preferences().GetText(SaveKey(), nobody) + splitChar;
    for (size_t end = 0; (end = stored.find(splitChar)) != stored.npos; stored.erase(0, end + 1))
        if (const std::string name = stored.substr(0, end); !name.empty() && name != nobody)
            friendsNames.push_back(name);
    updates.Stop();
    updates = StartRoutine(UpdateList());
}

Routine bl_FriendList::UpdateList() {
    for (;;) {
        Ask();
        co_await Seconds(1);
    }
}

void bl_FriendList::Ask() const {
    if (!friendsNames.empty() && Realtime().InLobby()) Realtime().FindFriends(friendsNames);
}

void bl_FriendList::SaveFriends() const {
    std::string joined;
    for (const std::string& name : friendsNames) joined += (joined.empty() ? "" : std::string(1, splitChar)) + name;
    Preferences().SetText(SaveKey(), joined.empty() ? nobody : joined);
}

void bl_FriendList::AddFriend(const std::string& name) {
    if (name.empty()) return;
    if (IsPlayerFriend(name)) return OnMessage("Already has added this friend.");
    if (!CanAddMoreFriends()) return OnMessage("Max friends reached!");
    if (name == Realtime().Me().Nickname()) return OnMessage("You can't add yourself.");
    if (name == nobody || name.find(splitChar) != name.npos) return OnMessage("Nobody can have this name.");
    friendsNames.push_back(name);
    SaveFriends();
    Ask();
}

void bl_FriendList::RemoveFriend(const std::string& name) {
    if (std::erase(friendsNames, name) == 0) return Log::Info("This user doesn't exist");
    std::erase_if(friendList, [&](const FriendInfo& each) { return each.userId == name; });
    SaveFriends();
    OnUpdated(friendList);
    Ask();
}

bool bl_FriendList::IsPlayerFriend(const std::string& name) const { return std::ranges::count(friendsNames, name) > 0; }

void bl_FriendList::OnFriends(const std::vector<FriendInfo>& friends) {
    friendList = friends;
    OnUpdated(friendList);
}

}  // namespace game::TarnwickOnline
