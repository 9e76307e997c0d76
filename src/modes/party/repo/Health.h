#pragma once

#include "engine/base/Component.h"

namespace game::Logic::RepoMazeMod {

// What is left of a thing. At nothing its object goes.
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
