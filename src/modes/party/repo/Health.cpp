#include "modes/party/repo/Health.h"

#include <algorithm>

namespace game::Logic::RepoMazeMod {

void Health::Wake() {
    if (!_initialized) Restore();
}

void Health::SetMaxHealth(float max) {
    _initialized = true;
    _maxHealth = CurrentHealth = max;
}

void Health::TakeDamage(float damage) {
    CurrentHealth = std::max(CurrentHealth - damage, 0.0f);
    if (CurrentHealth == 0) Destroy(gameObject);
}

}  // namespace game::Logic::RepoMazeMod
