#pragma once

#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeListener.h"
#include "online/lobby/MultiplayerLobbyPlayerPreview.h"

namespace game::TarnwickOnline {

// The avatar of a player on the lobby's stage, which all players see. It stands in the player's slot and wears his
// skins.
class MultiplayerLobbyNetworkPlayer : public NetworkComponent, public RealtimeListener, public NetworkInstantiated {
public:
    Ref<MultiplayerLobbyPlayerPreview> _preview;

    Player* Owner() const;  // null if the player has left
    void Refresh();

    void Start() override;
    void OnNetworkInstantiated(NetworkView&) override { Refresh(); }
    void OnPlayerProperties(Player& player, const ValueTable& changed) override;

private:
    // The player's skins when the avatar was made, or an empty table.
    ValueTable SpawnSkins() const;
};

}  // namespace game::TarnwickOnline
