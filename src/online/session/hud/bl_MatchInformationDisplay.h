#pragma once

#include "core/Singleton.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// Tells this device's player where he is and what is played, when he first enters the game.
class bl_MatchInformationDisplay : public Singleton<bl_MatchInformationDisplay> {
public:
    float Delay = 1, VisibleTime = 5, FadeDuration = 0.5f;  // seconds
    std::string fakeDate = "Have fun together";
    Ref<CanvasGroup> RootAlpha;
    Ref<Text> MapNameText, DateText, GameModeText, TeamText;

    void DisplayInfo();

    void Start() override;
    void Update() override;

private:
    void OnSpawn();

    bool isShown = false;
    double shownAt = 0;  // game time at which the text appears, with the delay
};

}  // namespace game::TarnwickOnline
