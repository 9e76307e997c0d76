#pragma once

#include <array>
#include <optional>
#include <set>

#include "engine/base/Transform.h"
#include "engine/net/Player.h"

namespace game::TarnwickOnline {

// The places of a lobby's players on the stage: the host's first, then those of the others by their slots.
struct LobbyPlayerSpawnPoints {
    Ref<Transform> _host, _player02, _player03, _player04, _player05;

    Transform* Host() const { return _host.Get(); }
    Transform* Get(int index) const;  // null, with an error in the log, for an index that is no slot
};

// Metres by which the name plate of each slot floats above its usual height, so that none hides another.
struct MultiplayerLobbyPlayerNamePlateConfig {
    float _hostOffsetY = 0;
    float _player02OffsetY = 0.05f, _player03OffsetY = 0.05f;
    float _player04OffsetY = 0.1f, _player05OffsetY = 0.1f;

    float GetOffsetY(int slot) const;  // 0 for a number that is no slot
};

// Gives each player of a lobby a slot, which is his place on the stage. Only the host assigns slots, and a player keeps
// his until he leaves. Players beyond the fifth have none.
class MultiplayerLobbySlotService {
public:
    int _maxRoomPlayers = 5;
    LobbyPlayerSpawnPoints _playerSpawnPoints;
    MultiplayerLobbyPlayerNamePlateConfig _playerNamePlateConfig;
    Vector3 _hostPreviewRotationOffset{0, 180, 0};  // degrees; rotation of all players on the stage

    // On the host's device: gives each player without a slot the first free one, the oldest player first.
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
