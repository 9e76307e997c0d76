#pragma once

#include <unordered_map>

#include "core/Singleton.h"
#include "vehicles/kit/IGroundEntity.h"

namespace game::Trundor {

// Knows what kind of ground the objects of a scene are. It searches each object once.
class GroundDetection : public Singleton<GroundDetection> {
public:
    GroundConfigRef DefaultGroundConfig;  // the ground of all objects without an IGroundEntity

    static GroundConfigRef GetDefaultGroundConfig();            // adds a GroundDetection to the scene if it has none
    static IGroundEntity* GetGroundEntity(GameObject& object);  // null: the object names no ground

private:
    std::unordered_map<Ref<GameObject>, Ref<IGroundEntity>> GroundsDictionary;
};

}  // namespace game::Trundor
