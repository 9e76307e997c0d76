#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game {

class InteractableGravyObject;

// The body of a worm: a chain of parts that trails behind its head. It grows by one with each kill.
class WormAnimation : public Component {
public:
    // --- Designer's values ---
    Ref<Transform> _head;
    std::vector<Ref<Transform>> _bodyParts;  // from the head on
    float spacing = 1;                       // of its parts, against that of a worm of the usual thickness
    int _defaultSegments = 7;                // number of segments at the start
    float _smoothSpeed = 11;                 // the share of the way that a part catches up in a second
    float _yMaxHeadOffset = 0.3f;            // metres that the head may be above the first part
    float _rotationSmoothSpeed = 0.125f;     // the same for turning while it is held, in a sixtieth of a second

    void OnKill();
    void SetKills(int kills);  // grows as far as so many let it

    void Start() override;
    void LateUpdate() override;

    static MethodTable Methods();

private:
    // How far apart the parts are, in metres, at two sizes.
    static constexpr float MinScale = 0.46f, MaxScale = 3.15f, MinInterval = 0.7f, MaxInterval = 4.5f;

    void UpdateScale();

    std::vector<Vector3> _lastPositions;
    float _segmentDistance = 0.5f, _lastScaleValue = 0;
    int _kills = 0;
    Ref<InteractableGravyObject> _interactableGravyObject;
};

}  // namespace game
