#pragma once

#include "core/FixedViews.h"
#include "core/Singleton.h"
#include "engine/ui/Text.h"
#include "modes/Match.h"

namespace game {

// The rounds of a team battle, and the panel with the remaining time and the kills of both teams. The player whose
// device runs the match, at first the host, begins each round by choosing a team.
class TeamKills : public Singleton<TeamKills, Match>, public Streamed {
public:
    enum class Phase { Choosing, Round, Over };
    static constexpr float ROUND_DURATION = 240;  // seconds

    struct KillsHolderPreset {
        Ref<Text> ValueLabel;
        Ref<GameObject> Outline;  // marks the team of the local player
    };
    KillsHolderPreset _alphaTeamKills, _deltaTeamKills;
    Ref<Text> _timerLabel;
    Ref<GameObject> panel;

    // For the device that runs the match. Does nothing while a round is running.
    void BeginRound();
    void EndRound();
    void ChooseAgain();
    // Shows the panel, once the local player has chosen a team.
    void Show();
    void TellKills(int alphaKills, int deltaKills);

    void Start() override;
    void Update() override;
    void Stream(NetworkStream& stream) override;
    static MethodTable Methods();

protected:
    const Place& KeptAt() const override { return place; }
    void OnTimeUp() override;
    void OnTakenOver() override;
    void OnPhase() override;
    void OnActorAppeared(CombatActorBase& bot) override;
    bool Controls(const NetworkView& companion) const override;

private:
    static inline const Place place{FixedView::TeamKills, "TeamBattle.Phase", "TeamBattle.End", "TeamBattle.Counts"};

    void SetKillsHolders();
    void UpdateKills(int alphaKills, int deltaKills, const CallInfo& info);
    void OnRoundEnd();

    float _remainingTime = ROUND_DURATION;
};

}  // namespace game
