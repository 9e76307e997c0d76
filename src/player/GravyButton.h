#pragma once

#include "engine/base/Task.h"
#include "engine/render/Camera.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "player/ShootButton.h"

namespace game {

// The button of the gravity gun: grabs the object under the crosshair and carries it while the button is held. The
// button glows over objects that can be grabbed, and shows a second button that freezes the held object in the air.
class GravyButton : public ShootButton {
public:
    Ref<Image> glowImg;
    Ref<CanvasRect> crossHair;
    uint32_t layerMask = ~0u;
    Ref<CanvasGroup> kinematicButton;

    bool Raycast();  // whether there is an object to grab under the crosshair; updates the glow too
    void KinematicButtonClick();
    void ForceHideKinematicButton();

    void Update() override;
    void OnDisable() override;
    void OnApplicationFocus(bool focused) override;

protected:
    bool IsGravyButton() const override { return true; }
    void OnDown() override;
    void OnButton(bool pressed) override;

private:
    static constexpr Color trans{1, 1, 1, 0};

    void GlowImg(Color target);
    void FadeKinematicButton(float target);

    bool _lastCheckHitted = false;  // the press began over an object that can be grabbed
};

}  // namespace game
