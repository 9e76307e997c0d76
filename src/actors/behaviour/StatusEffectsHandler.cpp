#include "actors/behaviour/StatusEffectsHandler.h"

#include <algorithm>
#include <string>

#include "core/LoggerHelper.h"
#include "engine/Forward.h"
#include "engine/base/EnumNames.h"

namespace game::CombatActors::StatusEffects {

static bool IsKept(StatusEffectType type) {
    switch (type) {
        case StatusEffectType::Death:
        case StatusEffectType::Frozen:
        case StatusEffectType::Levitation:
        case StatusEffectType::Fall:
        case StatusEffectType::Roped:
        case StatusEffectType::Balloons:
        case StatusEffectType::StickyRocket: return true;
        default: return false;
    }
}

void StatusEffectsHandler::AddEffect(StatusEffectType type) {
    if (IsKept(type) && !HasStatusEffect(type)) _statusEffects.push_back(type);
}

void StatusEffectsHandler::RemoveEffect(StatusEffectType type) { std::erase(_statusEffects, type); }

bool StatusEffectsHandler::HasStatusEffect(StatusEffectType type) const {
    return std::find(_statusEffects.begin(), _statusEffects.end(), type) != _statusEffects.end();
}

void StatusEffectsHandler::LogAllActiveEffects() const {
    for (StatusEffectType type : _statusEffects) LoggerHelper::Log("Status effect " + std::string(NameOf(type)));
}

}  // namespace game::CombatActors::StatusEffects
