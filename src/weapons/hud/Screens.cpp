/*
 * Reacts to whether the cursor is locked: one display fades its canvas, and a menu plays a show or
 * hide animation. The menu also passes quality levels, restart and quit on to the engine. A
 * spawner instantiates the canvases at Wake.
 */
#include "weapons/hud/Screens.h"

#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/render/Graphics.h"
#include "weapons/CharacterBehaviour.h"
#include "weapons/kit/KitLog.h"

namespace game::Ombrevo::Kestrune {

void CanvasAlpha::Tick() {
    if (!canvasGroup) return Log::ReferenceError(*this);
    // Starts from the alpha now on the canvas, so no other state is kept. With the defaults and a
    // frame of 0.01 s, freeing the cursor takes it from 1 to 1 - 0.4 * 0.12 = 0.952.
    canvasGroup->alpha = Math::Lerp(canvasGroup->alpha, characterBehaviour->IsCursorLocked() ? 1 : cursorUnlockedAlpha,
                                    Time().Delta() * interpolationSpeed);
}

void MenuQualitySettings::Start() {
    if (!animatedCanvas) return;
    // Transparent at first to match menuIsEnabled = false: Tick plays nothing until the cursor is
    // free for the first time.
    if (auto* group = animatedCanvas->GetComponent<CanvasGroup>()) group->alpha = 0;
    animationComponent = animatedCanvas->GetComponent<Animator>();
}

void MenuQualitySettings::Tick() {
    const bool wanted = !characterBehaviour->IsCursorLocked();
    // Only a change goes further; otherwise the animation would be requested again every frame.
    if (wanted == menuIsEnabled) return;
    menuIsEnabled = wanted;
    if (animationComponent) animationComponent->Play(wanted ? animationShow : animationHide, 0, 0);
}

void MenuQualitySettings::SetQuality(int level) { Graphics().SetQuality(level); }

void MenuQualitySettings::Restart() { GetScenes().Load(GetScenes().Active().Path()); }

void MenuQualitySettings::Quit() { World::Current().Quit(); }

void CanvasSpawner::Wake() {
    for (const Ref<GameObject>& original : {canvasPrefab, qualitySettingsPrefab})
        if (original) Instantiate(*original);
}

}  // namespace game::Ombrevo::Kestrune
