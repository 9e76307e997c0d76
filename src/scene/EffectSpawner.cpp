#include "scene/EffectSpawner.h"

#include "engine/data/Resources.h"

namespace game {

int EffectSpawner::SpawnEffect(const std::string& effectName, Vector3 position) {
    GameObject* original = Resources().Load<GameObject>("Effects/" + effectName);
    if (!original) return -1;
    activeEffects[nextEffectID] = Ref<GameObject>(Instantiate(*original, position, Quaternion::Identity));
    return nextEffectID++;
}

void EffectSpawner::RemoveEffect(int id) {
    const auto effect = activeEffects.find(id);
    if (effect == activeEffects.end()) return;
    Destroy(effect->second);
    activeEffects.erase(effect);
}

}  // namespace game
