#pragma once

#include <functional>

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/net/RealtimeListener.h"
#include "online/session/MatchState.h"
#include "online/session/bl_RealtimeHelper.h"

namespace game::TarnwickOnline {

// The clock of a match. The host starts it, and the room's properties tell the others since when it runs. It does not
// end rounds: a round ends when somebody reaches the goal of the mode.
class bl_MatchTimeManager : public game::Singleton<bl_MatchTimeManager, bl_RealtimeHelper>, public RealtimeListener {
public:
    enum class RoundFinishCause { TimeUp, GameModeLogic, GameFinish };
    struct NewRoundOptions {
        bool KeepData = false;  // kills and scores stay
        bool RespawnPlayer = true;
    };

    int RoundDuration = 0;                                      // seconds
    std::function<void(RoundFinishCause)> finishRoundCallback;  // if set, called in place of ending the round

    RoomTimeState TimeState() const { return state; }
    static bool HaveTimeStarted();
    float CurrentTime() const;  // seconds since the round began
    bool IsTimeUp() const { return timeIsUp; }

    // The host's state is kept in the room's properties, where the other devices read it.
    void SetTimeState(RoomTimeState newState);
    void InitAfterWaiting();  // called when enough players have come
    void RestartTime();
    // Ends the round on this device at once. No message is needed, as every device sees that the goal is reached.
    void FinishRound(RoundFinishCause cause);
    void StartNewRound(const NewRoundOptions& options);

    void Start() override;
    void OnRoomProperties(const ValueTable& changed) override;
    void OnHostSwitched(Player& host) override;

    static MethodTable Methods();

private:
    void Init();
    Routine CountDownToStart();
    void Begin();
    void ReadRoom();
    void Enter(RoomTimeState newState);
    void RpcStartTime(RoomTimeState after);
    Routine FinalCountdown();
    void FinishGame();

    RoomTimeState state = RoomTimeState::None;
    double startedAt = 0;  // server time
    bool timeIsUp = false;
    RoutineHandle countDown;
};

}  // namespace game::TarnwickOnline
