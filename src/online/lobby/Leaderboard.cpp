#include "online/lobby/Leaderboard.h"

#include <algorithm>
#include <utility>

#include "actors/CombatActorBase.h"
#include "core/ShownName.h"
#include "engine/base/Clock.h"
#include "engine/base/World.h"
#include "engine/net/RealtimeClient.h"
#include "modes/arena/TeamBattle.h"
#include "online/lobby/TeamSelector.h"
#include "online/session/NetCore.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "online/session/match/bl_ScoreboardPopUpMenu.h"
#include "player/DeathScreenMain.h"
#include "player/MainUIManager.h"
#include "player/ViewController.h"

namespace game::TarnwickOnline {

namespace {

using Item = Leaderboard::Item;

constexpr float rowShade = 0.55f;
constexpr double timeToGoOn = 20;  // seconds until a player who does not go on is sent back to the menu

Item ItemOf(const Player& player) {
    return {0, ShownName(player), bl_Extensions::GetKills(player), bl_Extensions::GetDeaths(player), player.Number()};
}

// The team of this device's player, also while he is dead.
TeamType OwnTeam() {
    const auto selector = TeamSelector::Instance();
    return selector ? selector->PlayerTeam : TeamType::None;
}

// Closes everything that would cover the board at the end of a round.
void ClearScreen() {
    DeathScreenMain::CloseWindows();
    if (const auto selector = TeamSelector::Instance()) selector->Hide();
    const auto hud = MainUIManager::Instance();
    if (hud && hud->deathScreen && hud->deathScreen->gameObject.ActiveSelf()) hud->SetActiveDeathScreen(false);
}

}  // namespace

// --- A row ---

void LeaderboardItem::Set(const LeaderboardItemInfo& itemInfo) {
    player = itemInfo.Player;
    _rankLabel->SetText(std::to_string(itemInfo.Rank));
    _nicknameLabel->SetText(itemInfo.Nickname);
    _killsLabel->SetText(std::to_string(itemInfo.Kills));
    _deathsLabel->SetText(std::to_string(itemInfo.Deaths));
}

void LeaderboardItem::SetBackgroundColor(Color color) { _background->color = color; }

void LeaderboardItem::SetLabelHoldersColor(Color color) {
    for (const auto& holder : _labelHolders) holder->color = color;
}

void LeaderboardItem::Tap() {
    const Room* room = Realtime().CurrentRoom();
    if (const auto menu = bl_ScoreboardPopUpMenu::Instance())
        menu->OnPlayerClicked(room ? room->Find(player) : nullptr, transform.Position());
}

// --- Kills and deaths ---

std::map<TeamType, std::vector<Item>> Leaderboard::GetLeaderboardInfos() {
    std::map<TeamType, std::vector<Item>> teams;
    for (const CombatActorBase* actor : FindComponents<CombatActorBase>())
        teams[actor->Team].push_back({0, ShownName(actor->Nickname, "Bot") + " (Bot)", actor->Kills, actor->Deaths});
    if (const Room* room = Realtime().CurrentRoom())
        for (const Player* player : room->Players())
            teams[bl_Extensions::GetPlayerTeam(*player) == Team::Team1 ? TeamType::Alpha : TeamType::Delta].push_back(
                ItemOf(*player));
    for (auto& [team, rows] : teams) std::ranges::stable_sort(rows, std::greater(), &Item::Kills);
    return teams;
}

void Leaderboard::LoadItems() {
    nextRefresh = Time().Now() + 1;
    const TeamBattle* battle = TeamBattle::Instance();
    _defaultWindow->SetActive(!battle);
    _teamsWindow->SetActive(battle);
    if (battle) {
        auto teams = GetLeaderboardInfos();
        LoadTeam(_teamsAlphaRoot, teams[TeamType::Alpha], battle->_alphaTeam.Kills, Team::Team1);
        LoadTeam(_teamsDeltaRoot, teams[TeamType::Delta], battle->_deltaTeam.Kills, Team::Team2);
    } else {
        std::vector<Item> rows;
        for (const Player* player : bl_Extensions::GetSortPlayerByKills()) rows.push_back(ItemOf(*player));
        Fill(*_defaultItemsRoot, rows);
    }
}

// `kills` is the result of the team. The rows may add up to less, as players who have left are not among them.
void Leaderboard::LoadTeam(const TeamsRootPreset& team, const std::vector<Item>& rows, int kills, Team wears) {
    const Color color = bl_Extensions::GetTeamColor(wears);
    team.Header->color = team.KillsHolder->color = color;
    team.KillsLabel->SetText(std::to_string(kills));
    Fill(*team.ItemsRoot, rows);
    for (auto* row : team.ItemsRoot->GetComponentsInChildren<LeaderboardItem>()) {
        row->SetBackgroundColor(color.WithAlpha(rowShade));
        row->SetLabelHoldersColor(color);
    }
}

// Reuses the objects of the rows, so that the board can be refreshed while a finger is on it.
void Leaderboard::Fill(GameObject& root, const std::vector<Item>& rows) const {
    auto known = root.GetComponentsInChildren<LeaderboardItem>(true);
    while (known.size() < rows.size()) {
        GameObject& row = Instantiate(*itemTemplate, &root.GetTransform());
        known.push_back(row.GetComponent<LeaderboardItem>());
        row.name = "LeaderboardRow" + std::to_string(known.size());
    }
    for (size_t i = 0; i < known.size(); ++i) {
        known[i]->gameObject.SetActive(i < rows.size());
        if (i >= rows.size()) continue;
        Item row = rows[i];
        row.Rank = int(i) + 1;
        known[i]->Set(row);
    }
}

// --- During the match ---

bool Leaderboard::Opened() const { return _teamsWindow->ActiveInHierarchy() || _defaultWindow->ActiveInHierarchy(); }

bool Leaderboard::IsFinished() const { return Opened() && _teamFinishTitle->gameObject.ActiveSelf(); }

void Leaderboard::Show() {
    if (!Opened()) LoadItems();
}

void Leaderboard::Hide() {
    if (!IsFinished()) Close();
}

void Leaderboard::Close() {
    _defaultWindow->SetActive(false);
    _teamsWindow->SetActive(false);
    if (const auto menu = bl_ScoreboardPopUpMenu::Instance()) menu->SetActive(false);
    CoverPlayScreen();
}

void Leaderboard::CoverPlayScreen() {
    const auto hud = MainUIManager::Instance();
    const auto board = Instance();
    const auto selector = TeamSelector::Instance();
    const bool ends = board && (board->IsFinished() || board->_teamsRestartLoader->ActiveSelf());
    if (hud) hud->SetCovered(ends || (selector && selector->IsOpen()));
}

void Leaderboard::Update() {
    *bl_NamePlateDrawer::BlockDraw = Opened();
    if (!Opened()) return;
    if (IsFinished()) {
        ShowResult();
        WaitForHost();
    } else if (Time().Now() >= nextRefresh) {
        LoadItems();
    }
}

// --- The end of a round ---

std::string Leaderboard::FinishTitle() {
    const TeamBattle* battle = TeamBattle::Instance();
    if (!battle || OwnTeam() == TeamType::None) return "Game is ended";
    const int alpha = battle->_alphaTeam.Kills, delta = battle->_deltaTeam.Kills;
    if (alpha == delta) return "The game ended in a draw!";
    const bool hasWon = (OwnTeam() == TeamType::Alpha) == (alpha > delta);
    return std::string("Your team is ") + (hasWon ? "win" : "lose") + "!";
}

// Takes the result from the match: players who have just joined have not seen the bots that scored.
void Leaderboard::ShowResult() {
    const TeamBattle* battle = TeamBattle::Instance();
    if (!battle || !battle->IsRoundEnded) return;
    _teamsAlphaRoot.KillsLabel->SetText(std::to_string(battle->_alphaTeam.Kills));
    _teamsDeltaRoot.KillsLabel->SetText(std::to_string(battle->_deltaTeam.Kills));
    _teamFinishTitle->SetText(FinishTitle());
}

void Leaderboard::ShowFinish() {
    Close();
    ClearScreen();
    LoadItems();
    _teamCloseButton->gameObject.SetActive(false);
    _teamFinishButton->gameObject.SetActive(true);
    _teamRestartButton->gameObject.SetActive(true);
    _teamFinishTitle->SetText(FinishTitle());
    _teamFinishTitle->gameObject.SetActive(true);
    CoverPlayScreen();
    _menuTimer->fillAmount = 0;
    awaited = {};
    WaitForHost();
    const TeamBattle* battle = TeamBattle::Instance();
    if (!battle || !battle->DecidesHere()) return;
    for (CombatActorBase* actor : FindComponents<CombatActorBase>())
        if (const NetworkView* view = ViewOf(actor->gameObject)) Realtime().DestroyForAll(view->gameObject);
}

// The host starts the next round, and the others can follow once he has chosen his team. Each player has `timeToGoOn`
// from the moment at which he can go on. If the host lets his time pass, all players return to the menu.
void Leaderboard::WaitForHost() {
    const TeamBattle* battle = TeamBattle::Instance();
    if (!battle) return;
    const bool mayGoOn = battle->DecidesHere() || (!battle->IsRoundEnded && battle->IsMasterStartsGame);
    _teamRestartButton->SetInteractable(mayGoOn);
    _teamRestartButtonDefault->SetActive(mayGoOn);
    _teamRestartButtonWait->SetActive(!mayGoOn);
    constexpr float almost = 0.95f;  // the host's time does not end at the same moment on all devices
    const int next = mayGoOn ? Realtime().Me().Number() : battle->Decider();
    if (std::exchange(awaited, next) != next && !(battle->IsRoundEnded && _menuTimer->fillAmount > almost))
        _menuTimer->fillAmount = 0;
    const bool hostIsChoosing = !battle->IsRoundEnded && !mayGoOn;
    if (hostIsChoosing || _menuTimer->fillAmount >= 1) return;
    _menuTimer->fillAmount = std::min(_menuTimer->fillAmount + Time().Delta() / float(timeToGoOn), 1.0f);
    if (_menuTimer->fillAmount >= 1) GoToMenu("The time to go on to the next round is over.");
}

void Leaderboard::TeamRestart() {
    _teamFinishTitle->gameObject.SetActive(false);
    _teamFinishButton->gameObject.SetActive(false);
    _teamRestartButton->gameObject.SetActive(false);
    _teamCloseButton->gameObject.SetActive(true);
    _teamsRestartLoader->SetActive(true);
    Close();
    if (ViewController* view = ViewController::Instance(); view && view->IsLocalVehicleViewActive())
        view->ActivateCharacter(false);
    // If the others have begun a round already, a player who has become host meanwhile just joins it.
    if (TeamBattle* battle = TeamBattle::Instance(); battle && battle->DecidesHere() && !battle->IsMasterStartsGame)
        battle->RestartGame();
    else if (const auto selector = TeamSelector::Instance())
        selector->Show();
}

void Leaderboard::GoToMenu(const std::string& why) {
    if (NetCore* core = NetCore::Instance()) core->ExitOnlineSessionToMainMenu(why);
}

void Leaderboard::HideLoaderPopup() { _teamsRestartLoader->SetActive(false); }

}  // namespace game::TarnwickOnline
