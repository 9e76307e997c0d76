/*
 * Fills the labels of a leaderboard line and gives them one colour, skipping a label that is null;
 * rank 1 is written as "#1".
 */
#include "menu/Leaderboard.h"

#include "core/UITools.h"

namespace game {

void LeaderboardUIItem::Set(int rank, std::string_view playerName, int64_t score, Color color) {
    const auto write = [color](const Ref<Text>& label, std::string_view text) {
        if (!label) return;
        label->SetText(text);
        label->color = color;
    };
    write(_number, "#" + std::to_string(rank));
    write(_name, playerName);
    write(_value, "$" + PellionCOnline::UI::Tools::UITools::ToMoneyFormat(score));
}

}  // namespace game
