#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/Singleton.h"
#include "core/TeamType.h"
#include "engine/base/Routine.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "online/session/Team.h"

namespace engine {
class Player;
}

namespace game::TarnwickOnline {

// A row of the leaderboard.
class LeaderboardItem : public Component {
public:
    struct LeaderboardItemInfo {
        int Rank = 0;
        std::string Nickname;  // safe for a text with markup
        int Kills = 0, Deaths = 0;
        int Player = 0;  // number of the player; 0 for a bot
    };

    Ref<Text> _rankLabel, _nicknameLabel, _killsLabel, _deathsLabel;
    std::vector<Ref<Image>> _labelHolders;
    Ref<Image> _background;

    void Set(const LeaderboardItemInfo& itemInfo);
    void SetBackgroundColor(Color color);
    void SetLabelHoldersColor(Color color);

    void Start() override { GetComponent<Button>()->OnClick.Add(*this, &LeaderboardItem::Tap); }

private:
    void Tap();  // opens the menu for this player, such as a vote to remove him

    int player = 0;
};

// Shows the kills and deaths of all players. Where teams fight, it also shows the end of a round: which team has won,
// and the button for the next round.
class Leaderboard : public Singleton<Leaderboard> {
public:
    using Item = LeaderboardItem::LeaderboardItemInfo;

    struct TeamsRootPreset {
        Ref<GameObject> ItemsRoot;
        Ref<Image> Header, KillsHolder;
        Ref<Text> KillsLabel;
    };

    Ref<GameObject> _defaultWindow, _teamsWindow;
    Ref<GameObject> _defaultItemsRoot;
    TeamsRootPreset _teamsAlphaRoot, _teamsDeltaRoot;
    Ref<GameObject> itemTemplate;
    Ref<Button> _teamCloseButton, _teamRestartButton, _teamFinishButton;
    Ref<GameObject> _teamRestartButtonDefault, _teamRestartButtonWait;  // the two texts of _teamRestartButton
    Ref<Text> _teamFinishTitle;
    Ref<Image> _menuTimer;
    Ref<GameObject> _teamsRestartLoader;  // shown until the teams can be chosen

    bool Opened() const;
    bool IsFinished() const;  // whether the board shows the end of a round, which only the next round closes
    void Show();
    void Hide();
    void ShowFinish();
    void TeamRestart();
    static void GoToMenu(const std::string& why = {});
    void HideLoaderPopup();
    // Hides the play screen from the end of a round until the player has chosen his next team. Call it when either
    // changes.
    static void CoverPlayScreen();

    // The rows of each team, most kills first.
    static std::map<TeamType, std::vector<Item>> GetLeaderboardInfos();

    void Update() override;

private:
    void LoadItems();
    void LoadTeam(const TeamsRootPreset& team, const std::vector<Item>& rows, int kills, Team wears);
    void Fill(GameObject& root, const std::vector<Item>& rows) const;
    void Close();
    void ShowResult();
    void WaitForHost();
    static std::string FinishTitle();

    double nextRefresh = 0;
    // Number of the player whose decision the board waits for: the host, or this device's player once the host has
    // chosen his team.
    int awaited = 0;
};

}  // namespace game::TarnwickOnline
