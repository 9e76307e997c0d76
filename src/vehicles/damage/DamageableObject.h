#pragma once

#include <cmath>
#include <optional>

#include "engine/base/Component.h"
#include "engine/base/Event.h"

namespace game::Trundor {

// A part of a vehicle that can break by itself: an engine, a window, a lamp, a wheel. It can die only once.
class DamageableObject : public Component {
public:
    float Health = 100;
    float MaxDamage = INFINITY;  // the most that one hit can do

    Event<float> OnChangeHealthAction;  // the change: negative for damage
    Event<> OnDeathAction;

    float HealthPercent = 1;  // 0 to 1
    bool IsDead() const { return Health <= 0; }
    Vector3 LocalCenterPoint();  // middle of the part's mesh, in its own coordinates

    virtual void InitDamageObject();    // called when the part wakes, or earlier
    void SetHealthPercent(float part);  // takes the health that the vehicle's controller reports
    virtual void SetDamage(float damage);
    float GetClampedDamage(float damage) const;
    void Kill();   // kills the part, whatever health it has
    void Death();  // does what happens when the part is destroyed, without a loss of health
    virtual void DoDeath() {}

    void Wake() override { InitDamageObject(); }

protected:
    float InitHealth = 0;
    bool IsInited = false;

private:
    std::optional<Vector3> localCenterPoint;
};

// The damage that a part takes during one collision: only the largest of all its hits counts.
struct DamageableObjectData {
    Ref<game::Trundor::DamageableObject> DamageableObject;
    float Damage = 0;

    void TrySetMaxDamage(float damage);
    void ApplyDamage();
};

}  // namespace game::Trundor
