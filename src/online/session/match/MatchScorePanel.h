#pragma once

#include <string>

#include "core/Singleton.h"
#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

enum class RoomUILayers;

// Shows at the top of the screen how a match stands: who leads it, or the points of both teams.
class MatchScorePanel : public Singleton<MatchScorePanel> {
public:
    Ref<GameObject> leader, teams;
    Ref<Text> ScoreText;  // of the leader
    Ref<Text> Team1ScoreText, Team2ScoreText;

    void ShowLeader(const std::string& name);  // empty: nobody leads
    void SetScores(int team1, int team2);

    void Wake() override;

private:
    void OnMaskChanged(RoomUILayers shown);
};

}  // namespace game::TarnwickOnline
