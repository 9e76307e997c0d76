#pragma once

#include <string>

#include "core/Singleton.h"
#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// Covers the game at the end of a round, and shows who has won and how long it takes until the game goes on.
class bl_RoundFinishScreen : public Singleton<bl_RoundFinishScreen> {
public:
    Ref<GameObject> content;
    Ref<Text> FinalUIText, FinalWinnerText, FinalCountText;

    void Show(const std::string& winner);  // the player's nickname, or the name of the team
    void Hide() { content->SetActive(false); }
    void SetCountdown(int seconds);
};

}  // namespace game::TarnwickOnline
