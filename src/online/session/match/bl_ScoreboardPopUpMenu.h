#pragma once

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace engine {
class Player;
}

namespace game::TarnwickOnline {

// Opens beside a player's row of the leaderboard, and offers what can be done about him.
class bl_ScoreboardPopUpMenu : public Singleton<bl_ScoreboardPopUpMenu> {
public:
    struct MenuOptions {
        Ref<Button> OptionButton;
        bool AllowedForLocal = false;
        bool AllowedForBots = false;
    };
    struct MenuFilter {
        bool IsLocalPlayer = false, IsBot = false;
    };

    std::vector<MenuOptions> options;  // the first one asks for a vote to remove the player
    Ref<GameObject> content;
    Ref<Text> nameText;

    void OnPlayerClicked(const Player* player, Vector3 place);  // null: a bot
    void SetActive(bool active) { content->SetActive(active); }
    void OnOptionClicked(int index);

private:
    void FilterMenuOptions(const MenuFilter& filter);

    int target = 0;  // number of the player; 0: a bot
};

}  // namespace game::TarnwickOnline
