#pragma once

#include "core/Singleton.h"

namespace game {

// The map of the player's way through the arena.
class PvpArenaArcsMap : public Singleton<PvpArenaArcsMap> {
public:
    Ref<Transform> CameraPoint;  // from where the player looks at it

    Vector3 GetCameraPosition() const { return CameraPoint ? CameraPoint->Position() : transform.Position(); }
};

}  // namespace game
