#include "vehicles/control/CarStateUI.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/math/MathHelpers.h"
#include "engine/ui/Canvas.h"
#include "player/ViewController.h"
#include "vehicles/IVehicle.h"
#include "vehicles/damage/DamageableObject.h"
#include "vehicles/kit/Car.h"
#include "vehicles/kit/Settings.h"
#include "vehicles/kit/Wheel.h"

namespace game::Trundor {

static void Show(const Ref<GameObject>& part, bool on) {
    if (part) part->SetActive(on);
}

void CarStateUI::Wake() {
    const bool miles = B::GameSettings().EnumMeasurementSystem == MeasurementSystem::Mile;
    if (MeasurementUnits) MeasurementUnits->SetText(miles ? "mph" : "kmh");
}

void CarStateUI::OnEnable() { ViewController::OnOutFromCar->Add(*this, &CarStateUI::OnOutFromCar); }
void CarStateUI::OnDisable() { ViewController::OnOutFromCar->RemoveAll(*this); }

void CarStateUI::OnOutFromCar(bool out) {
    if (auto* canvas = GetComponentInParent<Canvas>(true)) canvas->SetEnabled(!out);
}

bool CarStateUI::Initialize(VehicleController* vehicle) {
    InitializePlayer::Initialize(vehicle);
    Forget();
    // Actors that the player rides need no dials. Tanks do, though their tracks are no wheels of the kit.
    gameObject.SetActive(!vehicle->Wheels.empty() || vehicle->Tag() == "Vehicles");
    Show(TurboStateGO, Car && Car->Engine.EnableTurbo);
    Show(BoostStateGO, Car && Car->Engine.EnableBoost);
    if (WheelImageRef) ShowWheels();
    if (EngineImage && Car && Car->EngineDamageableObject)
        ShowPart(*Car->EngineDamageableObject, *EngineImage);
    else if (EngineImage)
        EngineImage->gameObject.SetActive(false);
    return true;
}

// Shows the wheels as they lie when the vehicle is seen from above.
void CarStateUI::ShowWheels() {
    float farthest = 0;
    for (const Ref<Wheel>& wheel : Vehicle->Wheels)
        farthest = std::max(farthest, wheel->LocalPositionOnAwake.WithY(0).Length());
    const float scale = farthest > 0 ? MaxLocalDistanceBetweenWheels / farthest : 0;
    for (size_t i = 0; i < Vehicle->Wheels.size(); ++i) {
        Wheel& wheel = *Vehicle->Wheels[i];
        GameObject& copy = Instantiate(WheelImageRef->gameObject, WheelImageRef->transform.Parent());
        copy.name = WheelImageRef->Name() + "_" + std::to_string(i);
        copy.SetActive(true);
        auto* picture = copy.GetComponent<Image>();
        picture->GetRect().SetAnchoredPosition(
            {wheel.LocalPositionOnAwake.x * scale, wheel.LocalPositionOnAwake.z * scale});
        wheelImages.emplace_back(picture);
        ShowPart(wheel, *picture);
    }
    WheelImageRef->gameObject.SetActive(false);
}

void CarStateUI::ShowPart(DamageableObject& part, Image& picture) {
    const auto paint = [this, part = Ref(part), picture = Ref(picture)](const float&) {
        if (!part || !picture) return;
        const float health = part->HealthPercent;
        picture->color = health >= 1   ? FullHPPartColor
                         : health <= 0 ? DeadPartColor
                                       : Color::Lerp(LowHPPartColor, HightHPPartColor, health);
    };
    paint(0);
    part.OnChangeHealthAction.Add(*this, paint);
    shownParts.emplace_back(part);
}

void CarStateUI::Forget() {
    for (const auto& part : std::exchange(shownParts, {}))
        if (part) part->OnChangeHealthAction.RemoveAll(*this);
    for (const auto& picture : std::exchange(wheelImages, {}))
        if (picture) Destroy(picture->gameObject);
}

void CarStateUI::OnDestroy() { Forget(); }

void CarStateUI::Update() {
    if (!IsInitialized || !Vehicle) return;
    UpdateSpeedTimer -= Time().Delta();
    if (UpdateSpeedTimer <= 0) {
        UpdateSpeedTimer = UpdateSpeedTime;
        if (CurrentSpeedText) CurrentSpeedText->SetText(std::to_string(std::lrint(Vehicle->SpeedInHour())));
    }
    if (!Car) return;
    ShowGear();
    ShowEngine();
}

void CarStateUI::ShowGear() {
    const int gear = Car->InChangeGear() ? 0 : Car->CurrentGear();
    if (gear == CurrentGear || !CurrentGearText) return;
    CurrentGear = gear;
    CurrentGearText->SetText(gear < 0 ? "R" : gear == 0 ? "N" : std::to_string(gear));
}

static void Turn(const Ref<Transform>& needle, float from, float to, float part) {
    if (needle) needle->SetLocalRotation(Quaternion::AngleAxis(Math::Lerp(from, to, part), Vector3::Forward));
}

void CarStateUI::ShowEngine() {
    const float part = Math::Clamp01(Car->EngineRPM / Car->MaxRPM());
    Turn(ArrowRotateTransform, ZeroRpmArrowAngle, MaxRpmArrowAnle, part);
    if (FillTachometrImage) FillTachometrImage->fillAmount = Math::Lerp(ZeroRpmFill, MaxRpmFill, part);
    const float limit = Car->Engine.CutOffRPM;
    const RpmState state = Car->EngineRPM > limit - 300    ? RpmState::High
                           : Car->EngineRPM > limit - 1500 ? RpmState::Medium
                                                           : RpmState::Low;
    if (state != CurrentRpmState) {
        CurrentRpmState = state;
        StopRoutine(SetColorCoroutine);
        SetColorCoroutine = StartRoutine(SetColor(state == RpmState::High     ? HighRpmColor
                                                  : state == RpmState::Medium ? MediumRpmColor
                                                                              : LowRpmColor));
    }
    if (Car->Engine.EnableTurbo)
        Turn(TurboArrowTransform, ZeroTurboAngle, MaxTurboAngle, Math::Clamp01(Car->CurrentTurbo));
    if (Car->Engine.EnableBoost && BoostFillImage)
        BoostFillImage->fillAmount =
            Math::Lerp(ZeroBoostFillAmount, MaxBoostFillAmount, Car->BoostAmount / Car->Engine.BoostAmount);
}

Routine CarStateUI::SetColor(Color color) {
    const Color from = CurrentGearText ? CurrentGearText->color : color;
    for (float t = 0; t < 1;) {
        t = std::min(1.0f, t + Time().Delta() * ChangeColorSpeed);
        const Color now = Color::Lerp(from, color, t);
        if (CurrentGearText) CurrentGearText->color = now;
        if (GearCircleImage) GearCircleImage->color = now;
        if (ArrowImage) ArrowImage->color = now;
        co_await NextFrame();
    }
}

}  // namespace game::Trundor
