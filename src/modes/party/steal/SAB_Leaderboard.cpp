#include "modes/party/steal/SAB_Leaderboard.h"

#include <algorithm>

#include "core/UITools.h"
#include "modes/party/steal/PlayerBot.h"
#include "modes/party/steal/Player_BotTarget.h"
#include "modes/party/steal/StealModeHandler.h"
#include "modes/party/steal/StealMode_SpotsGroup.h"

namespace game::Logic::StealMode {

void SAB_LeaderboardItem::Redraw(const std::string& nickname, float income) const {
    using PellionCOnline::UI::Tools::UITools;
    _nameLabel->text = nickname;
    _earnLabel->text = "$" + UITools::ToMoneyFormat(int64_t(income)) + "/sec";
}

void SAB_Leaderboard::Redraw() {
    std::vector<const StealMode_PlayerInfo*> all;
    if (const auto scene = StealModeHandler::Instance())
        for (const auto& bot : scene->Bots())
            if (bot && bot->PlayerInfo()) all.push_back(bot->PlayerInfo());
    const Player_BotTarget* player = Player_BotTarget::Instance();
    if (player && player->PlayerInfo()) all.push_back(player->PlayerInfo());
    // Among equal incomes, the one listed later comes first.
    const auto income = [](const StealMode_PlayerInfo* who) { return who->SpotsGroup->GetTotalIncome(); };
    std::ranges::stable_sort(all, {}, income);
    std::ranges::reverse(all);
    for (const ItemsPreset& board : _items)
        for (size_t i = 0; i < std::min(board.Items.size(), all.size()); ++i)
            board.Items[i].Redraw(all[i]->Nickname, income(all[i]));
}

}  // namespace game::Logic::StealMode
