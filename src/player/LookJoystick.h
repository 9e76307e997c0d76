#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/ui/Pointer.h"

namespace game {

// The area that the player drags over to look round. Everything that turns with it reads the drag of the frame here.
class LookJoystick : public Component, public HandlesPress {
public:
    static Vector2 DeltaPos() { return *deltaPos; }  // drag in this frame, in canvas units
    static inline Static<Event<Vector2>> OnMove;

    bool IsPressed() const { return _pressed; }

    // Buttons on the area pass their pointer on to it, so that the same finger presses and looks.
    void OnPointerDown(Pointer& pointer) override;
    void OnPointerUp(Pointer&) override { CancellPress(); }
    void CancellPress();

    void Start() override;
    void OnEnable() override { CancellPress(); }
    void OnDisable() override { CancellPress(); }
    void Update() override;

private:
    static inline Static<Vector2> deltaPos{Vector2()};

    int pointerId = 0;
    Vector2 _lastPos;
    bool _pressed = false;
};

}  // namespace game
