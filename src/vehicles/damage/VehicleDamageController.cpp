#include "vehicles/damage/VehicleDamageController.h"

#include <algorithm>
#include <cmath>
#include <sstream>
#include <stdexcept>

#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collision.h"
#include "engine/physics/MeshCollider.h"
#include "online/session/Allowance.h"
#include "vehicles/damage/DetachableObject.h"
#include "vehicles/damage/MoveableDO.h"
#include "vehicles/effects/VehicleSFX.h"
#include "vehicles/effects/VehicleVFX.h"
#include "vehicles/kit/Car.h"

namespace game::Trundor {

// --- Finding everything that can be dented ---

void VehicleDamageController::Start() {
    const auto isSpared = [this](const Transform& part) {
        return std::ranges::any_of(IgnoreFindInChildsMeshesAndColliders,
                                   [&](const auto& spared) { return spared && part.IsChildOf(*spared); });
    };
    for (MeshRenderer* looks : GetComponentsInChildren<MeshRenderer>(true)) {
        if (!looks->mesh || std::ranges::count(IgnoreDeformMeshes, Ref(*looks)) || isSpared(looks->transform)) continue;
        auto* solid = looks->GetComponent<engine::MeshCollider>();
        // A smaller shape that stands for a part of the visible mesh is dented by itself.
        if (solid && (solid->GetMesh() != looks->mesh || std::ranges::count(IgnoreDeformColliders, Ref(*solid))))
            solid = nullptr;
        DamageableMeshes.push_back({looks->transform, *looks, Ref<engine::MeshCollider>(solid), looks->mesh});
    }
    for (auto* solid : GetComponentsInChildren<engine::MeshCollider>(true)) {
        const bool taken =
            std::ranges::any_of(DamageableMeshes, [&](const auto& each) { return each.MeshCollider == solid; });
        if (taken || !solid->GetMesh() || std::ranges::count(IgnoreDeformColliders, Ref(*solid)) ||
            isSpared(solid->transform))
            continue;
        DamageableMeshes.push_back({solid->transform, {}, *solid, solid->GetMesh()});
    }
    for (auto* part : GetComponentsInChildren<DetachableObject>()) DetachableObjects.emplace_back(part);
    for (auto* part : GetComponentsInChildren<MoveableDO>(true)) MoveObjects.emplace_back(part);
    for (auto* part : GetComponentsInChildren<DamageableObject>())
        DamageableObjects.push_back({Ref<DamageableObject>(part), 0});

    Vector3 sum;
    size_t count = 0;
    for (const DamageMeshData& part : DamageableMeshes) {
        for (const Vector3& vertex : part.Mesh->vertices)
            sum += transform.InverseTransformPoint(part.Place->TransformPoint(vertex));
        count += part.Mesh->vertices.size();
    }
    if (count) LocalCenterPoint = sum / float(count);
    hasStarted = true;
    ShowLast(lastDents.size());  // a device that has just joined was told of the dents before this component started
}

Vector3 VehicleDamageController::CenterPoint() const { return transform.TransformPoint(LocalCenterPoint); }

// --- Collisions ---

void VehicleDamageController::OnCollisionEnter(const Collision& collision) { TakeCollision(collision, false); }
void VehicleDamageController::OnCollisionStay(const Collision& collision) { TakeCollision(collision, true); }

void VehicleDamageController::TakeCollision(const Collision& collision, bool isStay) {
    const Body* own = GetComponent<Body>();
    if (own && own->IsInHeap()) return;  // in a heap all vehicles press upon each other, and the damage would never end
    const Vector3 press = Vector3::ClampLength(collision.impulse * 0.001f, MaxImpulseMagnitude);
    const float speed = collision.relativeVelocity.Length(), pressure = press.Length();
    if (std::max(speed, isStay ? pressure : 0) * DamageFactor <= 1) return;
    // A car that is stuck in a wall is damaged once, however long the contact lasts. OnCollisionStay pauses while both
    // bodies sleep, and the contact is not a new one when they wake.
    const bool rests = own && !own->IsKinematic() && own->Velocity() == Vector3::Zero;
    const double now = Time().Now(), lastPress = std::exchange(LastPressTime, rests ? INFINITY : now);
    const bool isNew = isStay ? now - lastPress >= RestBetweenPresses : now - LastHitTime >= MinTimeBetweenCollisions;
    if (!isNew || !DecidesFor(gameObject)) return;

    DamageData damage;
    if (own && collision.body && !collision.body->IsKinematic()) {
        const float ratio = Math::Clamp01(collision.body->Mass() / own->Mass());
        if (ratio <= 0.1f) damage.MassFactor = std::sqrt(ratio);
    }
    const int count = std::min(MaxContactPoints, int(collision.contacts.size()));
    for (int i = 0; i < count; ++i) {
        const ContactPoint& contact = collision.contacts[i];
        const bool pressed = isStay && pressure > speed;
        damage.DamagePoint = contact.point;
        damage.DamageForce = pressed ? press : collision.relativeVelocity;
        damage.SurfaceNormal = pressed ? press.Normalized() : contact.normal;
        // The force of a lasting touch may point either way; a dent always goes inwards.
        if (isStay && Vector3::Dot(damage.DamageForce, contact.point - CenterPoint()) > 0) {
            damage.DamageForce = -damage.DamageForce;
            damage.SurfaceNormal = -damage.SurfaceNormal;
        }
        SetDamage(damage);
    }
    const auto felt = std::exchange(blows, {});
    if (felt.empty()) return;  // no damage was done: a car that only brushes past something may hit a wall right after
    FinalizeDamage();
    LastHitTime = now;
    if (IsShared(gameObject)) TellOthers(felt);
}

// --- The others in the room ---

static constexpr size_t dentsTold = 8;  // number of dents that players who join later get to see
static constexpr int mostDents = 1'000'000'000;

MethodTable VehicleDamageController::Methods() {
    return Component::Methods().With({{"ShowDents", &VehicleDamageController::ShowDents, Caller::OwnerOrHost},
                                      {"TellDents", &VehicleDamageController::TellDents}});
}

void VehicleDamageController::TellOthers(const std::vector<DamageData>& blows) {
    if (dentCount >= mostDents) return;
    dentCount += int(blows.size());
    for (const DamageData& blow : blows)
        lastDents.push_back({transform.InverseTransformPoint(blow.DamagePoint),
                             transform.InverseTransformDirection(blow.DamageForce * blow.MassFactor),
                             transform.InverseTransformDirection(blow.SurfaceNormal)});
    if (lastDents.size() > dentsTold) lastDents.erase(lastDents.begin(), lastDents.end() - dentsTold);
    if (!std::exchange(hasDentsToTell, true)) TellDents();
}

void VehicleDamageController::TellDents() {
    if (!Realtime().MaySayMore()) return CallLater(&VehicleDamageController::TellDents, 0.5f);
    hasDentsToTell = false;
    if (!DecidesFor(gameObject)) return;  // another device controls the vehicle by now
    std::string text;
    for (const DamageData& dent : lastDents)
        for (const Vector3 part : {dent.DamagePoint, dent.DamageForce, dent.SurfaceNormal})
            text += CustomGameplayTools::ToText(part) + ";";
    CustomGameplayTools::InvokeActionForAllGameTypes(&VehicleDamageController::ShowDents, this, {dentCount, text},
                                                     Target::Others.LatestOnly());
}

void VehicleDamageController::ShowDents(int count, const std::string& last, const CallInfo& info) {
    static Static<Allowance> heard{10.0, 20.0};
    if (count <= dentCount || count > mostDents || !heard->Take(Id())) return;
    std::vector<Vector3> parts;
    std::istringstream text(last);
    try {
        for (std::string part; parts.size() < 3 * dentsTold && std::getline(text, part, ';');)
            parts.push_back(CustomGameplayTools::StringToVector3(part));
    } catch (const std::invalid_argument&) {
        return;  // the text is not one that the game sends
    }
    constexpr float most = 1000;  // metres, or metres a second
    if (!std::ranges::all_of(parts, [](Vector3 part) { return part.Length() < most; })) return;
    lastDents.clear();
    for (size_t i = 0; i + 2 < parts.size(); i += 3) lastDents.push_back({parts[i], parts[i + 1], parts[i + 2]});
    const auto missed = size_t(count - std::exchange(dentCount, count));
    if (!hasStarted || lastDents.empty()) return;
    ShowLast(std::min(missed, lastDents.size()));
    if (info.replayed) return;
    const Vector3 place = transform.TransformPoint(lastDents.back().DamagePoint);
    const float speed = lastDents.back().DamageForce.Length();
    if (auto* sounds = GetComponentInChildren<VehicleSFX>()) sounds->PlayBlow(gameObject.Layer(), place, speed);
    if (auto* looks = GetComponentInChildren<VehicleVFX>()) looks->ShowSparks(gameObject.Layer(), place, speed);
}

void VehicleDamageController::ShowLast(size_t dents) {
    for (size_t i = lastDents.size() - dents; i < lastDents.size(); ++i) {
        const DamageData& dent = lastDents[i];
        SetDamage({transform.TransformPoint(dent.DamagePoint), transform.TransformDirection(dent.DamageForce),
                   transform.TransformDirection(dent.SurfaceNormal)});
    }
    const auto* car = GetComponent<Car>();
    for (DamageableObjectData& part : DamageableObjects)  // the car itself tells how its engine is
        if (car && part.DamageableObject == car->EngineDamageableObject) part.Damage = 0;
    FinalizeDamage();
    blows.clear();
}

// --- What a blow does ---

void VehicleDamageController::SetDamage(const DamageData& damage) {
    const Vector3 force = Vector3::ClampLength(damage.DamageForce, MaxCollisionMagnitude);
    const Vector3 way = force.Normalized(), inwards = (CenterPoint() - damage.DamagePoint).Normalized();
    const float hit = Math::Clamp01(Vector3::Dot(damage.SurfaceNormal, way)) * (Vector3::Dot(way, inwards) + 1) * 0.3f;
    if (hit <= 0.02f) return;
    const float strength = force.Length() * DamageFactor * damage.MassFactor;
    const float radius = MaxDeformRadiusInMaxMag * strength / MaxCollisionMagnitude;
    const float depth = DamageFactor * hit * 0.01f;
    // Returns which part of the damage is left at this squared distance; below 0 out of reach.
    const auto reach = [&](float sqrDistance) {
        return sqrDistance < radius * radius ? DamageDistanceCurve(sqrDistance / (radius * radius)) : -1;
    };

    for (DamageMeshData& part : DamageableMeshes) {
        if (!part.Place) continue;
        const Vector3 point = part.Place->InverseTransformPoint(damage.DamagePoint);
        if (!part.Mesh->GetBounds().Intersects({point, Vector3::One * (radius / 2)})) continue;
        Dent(part, point, part.Place->InverseTransformVector(force) * depth * DeformMultiplier, reach);
    }
    const auto distanceTo = [&](DamageableObject& part) {
        return (part.transform.TransformPoint(part.LocalCenterPoint()) - damage.DamagePoint).SqrLength();
    };
    for (DamageableObjectData& part : DamageableObjects) {
        if (!part.DamageableObject || part.DamageableObject->IsDead()) continue;
        if (const float left = reach(distanceTo(*part.DamageableObject)); left > 0)
            part.TrySetMaxDamage(strength * left * hit);
    }
    for (const Ref<MoveableDO>& part : MoveObjects) {
        if (!part || part->IsDead()) continue;
        if (const float left = reach(distanceTo(*part)); left > 0)
            part->MoveObject(part->transform.InverseTransformVector(force) * depth * left * DeformMultiplier);
    }
    for (const Ref<DetachableObject>& part : DetachableObjects) {
        if (!part) continue;
        const Vector3 point = part->transform.InverseTransformPoint(damage.DamagePoint);
        for (const Vector3& place : std::vector(part->DamageCheckPoints))
            if (const float left = reach((place - point).SqrLength()); left > 0)
                part->SetDamageForce(strength * hit * left);
    }
    blows.push_back(damage);
    OnDamageAction(damage);
}

void VehicleDamageController::Dent(DamageMeshData& part, Vector3 point, Vector3 push, const auto& reach) {
    for (size_t i = 0; i < part.Mesh->vertices.size(); ++i) {
        const Vector3 vertex = part.Mesh->vertices[i];
        const float left = reach((vertex - point).SqrLength());
        if (left <= 0) continue;
        if (!part.Own) {  // until the first dent the mesh is shared with other vehicles
            part.Whole = std::exchange(part.Mesh, std::make_shared<Mesh>(*part.Mesh));
            part.Own = true;
        }
        const float noise = UseNoise ? Math::PerlinNoise(NoiseSize * vertex.x, NoiseSize * vertex.y) + 0.5f : 1;
        constexpr float deepest = 0.35f;  // metres; so the cabin stays round the people in it
        const Vector3 whole = part.Whole->vertices[i];
        part.Mesh->vertices[i] = whole + Vector3::ClampLength(vertex + push * left * noise - whole, deepest);
        part.Damaged = true;
    }
}

void VehicleDamageController::FinalizeDamage() {
    for (DamageMeshData& part : DamageableMeshes) {
        if (!std::exchange(part.Damaged, false)) continue;
        if (CalculateNormals) part.Mesh->RecalculateNormals();
        part.Mesh->Changed();
        if (part.Filter) part.Filter->mesh = part.Mesh;
        if (part.MeshCollider) part.MeshCollider->SetMesh(part.Mesh);
    }
    for (DamageableObjectData& part : DamageableObjects) part.ApplyDamage();
}

void VehicleDamageController::CopySettings(const VehicleDamageController& other) {
    DamageFactor = other.DamageFactor;
    MaxCollisionMagnitude = other.MaxCollisionMagnitude;
    MaxImpulseMagnitude = other.MaxImpulseMagnitude;
    MaxDeformRadiusInMaxMag = other.MaxDeformRadiusInMaxMag;
    DeformMultiplier = other.DeformMultiplier;
    MaxContactPoints = other.MaxContactPoints;
    MinTimeBetweenCollisions = other.MinTimeBetweenCollisions;
    DamageDistanceCurve = other.DamageDistanceCurve;
    UseNoise = other.UseNoise;
    NoiseSize = other.NoiseSize;
    CalculateNormals = other.CalculateNormals;
}

}  // namespace game::Trundor
