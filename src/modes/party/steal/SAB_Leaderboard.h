#pragma once

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/render/WorldText.h"

namespace game::Logic::StealMode {

// A row of the board.
struct SAB_LeaderboardItem {
    Ref<WorldText> _nameLabel, _earnLabel;

    void Redraw(const std::string& nickname, float income) const;
};

// Boards on the map that rank the player and the bots by the income of their figures.
class SAB_Leaderboard : public Singleton<SAB_Leaderboard> {
public:
    struct ItemsPreset {
        std::vector<SAB_LeaderboardItem> Items;
    };
    std::vector<ItemsPreset> _items;  // one entry for each board

    void Redraw();
};

}  // namespace game::Logic::StealMode
