#pragma once

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/net/RealtimeRecords.h"
#include "online/session/match/ScoredMode.h"
#include "online/session/match/bl_FlagPoint.h"

namespace game::TarnwickOnline {

// Each team has a flag, and brings home that of the other. Keeps the flags the same on all devices.
class bl_CaptureOfFlag : public game::Singleton<bl_CaptureOfFlag, TeamScoredMode> {
public:
    enum class Command { StateChanged, Dropped, Returned, FullState };

    int scorePerCapture = 500, scorePerRecover = 100;
    float captureAreaRange = 3;              // metres between the two flags
    Event<> onPickUp, onCapture, onRecover;  // by the own player
    Ref<GameObject> Content;                 // with both flags; only shown while this is played
    Ref<bl_FlagPoint> Team1Flag, Team2Flag;

    bl_FlagPoint* GetFlag(Team team) const { return (team == Team::Team1 ? Team1Flag : Team2Flag).Get(); }

    void Wake() override;
    void Initialize() override;
    void LateUpdate() override;
    void OnOtherPlayerEnter(Player& newcomer) override;
    void OnHostSwitched(Player& host) override;

protected:
    GameModeSettings::GameMode Mode() const override { return GameModeSettings::GameMode::CTF; }
    void OnPlayed() override;

private:
    void OnNetworkMessage(const RoomEvent& event);
    void OnStateChanged(bl_FlagPoint& flag, const ValueTable& data, Player& sender);
    void TakeFullState(const ValueTable& data);
};

}  // namespace game::TarnwickOnline
