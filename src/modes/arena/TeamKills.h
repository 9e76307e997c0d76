#pragma once

#include "core/FixedViews.h"
#include "core/Singleton.h"
#include "engine/ui/Text.h"
#include "modes/Match.h"

namespace game {

// The rounds of a battle of two teams, with their time, and the panel that shows it beside the kills of both. The host
// begins a round by choosing his team; after it he begins the next one in the same way.
class TeamKills : public Singleton<TeamKills, Match>, public Streamed {
public:
    enum class Phase { Choosing, Round, Over };
    static constexpr float ROUND_DURATION = 240;  // seconds

    struct KillsHolderPreset {
        Ref<Text> ValueLabel;
        Ref<GameObject> Outline;  // round the own team
    };
    KillsHolderPreset _alphaTeamKills, _deltaTeamKills;
    Ref<Text> _timerLabel;
    Ref<GameObject> panel;

    // For who decides. A round that is on goes on.
    void BeginRound();
    void EndRound();
    void ChooseAgain();
    // The own player has chosen his team.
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

private:
    static inline const Place place{FixedView::TeamKills, "TeamBattle.Phase", "TeamBattle.End", "TeamBattle.Counts"};

    void SetKillsHolders();
    void UpdateKills(int alphaKills, int deltaKills);
    void OnRoundEnd();

    float _remainingTime = ROUND_DURATION;
};

}  // namespace game
