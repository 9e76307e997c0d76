#pragma once

#include <array>
#include <optional>
#include <set>

#include "engine/base/Transform.h"
#include "engine/net/Player.h"

namespace game::TarnwickOnline {

// Where the players of a lobby stand: the host first, then the others by their slots.
struct LobbyPlayerSpawnPoints {
    Ref<Transform> _host, _player02, _player03, _player04, _player05;

    Transform* Host() const { return _host.Get(); }
    Transform* Get(int index) const;  // null, and an error, for an index that is no slot
};

// How much higher than usual the name plates float, so that none hides another. Metres, by slot.
struct MultiplayerLobbyPlayerNamePlateConfig {
    float _hostOffsetY = 0;
    float _player02OffsetY = 0.05f, _player03OffsetY = 0.05f;
    float _player04OffsetY = 0.1f, _player05OffsetY = 0.1f;

    float GetOffsetY(int slot) const;  // 0 for a number that is no slot
};

// Gives each player of a lobby a place on the stage: his slot, which only the host hands out and which he keeps until
// he leaves. Players beyond the fifth have none.
class MultiplayerLobbySlotService {
public:
    int _maxRoomPlayers = 5;
    LobbyPlayerSpawnPoints _playerSpawnPoints;
    MultiplayerLobbyPlayerNamePlateConfig _playerNamePlateConfig;
    Vector3 _hostPreviewRotationOffset{0, 180, 0};  // degrees; how everybody is turned

    // On the host's device: whoever has none gets the first free one, the oldest player first.
    void EnsureSlotsAssigned() const;
    static void AssignSlot(Player& player, int slot);
    int GetFirstAvailableSlot(const std::set<int>& used) const;  // -1: all are taken

    std::optional<int> TryGetPlayerSlot(const Player& player) const;
    Transform* GetPlayerSpawnPoint(int slot) const { return _playerSpawnPoints.Get(slot); }
    Quaternion GetSpawnRotation() const;
    std::optional<Pose> TryGetPlayerSpawnPose(int slot) const;
    float GetPlayerNamePlateOffsetY(int slot) const { return _playerNamePlateConfig.GetOffsetY(slot); }
};

}  // namespace game::TarnwickOnline
