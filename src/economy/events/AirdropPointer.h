#pragma once

#include "engine/base/Component.h"

namespace game {

// An arrow above something that the player should find. It is visible through walls. The farther away the player is,
// the higher the arrow floats and the larger it is.
class AirdropPointer : public Component {
public:
    Ref<Transform> _pointer;
    float _pointerHeight = 1.7f;          // metres, at a scale of 1
    float _minPosY = 2.8f, _maxPosY = 8;  // metres above the thing if the player is 5 m and 100 m away

    void Show(float duration);  // real seconds; 0: until Hide is called
    void Hide();

    void Update() override;

private:
    float SizeFor(const Camera& view) const;
    Routine ShowFor(float seconds);

    RoutineHandle _showPointerCoroutine;
};

}  // namespace game
