#pragma once

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/net/RealtimeRecords.h"
#include "online/session/match/ScoredMode.h"
#include "online/session/match/bl_FlagPoint.h"

namespace game::TarnwickOnline {

// Capture the flag: each team has a flag, and brings home that of the other team. Keeps the flags the same on all
// devices.
class bl_CaptureOfFlag : public game::Singleton<bl_CaptureOfFlag, TeamScoredMode> {
public:
    enum class Command { StateChanged, Dropped, Returned, FullState };

    int scorePerCapture = 500, scorePerRecover = 100;
    float captureAreaRange = 3;              // metres between the two flags
    Event<> onPickUp, onCapture, onRecover;  // raised when this device's player does it
    Ref<GameObject> Content;                 // holds both flags; only shown while this mode is played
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
