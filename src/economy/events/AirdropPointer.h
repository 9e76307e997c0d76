#pragma once

#include "engine/base/Component.h"

namespace game {

// An arrow above something that the player looks for, seen through everything. The farther he is, the higher it floats
// and the larger it is.
class AirdropPointer : public Component {
public:
    Ref<Transform> _pointer;
    float _pointerHeight = 1.7f;          // metres, at its own size
    float _minPosY = 2.8f, _maxPosY = 8;  // metres above the thing, for a player 5 and 100 m away

    void Show(float duration);  // real seconds; 0: until it is hidden
    void Hide();

    void Update() override;

private:
    float SizeFor(const Camera& view) const;
    Routine ShowFor(float seconds);

    RoutineHandle _showPointerCoroutine;
};

}  // namespace game
