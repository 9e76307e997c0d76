#include "online/session/bl_ObjectPooling.h"

#include "engine/base/Log.h"
#include "engine/data/Resources.h"

namespace game::TarnwickOnline {

GameObject* bl_ObjectPooling::Instantiate(const std::string& name, Vector3 position, Quaternion rotation) {
    const GameObject* original = Resources().Load<GameObject>("Pooled/" + name);
    if (!original) {
        Log::Warning("The pool has no " + name);
        return nullptr;
    }
    GameObject& object = made.try_emplace(name, most).first->second.Take(*original, transform);
    object.GetTransform().SetParent(&transform);
    object.GetTransform().SetPose(position, rotation);
    object.GetTransform().SetLocalScale(original->GetTransform().LocalScale());  // may have grown with what was hit
    object.SetActive(true);
    return &object;
}

void bl_PoolObjectDeactivator::OnEnable() { StartRoutine(DisableInTime()); }

Routine bl_PoolObjectDeactivator::DisableInTime() {
    co_await Seconds(lifeTime);
    Disable();
}

void bl_PoolObjectDeactivator::Disable() {
    if (!Pooled) return Destroy(gameObject);
    gameObject.SetActive(false);
    if (const auto pool = bl_ObjectPooling::Instance()) transform.SetParent(&pool->transform);
}

}  // namespace game::TarnwickOnline
