#include "vehicles/ai/BaseAIControl.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/RandomSource.h"
#include "engine/nav/NavObstacle.h"
#include "engine/physics/Collider.h"
#include "vehicles/ai/AITrigger.h"
#include "vehicles/kit/Car.h"

namespace game::Trundor {

void BaseAIControl::Start() {
    if (AIConfigAsset)
        BaseAIConfig = AIConfigAsset->AIConfig;
    else
        Log::Error("AIConfig not found");
    TakeWheel();
}

void BaseAIControl::TakeWheel() {
    Car = Ref<Trundor::Car>(GetComponent<Trundor::Car>());
    if (Car) Car->CarControl = Ref<ICarControl>(this);
    NavObstacle::SwitchAll(gameObject, false);  // each stop in traffic would change the navigation mesh
}

bool BaseAIControl::HasWheel() const { return Car->CarControl == this && Car->IsSimulatedHere(); }

// --- Zones in which the driver may use the boost ---

void BaseAIControl::OnTriggerEnter(Collider& other) {
    if (auto* zone = other.GetComponent<AITrigger>(); zone && ActiveTrigger != zone) SetActiveTrigger(zone);
}

void BaseAIControl::OnTriggerExit(Collider& other) {
    if (ActiveTrigger && &other.gameObject == &ActiveTrigger->gameObject) SetActiveTrigger(nullptr);
}

void BaseAIControl::SetActiveTrigger(AITrigger* trigger) {
    if (ActiveTrigger && ActiveTrigger->Boost()) Boost = false;
    ActiveTrigger = Ref<AITrigger>(trigger);
    if (trigger && Random().Value() < trigger->BoostProbability) Boost = true;
}

// --- What all drivers share ---

void BaseAIControl::SetVertical(float value) {
    Acceleration = std::max(value, 0.0f);
    BrakeReverse = std::max(-value, 0.0f);
}

float BaseAIControl::LookAngle(Vector3 point) const {
    const Vector3 local = transform.InverseTransformPoint(point).WithY(0);
    return Vector3::SignedAngle(Vector3::Forward, local, Vector3::Up);
}

float BaseAIControl::SpeedFactor(float lookAngle) const {
    return std::min(std::abs(1 - std::abs(lookAngle) / BaseAIConfig.LookAngleSppedFactor), 1.0f);
}

float BaseAIControl::Throttle(float wantedSpeed) const {
    if (wantedSpeed <= 0 && Car->CurrentSpeed <= 0) return 0;
    return std::clamp(wantedSpeed / std::max(Car->CurrentSpeed, 1e-4f) - 1, -1.0f, 1.0f);
}

void BaseAIControl::SteerTo(float lookAngle) {
    Horizontal = std::clamp(lookAngle / Car->Steer.MaxSteerAngle * BaseAIConfig.SetSteerAngleMultiplayer, -1.0f, 1.0f);
}

void BaseAIControl::WatchForBeingStuck(bool fullReverse) {
    // A car that is held, frozen, afloat or broken down would only be lifted again and again.
    const bool drives = Car->RB->UsesGravity() && !Car->RB->IsKinematic() && Car->EngineHealth() > 0;
    if (!drives || std::abs(Car->CurrentSpeed) >= 1 || Vertical() <= 0.1f) {
        ReverseTimer = 0;
    } else if (ReverseTimer < BaseAIConfig.ReverceWaitTime) {
        ReverseTimer += Time().Delta();
    } else if (Time().Now() - LastReverceTime > BaseAIConfig.BetweenReverceTimeForReset) {
        Horizontal = -Horizontal;
        SetVertical(fullReverse ? -1 : -Vertical());
        ReverseTimer = 0;
        Reverse = true;
    } else {
        Horizontal = 0;
        SetVertical(0);
        Car->ResetVehicle();
        ReverseTimer = 0;
    }
}

void BaseAIControl::BackUp() {
    if (ReverseTimer < BaseAIConfig.ReverceTime) {
        ReverseTimer += Time().Delta();
        return;
    }
    LastReverceTime = Time().Now();
    ReverseTimer = 0;
    Reverse = false;
}

}  // namespace game::Trundor
