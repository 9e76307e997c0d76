#pragma once

// No scene of the game has this component.

#include <map>
#include <string>

#include "core/Singleton.h"

namespace game {

// Plays effects by their name. Each running effect has a number.
class EffectSpawner : public NewestSingleton<EffectSpawner> {
public:
    // Returns its number, or -1 if there is no such effect.
    int SpawnEffect(const std::string& effectName, Vector3 position);
    void RemoveEffect(int id);

private:
    std::map<int, Ref<GameObject>> activeEffects;
    int nextEffectID = 0;
};

}  // namespace game
