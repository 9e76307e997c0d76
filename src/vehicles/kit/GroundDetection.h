#pragma once

#include <unordered_map>

#include "core/Singleton.h"
#include "vehicles/kit/IGroundEntity.h"

namespace game::Trundor {

// Knows what kind of ground the objects of a scene are. It looks each one up once.
class GroundDetection : public Singleton<GroundDetection> {
public:
    GroundConfigRef DefaultGroundConfig;  // of all objects that say nothing

    static GroundConfigRef GetDefaultGroundConfig();            // makes the scene a detection if it has none
    static IGroundEntity* GetGroundEntity(GameObject& object);  // null: it says nothing

private:
    std::unordered_map<Ref<GameObject>, Ref<IGroundEntity>> GroundsDictionary;
};

}  // namespace game::Trundor
