#include "vehicles/kit/GroundDetection.h"

#include "engine/base/Log.h"
#include "vehicles/kit/Settings.h"

namespace game::Trundor {

GroundConfigRef GroundDetection::GetDefaultGroundConfig() {
    if (!Instance()) {
        const auto& made = B::ResourcesSettings().DefaultGroundDetection;
        if (!made) return nullptr;
        Instantiate(*made);
        Log::Info("GroundDetection has been created");
    }
    return Instance() ? Instance()->DefaultGroundConfig : nullptr;
}

IGroundEntity* GroundDetection::GetGroundEntity(GameObject& object) {
    const Ref<GroundDetection> detection = Instance();
    if (!detection) {
        Log::Error("Scene without GroundDetection");
        return nullptr;
    }
    const Ref<GameObject> key(object);
    const auto known = detection->GroundsDictionary.find(key);
    if (known != detection->GroundsDictionary.end()) return known->second.Get();
    return (detection->GroundsDictionary[key] = Ref<IGroundEntity>(object.GetComponent<IGroundEntity>())).Get();
}

}  // namespace game::Trundor
