#pragma once

// No scene of the game has any of these components.

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "online/session/friends/bl_FriendList.h"
#include "online/session/hud/UIListHandler.h"

namespace game::TarnwickOnline {

// Shows the friends, those who are online first.
class bl_FriendListUI : public Component {
public:
    UIListHandler rows;
    Ref<Text> logText;  // why a friend could not be added

    void Start() override;

private:
    void UpdateFriendList(std::vector<FriendInfo> friends);
    void ShowMessage(const std::string& text) { logText->SetText(text); }
};

// One line of the friend list.
class bl_FriendInfo : public Component {
public:
    Ref<Text> NameText, StatusText;
    Ref<Image> StatusImage;
    Ref<Button> JoinButton;  // shown while the friend is in a room
    Color OnlineColor, OffLineColor;
    std::string OnlineText = "ONLINE", OffLineText = "OFFLINE";

    void SetFriendData(const FriendInfo& info);
    void Join();
    void Remove();

private:
    std::string name, roomName;
};

}  // namespace game::TarnwickOnline
