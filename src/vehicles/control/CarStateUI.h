#pragma once

#include <vector>

#include "engine/base/Routine.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "vehicles/control/InitializePlayer.h"

namespace game::Trundor {

class DamageableObject;

// The dashboard: speed, gear, turns of the engine, turbo, boost, and which parts are damaged.
class CarStateUI : public InitializePlayer {
public:
    enum class RpmState { Low, Medium, High };

    float UpdateSpeedTime = 0.1f;  // seconds between two readings
    Ref<Text> CurrentSpeedText, CurrentGearText, MeasurementUnits;
    Ref<Image> GearCircleImage, ArrowImage;
    Ref<Transform> ArrowRotateTransform;
    float ZeroRpmArrowAngle = 0, MaxRpmArrowAnle = 0;  // degrees
    Ref<Image> FillTachometrImage;
    float ZeroRpmFill = 0, MaxRpmFill = 1;
    Color LowRpmColor, MediumRpmColor, HighRpmColor;
    float ChangeColorSpeed = 10;  // a second
    Ref<GameObject> TurboStateGO, BoostStateGO;
    Ref<Transform> TurboArrowTransform;
    float ZeroTurboAngle = 0, MaxTurboAngle = -90;
    Ref<Image> BoostFillImage;
    float ZeroBoostFillAmount = 0, MaxBoostFillAmount = 1;
    Color FullHPPartColor, HightHPPartColor, LowHPPartColor, DeadPartColor;
    float MaxLocalDistanceBetweenWheels = 20;  // from the middle of the picture of the wheels to the outermost
    Ref<Image> WheelImageRef, EngineImage;     // the picture of the wheel is copied for each wheel

    bool Initialize(VehicleController* vehicle) override;

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    void OnDestroy() override;

private:
    void OnOutFromCar(bool out);
    void ShowWheels();
    void ShowPart(DamageableObject& part, Image& picture);  // shows the part's health now and whenever it changes
    void Forget();
    void ShowGear();
    void ShowEngine();
    Routine SetColor(Color color);

    int CurrentGear = 0;
    float UpdateSpeedTimer = 0;
    RpmState CurrentRpmState = RpmState::Low;
    RoutineHandle SetColorCoroutine;
    std::vector<Ref<DamageableObject>> shownParts;
    std::vector<Ref<Image>> wheelImages;
};

}  // namespace game::Trundor
