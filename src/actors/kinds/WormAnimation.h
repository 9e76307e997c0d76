#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game {

class InteractableGravyObject;

// The body of a worm: a chain of segments that follows its head. It grows by one segment with each kill.
class WormAnimation : public Component {
public:
    // --- Designer's values ---
    Ref<Transform> _head;
    std::vector<Ref<Transform>> _bodyParts;  // from the head on
    float spacing = 1;             // factor for the distance between the segments; 1: for a worm of the usual thickness
    int _defaultSegments = 7;      // number of segments at the start
    float _smoothSpeed = 11;       // share of the remaining way that a segment moves in a second
    float _yMaxHeadOffset = 0.3f;  // metres that the head may be above the first part
    // Share of the remaining turn that the worm makes in a sixtieth of a second while the gravity gun holds it.
    float _rotationSmoothSpeed = 0.125f;

    void OnKill();
    void SetKills(int kills);  // shows the segments for this number of kills

    void Start() override;
    void LateUpdate() override;

    static MethodTable Methods();

private:
    // The distance between the segments, in metres, at the smallest and the largest scale.
    static constexpr float MinScale = 0.46f, MaxScale = 3.15f, MinInterval = 0.7f, MaxInterval = 4.5f;

    void UpdateScale();

    std::vector<Vector3> _lastPositions;
    float _segmentDistance = 0.5f, _lastScaleValue = 0;
    int _kills = 0;
    Ref<InteractableGravyObject> _interactableGravyObject;
};

}  // namespace game
