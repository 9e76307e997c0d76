#pragma once

// No scene of the game has any of these.

#include "engine/anim/Animator.h"
#include "engine/ui/CanvasGroup.h"
#include "weapons/hud/Element.h"

namespace game::Ombrevo::Kestrune {

// Fades what is below it while the pointer is free.
class CanvasAlpha : public Element {
public:
    Ref<CanvasGroup> canvasGroup;
    float interpolationSpeed = 12;
    float cursorUnlockedAlpha = 0.6f;

protected:
    void Tick() override;
};

// A menu that comes with the free pointer: how finely the game is drawn, and the way out.
class MenuQualitySettings : public Element {
public:
    Ref<GameObject> animatedCanvas;                              // with an animator, and a group that is clear at first
    std::string animationShow = "Show", animationHide = "Hide";  // states of that animator

    void SetQualityVeryLow() { SetQuality(0); }
    void SetQualityLow() { SetQuality(1); }
    void SetQualityMedium() { SetQuality(2); }
    void SetQualityHigh() { SetQuality(3); }
    void SetQualityVeryHigh() { SetQuality(4); }
    void SetQualityUltra() { SetQuality(5); }
    void Restart();
    void Quit();

    void Start() override;

protected:
    void Tick() override;

private:
    static void SetQuality(int level);

    Ref<Animator> animationComponent;
    bool menuIsEnabled = false;
};

// Brings the kit's screens into the scene.
class CanvasSpawner : public Component {
public:
    Ref<GameObject> canvasPrefab, qualitySettingsPrefab;

    void Wake() override;
};

}  // namespace game::Ombrevo::Kestrune
