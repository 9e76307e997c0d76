#pragma once

#include "engine/base/Component.h"

namespace game::Logic::RepoMazeMod {

// The hit points of an object. At 0 the object is destroyed.
class Health : public Component {
public:
    float _maxHealth = 100;
    float CurrentHealth = 0;

    float MaxHealth() const { return _maxHealth; }
    void SetMaxHealth(float max);
    void Restore() { CurrentHealth = _maxHealth; }
    void TakeDamage(float damage);

    void Wake() override;

private:
    bool _initialized = false;
};

}  // namespace game::Logic::RepoMazeMod
