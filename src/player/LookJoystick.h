#pragma once

#include <map>

#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Static.h"
#include "engine/ui/Pointer.h"

namespace game {

// The area that the player drags over to look round. Everything that turns with it reads the drag of the frame here.
// Each finger on it turns the view, so one can fire while another one looks.
class LookJoystick : public Component, public HandlesPress {
public:
    static Vector2 DeltaPos() { return *deltaPos; }  // drag in this frame, in canvas units
    static inline Static<Event<Vector2>> OnMove;

    bool IsPressed() const { return !fingers.empty(); }

    // Buttons on the area pass their pointer on to it, so that the same finger presses and looks, until it is lifted.
    void OnPointerDown(Pointer& pointer) override;
    void OnPointerUp(Pointer& pointer) override;

    void Start() override;
    void OnEnable() override;
    void OnDisable() override { Rest(); }
    void Update() override;

private:
    void Rest();

    static inline Static<Vector2> deltaPos{Vector2()};

    std::map<int, Vector2> fingers;  // by the id of the pointer: where it was in the last frame
};

}  // namespace game
