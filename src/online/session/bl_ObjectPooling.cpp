#include "online/session/bl_ObjectPooling.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/data/Resources.h"

namespace game::TarnwickOnline {

GameObject* bl_ObjectPooling::Instantiate(const std::string& name, Vector3 position, Quaternion rotation) {
    auto& kind = made[name];
    std::erase_if(kind, [](const Ref<GameObject>& object) { return !object; });
    auto free = std::ranges::find_if(kind, [](const Ref<GameObject>& object) { return !object->ActiveSelf(); });
    if (free == kind.end() && kind.size() >= most) free = kind.begin();
    Ref<GameObject> object;
    if (free != kind.end()) {
        object = *free;
        kind.erase(free);
    } else if (GameObject* original = Resources().Load<GameObject>("Pooled/" + name)) {
        object = engine::Instantiate(*original, &transform);
    } else {
        Log::Warning("The pool has no " + name);
        return nullptr;
    }
    kind.push_back(object);
    object->SetActive(false);
    object->GetTransform().SetParent(&transform);
    object->GetTransform().SetPose(position, rotation);
    object->SetActive(true);
    return object.Get();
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
