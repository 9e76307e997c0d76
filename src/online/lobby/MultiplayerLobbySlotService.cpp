#include "online/lobby/MultiplayerLobbySlotService.h"

#include <algorithm>

#include "core/Format.h"
#include "engine/base/Log.h"
#include "engine/net/RealtimeClient.h"
#include "online/lobby/MultiplayerLobbyConstants.h"
#include "online/lobby/MultiplayerLobbyPlayerPropertyUtility.h"

namespace game::TarnwickOnline {

using Keys = MultiplayerLobbyConstants;

Transform* LobbyPlayerSpawnPoints::Get(int index) const {
    const Ref<Transform> points[]{_host, _player02, _player03, _player04, _player05};
    if (index >= 0 && index < int(std::size(points))) return points[index].Get();
    Log::Error(Format("Unsupported lobby player index: {0}", index));
    return nullptr;
}

float MultiplayerLobbyPlayerNamePlateConfig::GetOffsetY(int slot) const {
    const float offsets[]{_hostOffsetY, _player02OffsetY, _player03OffsetY, _player04OffsetY, _player05OffsetY};
    return slot >= 0 && slot < int(std::size(offsets)) ? offsets[slot] : 0;
}

void MultiplayerLobbySlotService::EnsureSlotsAssigned() const {
    if (!Realtime().InRoom() || !Realtime().IsHost()) return;
    std::set<int> used;
    std::vector<Player*> without;
    for (Player* player : Realtime().CurrentRoom()->Players()) {
        const auto slot = TryGetPlayerSlot(*player);
        if (!slot || !used.insert(*slot).second) without.push_back(player);
    }
    for (Player* player : without) {
        const int slot = GetFirstAvailableSlot(used);
        if (slot == Keys::InvalidLobbySlot) return Log::Warning("No free multiplayer lobby slots are available.");
        AssignSlot(*player, slot);
        used.insert(slot);
    }
}

void MultiplayerLobbySlotService::AssignSlot(Player& player, int slot) { player.Set(Keys::LobbySlotPropertyKey, slot); }

int MultiplayerLobbySlotService::GetFirstAvailableSlot(const std::set<int>& used) const {
    for (int slot = 0; slot < std::min(_maxRoomPlayers, Keys::MaxSupportedLobbySlots); ++slot)
        if (!used.contains(slot)) return slot;
    return Keys::InvalidLobbySlot;
}

std::optional<int> MultiplayerLobbySlotService::TryGetPlayerSlot(const Player& player) const {
    return MultiplayerLobbyPlayerPropertyUtility::TryGetPlayerSlot(player, _maxRoomPlayers);
}

Quaternion MultiplayerLobbySlotService::GetSpawnRotation() const {
    return Quaternion::Euler(_hostPreviewRotationOffset);
}

std::optional<Pose> MultiplayerLobbySlotService::TryGetPlayerSpawnPose(int slot) const {
    const Transform* point = GetPlayerSpawnPoint(slot);
    if (!point) return {};
    return Pose{point->Position(), GetSpawnRotation()};
}

}  // namespace game::TarnwickOnline
