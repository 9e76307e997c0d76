#include "player/GravyButton.h"

#include <algorithm>

#include "catalogue/IGravityGun.h"
#include "catalogue/InteractableGravyObject.h"
#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "engine/input/OwnKeys.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/ui/Widgets.h"
#include "player/CrosshairController.h"
#include "player/LocalPlayer.h"

namespace game {

namespace {

IGravityGun* Gun() {
    const LocalPlayer* player = LocalPlayer::Instance();
    return player ? player->GravityGun() : nullptr;
}

Camera* Eyes() {
    const LocalPlayer* player = LocalPlayer::Instance();
    return player ? player->Eyes() : nullptr;
}

// Seconds of real time between two physics steps, in which the button changes its look.
float RealStep() { return Time().PhysicsStep() / std::max(Time().Scale(), 0.001f); }

}  // namespace

bool GravyButton::Raycast() {
    const Camera* camera = Eyes();
    if (!camera) return false;
    const Vector2 point = crossHair ? Vector2(crossHair->transform.Position()) : camera->PictureSize() * 0.5f;
    const RaycastHit hit = Physics().Raycast(camera->ScreenPointToRay(point), 20, layerMask, Triggers::Ignore);
    IGravityGun* gun = Gun();
    const bool takes = hit && gun && gun->MayTake(*hit.collider);
    GlowImg(takes ? Color::White : trans);
    return takes;
}

void GravyButton::GlowImg(Color target) {
    if (glowImg) glowImg->color = Color::Lerp(glowImg->color, target, 5 * RealStep());
}

void GravyButton::OnDown() {
    IGravityGun* gun = Gun();
    _lastCheckHitted = (gun && gun->TakesWhilePressed()) || Raycast();
    Camera* eyes = Eyes();
    if (gun && eyes && _lastCheckHitted) gun->Grab(Ref<Camera>(*eyes), crossHair, layerMask);
}

void GravyButton::OnButton(bool pressed) {
    Raycast();
    if (CrosshairController* crosshair = CrosshairController::Instance(); crosshair && pressed)
        crosshair->AddCrosshairRecoil();
    IGravityGun* gun = Gun();
    Camera* eyes = Eyes();
    if (!gun || !eyes) return;
    FadeKinematicButton(gun->HoldsWhatCanFreeze() && !gun->buildingMode ? 1 : 0);
    if (gun->TakesWhilePressed()) {
        if (pressed && !gun->interactableGravyObject && !gun->buildingMode) OnDown();
    } else if (!_lastCheckHitted && !gun->buildingMode) {
        return;
    }
    gun->GravityGun(pressed, *eyes);
}

// Reads the key here, since a press lasts one frame, in which there may be no physics step or several.
void GravyButton::Update() {
    if (OwnKeys::Any(Key::LeftAlt, &InputDevices::Pressed)) KinematicButtonClick();
}

// When the player changes to another window with Alt+Tab, takes back what Alt has done to the object in the beam.
void GravyButton::OnApplicationFocus(bool focused) {
    if (!focused && OwnKeys::Any(Key::LeftAlt, &InputDevices::IsDown)) KinematicButtonClick();
}

void GravyButton::FadeKinematicButton(float target) {
    if (!kinematicButton) return;
    if (target > 0) kinematicButton->gameObject.SetActive(true);
    kinematicButton->alpha = Math::MoveTowards(kinematicButton->alpha, target, 5 * RealStep());
    if (kinematicButton->alpha == 0) kinematicButton->gameObject.SetActive(false);
}

void GravyButton::KinematicButtonClick() {
    const IGravityGun* gun = Gun();
    if (!gun || (gun->buildingMode && gun->currentBuildingComponent)) return;
    const Ref<InteractableGravyObject> held = gun->interactableGravyObject;
    if (!gun->HoldsWhatCanFreeze() || !held->GORigidbody) return;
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
    Tweens::Fade(button, 0, 0.5f).Ease(Ease::Linear).OnComplete([&button] { button.gameObject.SetActive(false); });
}

}  // namespace game
