#include "vehicles/damage/DamageableObject.h"

#include "engine/math/MathHelpers.h"
#include "engine/render/MeshRenderer.h"
#include "vehicles/damage/MoveableDO.h"

namespace game::Trundor {

void DamageableObject::InitDamageObject() {
    if (IsInited) return;
    IsInited = true;
    InitHealth = Health;
    HealthPercent = 1;
}

float DamageableObject::GetClampedDamage(float damage) const { return std::clamp(damage, 0.0f, MaxDamage); }

void DamageableObject::SetDamage(float damage) {
    if (IsDead()) return;
    damage = GetClampedDamage(damage);
    Health -= damage;
    // Glass has no first health to compare with: it counts as whole or broken.
    HealthPercent = IsDead() ? 0 : InitHealth > 0 ? Math::Clamp01(Health / InitHealth) : 1;
    OnChangeHealthAction(-damage);
    if (IsDead()) Death();
}

void DamageableObject::SetHealthPercent(float part) {
    if (!IsInited || part == HealthPercent) return;
    const float before = std::exchange(Health, part * InitHealth);
    HealthPercent = part;
    OnChangeHealthAction(Health - before);
}

void DamageableObject::Kill() {
    if (IsDead()) return;
    HealthPercent = 0;
    OnChangeHealthAction(-std::exchange(Health, 0));
    Death();
}

void DamageableObject::Death() {
    OnDeathAction();
    DoDeath();
}

Vector3 DamageableObject::LocalCenterPoint() {
    if (localCenterPoint) return *localCenterPoint;
    Vector3 sum;
    const auto* view = GetComponent<MeshRenderer>();
    if (view && view->mesh && !view->mesh->vertices.empty()) {
        for (const auto& vertex : view->mesh->vertices) sum += vertex;
        sum /= float(view->mesh->vertices.size());
    }
    localCenterPoint = sum;
    return sum;
}

void DamageableObjectData::TrySetMaxDamage(float damage) { Damage = std::max(Damage, damage); }

void DamageableObjectData::ApplyDamage() {
    if (Damage > 0 && DamageableObject) DamageableObject->SetDamage(Damage);
    Damage = 0;
}

void MoveableDO::MoveObject(Vector3 offset) { transform.SetLocalPosition(transform.LocalPosition() + offset); }

}  // namespace game::Trundor
