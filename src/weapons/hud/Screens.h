#pragma once

// No scene of the game has any of these components.

#include "engine/anim/Animator.h"
#include "engine/ui/CanvasGroup.h"
#include "weapons/hud/Element.h"

namespace game::Ombrevo::Kestrune {

// Makes a canvas paler while the pointer is free, that is, while it doesn't turn the view.
class CanvasAlpha : public Element {
public:
    Ref<CanvasGroup> canvasGroup;
    float interpolationSpeed = 12;
    float cursorUnlockedAlpha = 0.6f;

protected:
    void Tick() override;
};

// A menu that is shown while the pointer is free. It has the quality of the graphics and buttons to restart and quit.
class MenuQualitySettings : public Element {
public:
    Ref<GameObject> animatedCanvas;  // has an animator, and a CanvasGroup that is transparent at first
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

// Makes the screens of the weapon kit when the scene starts.
class CanvasSpawner : public Component {
public:
    Ref<GameObject> canvasPrefab, qualitySettingsPrefab;

    void Wake() override;
};

}  // namespace game::Ombrevo::Kestrune
