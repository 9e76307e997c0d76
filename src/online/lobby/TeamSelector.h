#pragma once

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "core/TeamType.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// The window in which a player chooses his team before he enters the game. The host is the first to choose.
class TeamSelector : public Singleton<TeamSelector> {
public:
    Ref<GameObject> panel;
    std::vector<Ref<Button>> choices;
    Ref<Text> _waitTitle;   // shown until the host has chosen
    Ref<Text> timeLeft;     // shown once the player may choose
    Ref<Image> _menuTimer;  // fills up; a player who has not chosen by then is sent back to the menu
    TeamType PlayerTeam = TeamType::None;

    bool IsOpen() const { return panel->ActiveSelf(); }
    void Show();
    void Hide();
    void SetTeam(TeamType team);
    static void StepAside();  // hides the player's avatar until he has chosen
    static void Leave(const std::string& why = {});

    void Update() override;

private:
    static bool MayChoose();
    static void SetBodyShown(bool shown);
};

}  // namespace game::TarnwickOnline
