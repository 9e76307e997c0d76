#include "online/session/friends/bl_FriendListUI.h"

#include <algorithm>

#include "core/Format.h"
#include "core/ShownName.h"
#include "engine/base/Log.h"
#include "online/session/NetCore.h"

namespace game::TarnwickOnline {

void bl_FriendListUI::Start() {
    const auto friends = bl_FriendList::Instance();
    if (!friends) return;
    friends->OnUpdated.Add(*this, &bl_FriendListUI::UpdateFriendList);
    friends->OnMessage.Add(*this, &bl_FriendListUI::ShowMessage);
}

void bl_FriendListUI::UpdateFriendList(std::vector<FriendInfo> friends) {
    std::ranges::stable_partition(friends, &FriendInfo::online);
    rows.Clear();
    rows.PoolList = false;
    for (const FriendInfo& each : friends) rows.InstatiateAndGet<bl_FriendInfo>().SetFriendData(each);
}

void bl_FriendInfo::SetFriendData(const FriendInfo& info) {
    name = info.userId;
    roomName = info.room;
    NameText->SetText(ShownName(name, "Player"));
    StatusText->SetText(Format("[{0}]", info.online ? OnlineText : OffLineText));
    StatusImage->color = info.online ? OnlineColor : OffLineColor;
    JoinButton->gameObject.SetActive(!roomName.empty());
}

void bl_FriendInfo::Join() {
    if (roomName.empty()) return Log::Info("This room doesn't exits more");
    if (NetCore* session = NetCore::Instance()) session->JoinRoom(roomName, {});
}

void bl_FriendInfo::Remove() {
    if (const auto friends = bl_FriendList::Instance()) friends->RemoveFriend(name);
}

}  // namespace game::TarnwickOnline
