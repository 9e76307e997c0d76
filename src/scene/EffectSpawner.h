#pragma once

// No scene of the game has it.

#include <map>
#include <string>

#include "core/Singleton.h"

namespace game {

// Plays effects by their name and knows them by a number.
class EffectSpawner : public NewestSingleton<EffectSpawner> {
public:
    int SpawnEffect(const std::string& effectName, Vector3 position);  // -1: there is no such effect
    void RemoveEffect(int id);

private:
    std::map<int, Ref<GameObject>> activeEffects;
    int nextEffectID = 0;
};

}  // namespace game
