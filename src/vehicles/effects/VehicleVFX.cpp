#include "vehicles/effects/VehicleVFX.h"

#include <cmath>

#include "core/UsualFrame.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Log.h"
#include "engine/base/RandomSource.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Collision.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/TrailRenderer.h"
#include "vehicles/kit/VehicleController.h"
#include "vehicles/kit/Wheel.h"

namespace game::Trundor {

void VehicleVFX::Wake() {
    if (TrailRef) TrailRef->gameObject.SetActive(false);
    Vehicle = Ref<VehicleController>(GetComponentInParent<VehicleController>(true));
    if (!Vehicle) {
        Log::Error("[" + Name() + "] VehicleVFX without VehicleController in parent");
        SetEnabled(false);
        return;
    }
    Vehicle->ResetVehicleAction.Add(*this, &VehicleVFX::ResetAllTrails);
    Vehicle->CollisionAction.Add(*this, &VehicleVFX::PlayCollisionParticles);
    Vehicle->CollisionStayAction.Add(*this, &VehicleVFX::CollisionStay);
    ParentForEffects = GameObject::Create("Effects for " + Vehicle->Name()).GetTransform();
}

void VehicleVFX::OnDestroy() {
    if (ParentForEffects) Destroy(ParentForEffects->gameObject);
}

// --- Tyres ---

void VehicleVFX::Update() {
    puffsDue += Time().Delta() / UsualFrame;
    puffs = int(puffsDue);
    puffsDue -= float(puffs);
    if (!Vehicle) return;
    const float random = Random().Value();
    for (const Ref<Wheel>& wheel : Vehicle->Wheels) {
        if (!wheel) continue;
        const bool skids = Vehicle->Skids(*wheel);
        if (Vehicle->VehicleIsVisible() && !wheel->IsDead()) EmitUnder(*wheel, skids, random);
        if (Vehicle->UseTrails)
            UpdateTrail(*wheel, !wheel->IsDead() && !wheel->StopEmitFX && wheel->IsGrounded() && skids);
    }
}

void VehicleVFX::EmitUnder(const Wheel& wheel, bool skids, float random) {
    const GroundConfigRef& ground = wheel.CurrentGroundConfig();
    ParticleSystem* dust = ground ? DustOf(skids ? ground->SlipParticles : ground->IdleParticles) : nullptr;
    if (!dust) return;
    const float heat = ground->TemperatureDependent ? wheel.WheelTemperature : 1;
    const float speed = ground->SpeedDependent && !skids ? Math::Clamp01(Vehicle->CurrentSpeed / 30) : 1;
    const float amount = random * heat * speed;
    const WheelHit& hit = wheel.GetHit();
    Particle particle;
    particle.position = wheel.transform.Position().WithY(wheel.HitPoint.y);
    particle.velocity = hit.sidewaysDirection * hit.sidewaysSlip - hit.forwardDirection * hit.forwardSlip;
    particle.size = std::max(amount * dust->startSize.high, 1.0f);
    particle.lifetime = amount * dust->startLifetime.high;
    particle.color = dust->startColor;
    if (wheel.IsGrounded() && particle.lifetime > 0.05f)
        for (int i = 0; i < puffs; ++i) dust->Emit(particle);
}

// Returns the vehicle's own copy of the particles that a ground throws up; null if there are none.
ParticleSystem* VehicleVFX::DustOf(const Ref<GameObject>& original) {
    if (!original) return nullptr;
    Ref<ParticleSystem>& own = dusts[original];
    if (!own) own = Ref<ParticleSystem>(Instantiate(*original, ParentForEffects.Get()).GetComponent<ParticleSystem>());
    return own.Get();
}

void VehicleVFX::UpdateTrail(Wheel& wheel, bool hasSlip) {
    if (!hasSlip) {
        const auto ended = ActiveTrails.find(Ref<Wheel>(wheel));
        if (ended == ActiveTrails.end()) return;
        if (ended->second) SetTrailAsFree(*ended->second);
        ActiveTrails.erase(ended);
        return;
    }
    if (!TrailRef || !wheel.WheelView) return;
    Ref<TrailRenderer>& trail = ActiveTrails[Ref<Wheel>(wheel)];
    const Vector3 above = wheel.WheelView->Position() + wheel.transform.Up() * (0.05f - wheel.Radius());
    if (!trail) {
        trail = GetTrail(above);
        trail->transform.SetParent(&wheel.transform);
    }
    trail->transform.SetPosition(above);
}

TrailRenderer& VehicleVFX::GetTrail(Vector3 startPos) {
    std::erase_if(FreeTrails, [](const auto& each) { return !each; });
    Ref<TrailRenderer> trail;
    if (FreeTrails.empty()) {
        trail =
            Ref<TrailRenderer>(Instantiate(TrailRef->gameObject, ParentForEffects.Get()).GetComponent<TrailRenderer>());
    } else {
        trail = FreeTrails.front();
        FreeTrails.erase(FreeTrails.begin());
    }
    trail->transform.SetPosition(startPos);
    trail->gameObject.SetActive(true);
    trail->Clear();
    return *trail;
}

void VehicleVFX::SetTrailAsFree(TrailRenderer& trail) { StartRoutine(WaitTrail(Ref<TrailRenderer>(trail))); }

void VehicleVFX::ResetAllTrails() {
    for (auto& [wheel, trail] : std::exchange(ActiveTrails, {}))
        if (trail) SetTrailAsFree(*trail);
}

Routine VehicleVFX::WaitTrail(Ref<TrailRenderer> trail) {
    trail->transform.SetParent(ParentForEffects.Get());
    co_await Seconds(trail->time);
    if (!trail) co_return;
    trail->Clear();
    trail->gameObject.SetActive(false);
    FreeTrails.push_back(trail);
}

// --- Blows ---

void VehicleVFX::CollisionStay(VehicleController& vehicle, const Collision& collision) {
    if (vehicle.CurrentSpeed >= 1) PlayCollisionParticles(vehicle, collision);
}

void VehicleVFX::PlayCollisionParticles(VehicleController& vehicle, const Collision& collision) {
    if (!vehicle.VehicleIsVisible() || collision.contacts.empty() ||
        Time().Now() - LastCollisionTime < MinTimeBetweenCollisions)
        return;
    LastCollisionTime = Time().Now();
    const float strength = std::abs(Vector3::Dot(collision.relativeVelocity, collision.contacts.front().normal));
    for (const ContactPoint& contact : collision.contacts)
        ShowSparks(collision.Object().Layer(), contact.point, strength);
}

void VehicleVFX::ShowSparks(int layer, Vector3 place, float strength) {
    ParticleSystem* sparks = GetParticlesForCollision(layer, strength);
    if (!sparks) return;
    sparks->transform.SetPosition(place);
    sparks->Play();
}

ParticleSystem* VehicleVFX::GetParticlesForCollision(int layer, float magnitude) const {
    for (const CollissionParticles& rule : CollisionParticlesList)
        if (rule.CollisionLayer >> layer & 1 && magnitude >= rule.MinMagnitudeCollision &&
            magnitude < rule.MaxMagnitudeCollision)
            return rule.Particles.Get();
    return DefaultCollisionParticles.Get();
}

}  // namespace game::Trundor
