#pragma once

#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeListener.h"
#include "online/lobby/MultiplayerLobbyPlayerPreview.h"

namespace game::TarnwickOnline {

// The avatar of a player in the lobby, which all see: he stands in his place and looks as he has chosen.
class MultiplayerLobbyNetworkPlayer : public NetworkComponent, public RealtimeListener, public NetworkInstantiated {
public:
    Ref<MultiplayerLobbyPlayerPreview> _preview;

    Player* Owner() const;  // null: he is gone
    void Refresh();

    void Start() override;
    void OnNetworkInstantiated(NetworkView&) override { Refresh(); }
    void OnPlayerProperties(Player& player, const ValueTable& changed) override;

private:
    // What the avatar was made with: the player's place and his skins.
    ValueTable SpawnSkins() const;
};

}  // namespace game::TarnwickOnline
