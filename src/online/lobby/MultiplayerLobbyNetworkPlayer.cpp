#include "online/lobby/MultiplayerLobbyNetworkPlayer.h"

#include "engine/base/World.h"
#include "engine/net/RealtimeClient.h"
#include "online/lobby/MultiplayerLobbyConstants.h"
#include "online/lobby/MultiplayerLobbyManager.h"
#include "online/lobby/MultiplayerLobbySkinSelectionUtility.h"

namespace game::TarnwickOnline {

using Keys = MultiplayerLobbyConstants;
using Skins = MultiplayerLobbySkinSelectionUtility;

Player* MultiplayerLobbyNetworkPlayer::Owner() const {
    const Room* room = Realtime().CurrentRoom();
    return room ? room->Find(View().Owner()) : nullptr;
}

void MultiplayerLobbyNetworkPlayer::Start() {
    if (!MultiplayerLobbyManager::Instance()) return Destroy(gameObject);
    // Hides this avatar if the player already has an older one on the stage.
    for (const auto* other : FindComponents<MultiplayerLobbyNetworkPlayer>())
        if (other != this && other->View().Owner() == View().Owner() && other->View().Id() < View().Id())
            return gameObject.SetActive(false);
    Refresh();
}

ValueTable MultiplayerLobbyNetworkPlayer::SpawnSkins() const {
    const ValueList& data = View().InstantiationData();
    const auto skins = data.size() > 1 ? data[1].To<ValueTable>() : std::nullopt;
    return skins && Skins::HasSkinProperties(*skins) ? *skins : ValueTable();
}

void MultiplayerLobbyNetworkPlayer::Refresh() {
    const MultiplayerLobbyManager* lobby = MultiplayerLobbyManager::Instance();
    const Player* owner = Owner();
    if (!lobby || !owner) return;
    const auto slot = lobby->Slots().TryGetPlayerSlot(*owner);
    if (const auto place = slot ? lobby->Slots().TryGetPlayerSpawnPose(*slot) : std::nullopt) {
        transform.SetPose(place->position, place->rotation);
        _preview->ApplyNamePlateOffsetY(lobby->Slots().GetPlayerNamePlateOffsetY(*slot));
    }
    _preview->ApplyAppearance(*owner, SpawnSkins());
    _preview->ApplyLobbyPlayerInfo(*owner);
}

void MultiplayerLobbyNetworkPlayer::OnPlayerProperties(Player& player, const ValueTable& changed) {
    if (&player != Owner()) return;
    if (changed.Has(Keys::LobbySlotPropertyKey) || changed.Has(Keys::ReadyStatePlayerPropertyKey) ||
        changed.Has(Player::nicknameKey) || Skins::HasSkinProperties(changed))
        Refresh();
}

}  // namespace game::TarnwickOnline
