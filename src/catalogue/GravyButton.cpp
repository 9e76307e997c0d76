#include "catalogue/GravyButton.h"

#include "catalogue/InteractableGravyObject.h"
#include "catalogue/WeaponGravyGun.h"
#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/ui/Widgets.h"
#include "modes/ModeRules.h"
#include "online/play/WeaponGravyGun.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_PlayerReferences.h"
#include "player/CrosshairController.h"
#include "vehicles/CarEnterTrigger.h"
#include "weapons/Character.h"
#include "world/BuildingComponent.h"

namespace game {

using TarnwickOnline::NetCore;

// The player's gun in a room; null outside one.
static TarnwickOnline::WeaponGravyGun* OnlineGun() {
    const NetPlayer* player = NetCore::IsOnline() ? NetPlayer::Instance() : nullptr;
    return player ? player->WeaponGravyGun.Get() : nullptr;
}

Camera* GravyButton::Cam() {
    if (NetCore::IsOnline()) {
        const auto* own = TarnwickOnline::bl_PlayerReferences::LocalPlayer();
        return own ? own->playerCamera.Get() : nullptr;
    }
    const Ref<Ombrevo::Kestrune::Character> player = Ombrevo::Kestrune::Character::Instance();
    return player ? player->cameraWorld.Get() : nullptr;
}

bool GravyButton::Raycast() {
    const Camera* camera = Cam();
    if (!camera) return false;
    const Vector2 point = crossHair ? Vector2(crossHair->transform.Position()) : camera->PictureSize() * 0.5f;
    const RaycastHit hit = Physics().Raycast(camera->ScreenPointToRay(point), 20, layerMask);
    if (hit && NetCore::IsOnline() && !MayTakeInRoom(*hit.collider)) return false;
    GlowImg(hit ? Color::White : trans);
    return bool(hit);
}

bool GravyButton::MayTakeInRoom(Collider& collider) {
    TarnwickOnline::WeaponGravyGun* gun = OnlineGun();
    if (!gun) return false;
    if (ModeRules::Current().KeepsThingsApart()) {  // houses and buses are for all
        const InteractableGravyObject* object = gun->GetLastTouchedObject(collider);
        if (!object || object->IsMine() || object->holded) return object && object->IsMine();
        const CarEnterTrigger* zone = object->GetComponentInChildren<CarEnterTrigger>(true);
        return (object->buildingComponent && object->buildingComponent->buildingInstalled) ||
               (zone && zone->isPublicTransport);
    }
    using namespace TarnwickOnline;
    const auto [entry, isNew] = gun->TouchedItems.try_emplace(Ref<Collider>(collider));
    if (isNew) entry->second = collider.GetComponentInParent<NetGGItemCore>(true);
    const NetGGItemCore* item = entry->second.Get();
    if (!item) return true;
    const bool tank = item->VehicleCore && item->VehicleCore->Type() == IVehicle::VehicleType::Tank;
    return !tank && !item->GetComponent<GGItem_Actor>() && !item->GetComponent<GGItem_NewConstruction>();
}

void GravyButton::GlowImg(Color target) {
    if (glowImg) glowImg->color = Color::Lerp(glowImg->color, target, 5 * Time().RealDelta());
}

void GravyButton::OnDown() {
    if (NetCore::IsOnline()) {
        GrabInRoom();
        return;
    }
    const Ref<WeaponGravyGun> gun = WeaponGravyGun::Instance();
    if (gun && Cam()) gun->CastSphere(Ref<Camera>(Cam()), crossHair, layerMask);
}

Task<> GravyButton::GrabInRoom() {
    _lastCheckHitted = Raycast();
    const Ref<TarnwickOnline::WeaponGravyGun> gun(OnlineGun());
    if (!gun || !_lastCheckHitted) co_return;
    co_await gun->CastSphere(Ref<Camera>(Cam()), crossHair, layerMask);
    if (!gun) co_return;
    if (gun->isPushGun && gun->SelectedItem && gun->SelectedItem->GetComponent<TarnwickOnline::GGItem_Construction>())
        for (Body* body : gun->SelectedItem->GetComponentsInChildren<Body>()) body->SetUsesGravity(false);
    if (gun->interactableGravyObject) gun->interactableGravyObject->fixKinematic = false;
}

void GravyButton::HoldInRoom(bool pressed) {
    TarnwickOnline::WeaponGravyGun* gun = OnlineGun();
    Camera* camera = Cam();
    if (!gun || !camera || !(_lastCheckHitted || gun->buildingMode)) return;
    gun->GravityGun(pressed, *camera);
    if (!gun->isPushGun) FadeKinematicButton(gun->SelectedItem || gun->interactableGravyObject ? 1 : 0);
}

void GravyButton::OnButton(bool pressed) {
    Raycast();
    if (CrosshairController* crosshair = CrosshairController::Instance(); crosshair && pressed)
        crosshair->AddCrosshairRecoil();
    if (NetCore::IsOnline()) {
        HoldInRoom(pressed);
        return;
    }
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
