#pragma once

#include <vector>

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "online/lobby/MultiplayerLobbyPublicRoomInfo.h"

namespace game::TarnwickOnline {

class MultiplayerLobbyManager;
class MultiplayerLobbyPublicRoomItemView;

// Shows the state of the lobby in its windows, and the maps that can be played with anybody.
class MultiplayerLobbySceneUi : public Component {
public:
    Ref<Button> _readyButton;
    Ref<GameObject> _readyCheckIcon;
    Ref<GameObject> _privateRoomIcon;
    Ref<GameObject> _connecting, _invitation;  // shown before and after the player has entered the room
    Ref<Text> _othersText;                     // names the players for whom the stage has no place
    Ref<Transform> _publicRoomsRoot;
    Ref<GameObject> _publicRoomItemPrefab;
    Ref<GameObject> _emptyPublicRoomsState;  // shown if there is no map to play

    void Bind(MultiplayerLobbyManager& manager);
    void RefreshRoomState(bool isInRoom, bool isReady);  // `isReady`: this device's player is
    void RefreshRoomPrivacy(bool isPrivate);
    // Each map keeps its button, so that no tap is lost.
    void RedrawPublicRooms(const std::vector<MultiplayerLobbyPublicRoomInfo>& rooms);

private:
    Ref<MultiplayerLobbyManager> _manager;
    std::vector<Ref<MultiplayerLobbyPublicRoomItemView>> _activeItems;
};

}  // namespace game::TarnwickOnline
