#include "player/BinocularsUI.h"

#include "engine/anim/Tween.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/ui/Widgets.h"
#include "scene/CameraFieldOfView.h"

namespace game {

// --- The frame ---

void UnfoldingAnimationUI::Show() {
    for (const auto& [panel, flash, low, high] : _unfoldingElements) {
        if (flash) {
            Tweens::Kill(*flash);
            flash->alpha = 1;
            flash->gameObject.SetActive(true);
            Tweens::Fade(*flash, 0, _showAnimationTime);
        }
        Tweens::Kill(*panel);
        const float width = panel->SizeDelta().x;
        panel->SetSizeDelta({width, low});
        Tweens::Resize(*panel, {width, high}, _showAnimationTime);
    }
}

void UnfoldingAnimationUI::Hide(std::function<void()> onComplete) {
    for (const auto& [panel, flash, low, high] : _unfoldingElements) {
        if (flash) {
            Tweens::Kill(*flash);
            flash->alpha = 0;
            Tweens::Fade(*flash, 1, _hideAnimationTime).OnComplete([white = flash] {
                white->gameObject.SetActive(false);
            });
        }
        Tweens::Kill(*panel);
        Tweens::Resize(*panel, {panel->SizeDelta().x, 0}, _hideAnimationTime).OnComplete(onComplete);
    }
}

// --- Distance and angle ---

static void SetHeight(const Ref<CanvasRect>& marker, float y) {
    if (marker) marker->SetAnchoredPosition({marker->AnchoredPosition().x, y});
}

void BinocularsUI::AwakeSingleton() {
    if (lookAngleDisplayRect_L) defaultAngleDisplayPosY = lookAngleDisplayRect_L->AnchoredPosition().y;
}

void BinocularsUI::Show() {
    isShown = true;
    transform.SetAsLastSibling();  // also darkens the controls that a map or a mode has added
    content->SetActive(true);
    unfoldingAnimationUI->Show();
    ShowVignette();
    SetHeight(lookAngleDisplayRect_L, defaultAngleDisplayPosY);
    SetHeight(lookAngleDisplayRect_R, defaultAngleDisplayPosY);
}

void BinocularsUI::Hide() {
    isShown = false;
    HideVignette();
    unfoldingAnimationUI->Hide([this] {
        if (!isShown) content->SetActive(false);
    });
}

void BinocularsUI::ShowVignette() {
    Tweens::Kill(*vignette);
    vignette->alpha = 0;
    vignette->gameObject.SetActive(true);
    Tweens::Fade(*vignette, 1, 0.2f);
}

void BinocularsUI::HideVignette() {
    Tweens::Kill(*vignette);
    Tweens::Fade(*vignette, 0, 0.2f).OnComplete([this] { vignette->gameObject.SetActive(false); });
}

void BinocularsUI::Update() {
    if (!isShown || !cameraFieldOfView || !cameraFieldOfView->CameraTransform()) return;
    RedrawDistance();
    UpdateRotationDisplayPosition();
}

void BinocularsUI::RedrawDistance() {
    const Transform& eyes = *cameraFieldOfView->CameraTransform();
    const RaycastHit hit =
        Physics().Raycast({eyes.Position(), eyes.Forward()}, INFINITY, QueryLayers, Triggers::Ignore);
    const float distance = hit ? Vector3::Distance(eyes.Position(), hit.point) : 1000;
    if (distance == lastDistance) return;
    lastDistance = distance;
    if (distanceText) distanceText->SetText(std::to_string(int(distance)) + "m");
}

void BinocularsUI::UpdateRotationDisplayPosition() {
    if (!lookAngleDisplayRect_R) return;
    const float angle = cameraFieldOfView->CameraTransform()->EulerAngles().x;
    const float part = Math::InverseLerp(minCameraAngle, maxCameraAngle, angle > 180 ? angle - 360 : angle);
    const float y =
        Math::Lerp(lookAngleDisplayRect_R->AnchoredPosition().y, Math::Lerp(minAngleDisplayY, maxAngleDisplayY, part),
                   Math::Clamp01(Time().Delta() * angleDisplayMoveSpeed));
    SetHeight(lookAngleDisplayRect_L, y);
    SetHeight(lookAngleDisplayRect_R, y);
}

}  // namespace game
