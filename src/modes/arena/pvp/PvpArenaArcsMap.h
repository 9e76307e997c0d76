#pragma once

#include <vector>

#include "core/Singleton.h"

namespace game {

// The tower of the arena's map: an arc for every area that the player has behind him, with the main arc on top.
class PvpArenaArcsMap : public Singleton<PvpArenaArcsMap> {
public:
    Ref<Transform> CameraPoint;  // from where the player looks at the battle
    Ref<Transform> _mainArc, _mainArcTopPoint, _arcsParent;
    Ref<GameObject> _arcPrefab;

    Vector3 GetCameraPosition() const { return CameraPoint ? CameraPoint->Position() : transform.Position(); }
    // By the stage that is being played, counted over all areas. Arcs are never taken away.
    void SetArcsForAreaProgress(int currentProgress);

    void Wake() override;

private:
    void CreateArc(Vector3 position);

    std::vector<Ref<GameObject>> _arcsModels;
    Vector3 _arcOffset;  // from one arc to the next
    Vector3 _mainArcStartPosition;
};

}  // namespace game
