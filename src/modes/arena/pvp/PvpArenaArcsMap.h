#pragma once

#include <vector>

#include "core/Singleton.h"

namespace game {

// The tower on the arena's map: one arc for each area that the player has completed, with the main arc on top.
class PvpArenaArcsMap : public Singleton<PvpArenaArcsMap> {
public:
    Ref<Transform> CameraPoint;  // the place from which the player watches the battle
    Ref<Transform> _mainArc, _mainArcTopPoint, _arcsParent;
    Ref<GameObject> _arcPrefab;

    Vector3 GetCameraPosition() const { return CameraPoint ? CameraPoint->Position() : transform.Position(); }
    // Adds the missing arcs. `currentProgress` is the current stage, counted over all areas. Arcs are never removed.
    void SetArcsForAreaProgress(int currentProgress);

    void Wake() override;

private:
    void CreateArc(Vector3 position);

    std::vector<Ref<GameObject>> _arcsModels;
    Vector3 _arcOffset;  // from one arc to the next
    Vector3 _mainArcStartPosition;
};

}  // namespace game
