#pragma once

#include <map>
#include <string>

#include "engine/base/Component.h"
#include "engine/base/Static.h"

namespace game {

// Plays effects by their name and knows them by a number.
class EffectSpawner : public Component {
public:
    static EffectSpawner* Instance() { return instance->Get(); }

    int SpawnEffect(const std::string& effectName, Vector3 position);  // -1: there is no such effect
    void RemoveEffect(int id);

    void Wake() override { instance = Ref<EffectSpawner>(this); }

private:
    static inline Static<Ref<EffectSpawner>> instance;
    std::map<int, Ref<GameObject>> activeEffects;
    int nextEffectID = 0;
};

}  // namespace game
