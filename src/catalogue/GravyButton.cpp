#include "catalogue/GravyButton.h"

#include "catalogue/InteractableGravyObject.h"
#include "catalogue/WeaponGravyGun.h"
#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/ui/Widgets.h"
#include "player/CrosshairController.h"
#include "weapons/Character.h"

namespace game {

Camera* GravyButton::Cam() {
    const Ref<Ombrevo::Kestrune::Character> player = Ombrevo::Kestrune::Character::Instance();
    return player ? player->cameraWorld.Get() : nullptr;
}

bool GravyButton::Raycast() {
    const Camera* camera = Cam();
    if (!camera) return false;
    const Vector2 point = crossHair ? Vector2(crossHair->transform.Position()) : camera->PictureSize() * 0.5f;
    const bool hit = bool(Physics().Raycast(camera->ScreenPointToRay(point), 20, layerMask));
    GlowImg(hit ? Color::White : trans);
    return hit;
}

void GravyButton::GlowImg(Color target) {
    if (glowImg) glowImg->color = Color::Lerp(glowImg->color, target, 5 * Time().RealDelta());
}

void GravyButton::OnDown() {
    const Ref<WeaponGravyGun> gun = WeaponGravyGun::Instance();
    if (gun && Cam()) gun->CastSphere(Ref<Camera>(Cam()), crossHair, layerMask);
}

void GravyButton::OnButton(bool pressed) {
    Raycast();
    if (CrosshairController* crosshair = CrosshairController::Instance(); crosshair && pressed)
        crosshair->AddCrosshairRecoil();
    const Ref<WeaponGravyGun> gun = WeaponGravyGun::Instance();
    Camera* camera = Cam();
    if (!gun || !camera) return;
    if (pressed && !gun->interactableGravyObject && !gun->buildingMode) OnDown();
    gun->GravityGun(pressed, *camera);
    FadeKinematicButton(gun->interactableGravyObject && gun->interactableGravyObject->isKinematicable ? 1 : 0);
}

// A press lasts one frame, which may see no physics step or several.
void GravyButton::Update() {
    if (Input().Pressed(Key::LeftAlt)) KinematicButtonClick();
}

void GravyButton::FadeKinematicButton(float target) {
    if (!kinematicButton) return;
    if (target > 0) kinematicButton->gameObject.SetActive(true);
    kinematicButton->alpha = Math::MoveTowards(kinematicButton->alpha, target, 5 * Time().RealDelta());
    if (kinematicButton->alpha == 0) kinematicButton->gameObject.SetActive(false);
}

void GravyButton::KinematicButtonClick() {
    const Ref<WeaponGravyGun> gun = WeaponGravyGun::Instance();
    if (!gun || (gun->buildingMode && gun->currentBuildingComponent)) return;
    const Ref<InteractableGravyObject> held = gun->interactableGravyObject;
    if (!held || !held->isKinematicable || !held->GORigidbody) return;
    held->SetRbKinematic(!held->GORigidbody->IsKinematic());
    held->fixKinematic = held->GORigidbody->IsKinematic();
}

void GravyButton::ForceHideKinematicButton() {
    if (!kinematicButton) return;
    kinematicButton->alpha = 0;
    kinematicButton->gameObject.SetActive(false);
}

void GravyButton::OnDisable() {
    ShootButton::OnDisable();
    if (!kinematicButton || !kinematicButton->gameObject.ActiveSelf()) return;
    CanvasGroup& button = *kinematicButton;
    Tweens::Fade(button, 0, 0.5f).Ease(Ease::Linear).RealTime().OnComplete([&button] {
        button.gameObject.SetActive(false);
    });
}

}  // namespace game
