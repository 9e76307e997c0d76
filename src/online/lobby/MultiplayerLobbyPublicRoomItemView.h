#pragma once

#include <functional>

#include "boot/IMapButton.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "online/lobby/MultiplayerLobbyPublicRoomInfo.h"

namespace game::TarnwickOnline {

// A map that can be played with anybody. A tap enters a match there.
class MultiplayerLobbyPublicRoomItemView : public Component, public IMapButton {
public:
    using JoinAction = std::function<void(const MultiplayerLobbyPublicRoomInfo&)>;

    Ref<Button> _joinButton;
    Ref<Text> _roomNameLabel, _playerCountLabel;
    Ref<Image> _mapImage;

    void Set(const MultiplayerLobbyPublicRoomInfo& room, JoinAction onJoin);
    void OnJoinButtonClicked();

    std::string MapId() const override { return _roomInfo.MapId; }
    const std::string& RoomName() const { return _roomInfo.RoomName; }
    bool NeedToDownload() const override { return _needToDownload; }
    void SetNeedToDownload(bool value) override { _needToDownload = value; }

    void Wake() override { _joinButton->OnClick.Add(*this, &MultiplayerLobbyPublicRoomItemView::OnJoinButtonClicked); }

private:
    MultiplayerLobbyPublicRoomInfo _roomInfo;
    JoinAction _onJoin;
    bool _needToDownload = false;
};

}  // namespace game::TarnwickOnline
