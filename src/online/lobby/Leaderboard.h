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

// A row of the board.
class LeaderboardItem : public Component {
public:
    struct LeaderboardItemInfo {
        int Rank = 0;
        std::string Nickname;  // as it may stand in a text with markup
        int Kills = 0, Deaths = 0;
        int Player = 0;  // his number; 0 for a bot
    };

    Ref<Text> _rankLabel, _nicknameLabel, _killsLabel, _deathsLabel;
    std::vector<Ref<Image>> _labelHolders;
    Ref<Image> _background;

    void Set(const LeaderboardItemInfo& itemInfo);
    void SetBackgroundColor(Color color);
    void SetLabelHoldersColor(Color color);

    void Start() override { GetComponent<Button>()->OnClick.Add(*this, &LeaderboardItem::Tap); }

private:
    void Tap();  // what can be done about this player

    int player = 0;
};

// Who has killed how many. Where teams fight, also the end of their round: who has won, and the way into the next one.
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
    Ref<GameObject> _teamRestartButtonDefault, _teamRestartButtonWait;  // its two looks
    Ref<Text> _teamFinishTitle;
    Ref<Image> _menuTimer;
    Ref<GameObject> _teamsRestartLoader;  // until the teams can be chosen

    bool Opened() const;
    bool IsFinished() const;  // the end of a round, which only a new one closes
    void Show();
    void Hide();
    void ShowFinish();
    void TeamRestart();
    static void GoToMenu(const std::string& why = {});
    void HideLoaderPopup();
    // From the end of a round until the player has chosen his next team nothing else is on the screen.
    static void CoverPlayScreen();

    // By team, who has most kills first.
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
    int awaited = 0;  // the number of the player who can go on: the host, and once he has chosen, the own one
};

}  // namespace game::TarnwickOnline
