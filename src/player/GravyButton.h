#pragma once

#include "engine/base/Task.h"
#include "engine/render/Camera.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "player/ShootButton.h"

namespace game {

// The button of the gravity gun: what is under the crosshair is grabbed and carried while it is held. It glows over
// what can be taken, and shows a second button that freezes what is held in the air.
class GravyButton : public ShootButton {
public:
    Ref<Image> glowImg;
    Ref<CanvasRect> crossHair;
    uint32_t layerMask = ~0u;
    Ref<CanvasGroup> kinematicButton;

    bool Raycast();  // also moves the glow
    void KinematicButtonClick();
    void ForceHideKinematicButton();

    void Update() override;
    void OnDisable() override;

protected:
    bool IsGravyButton() const override { return true; }
    void OnDown() override;
    void OnButton(bool pressed) override;

private:
    static constexpr Color trans{1, 1, 1, 0};

    void GlowImg(Color target);
    void FadeKinematicButton(float target);

    bool _lastCheckHitted = false;  // in a room: the press has begun on something that may be taken
};

}  // namespace game
