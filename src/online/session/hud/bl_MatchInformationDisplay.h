#pragma once

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Text.h"

namespace game::TarnwickOnline {

// Tells the own player where he is and what is played, once he has come into the game.
class bl_MatchInformationDisplay : public Singleton<bl_MatchInformationDisplay> {
public:
    float Delay = 1, VisibleTime = 5, FadeDuration = 0.5f;  // seconds
    std::string fakeDate = "A sunny day";
    Ref<CanvasGroup> RootAlpha;
    Ref<Text> MapNameText, DateText, GameModeText, TeamText;

    void DisplayInfo();

    void Start() override;

private:
    void OnSpawn();
    Routine ShowForAWhile();

    bool isShown = false;
};

}  // namespace game::TarnwickOnline
