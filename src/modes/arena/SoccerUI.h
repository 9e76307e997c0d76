#pragma once

#include "engine/base/Routine.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "modes/arena/SoccerMatchManager.h"

namespace game {

// Shows the score of a soccer match, the colour of the player's team, and at the end whether it has won.
class SoccerUI : public Component {
public:
    Ref<Text> _teamAScoreText, _teamBScoreText;
    Ref<Image> _scoreBackground;
    SpriteRef _backScoreLeft, _backScoreRight;  // pictures that mark the side of the player's team
    Ref<GameObject> _teamBlue, _teamRed;
    bool _teamAUsesBlue = true, _teamAUsesLeftBackground = true;
    Ref<GameObject> _winLosePanel;
    Ref<Image> _winLoseImage;
    SpriteRef _youWin, _youLose;

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    using SoccerTeam = SoccerGoal::SoccerTeam;

    void Bind(SoccerMatchManager* match);
    Routine WaitForMatch();
    Routine WatchTeam();
    void UpdateScore(int teamAScore, int teamBScore);
    void HideWinLose() { _winLosePanel->SetActive(false); }
    void OnMatchFinished(SoccerTeam) { ShowWinLose(); }
    void ShowTeam();
    void ShowWinLose();

    Ref<SoccerMatchManager> _matchManager;
    SoccerTeam _localTeam = SoccerTeam::TeamA;
};

}  // namespace game
