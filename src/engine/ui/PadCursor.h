#pragma once

#include <optional>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/math/Geometry.h"

namespace engine {

class CanvasBrush;
class Selectable;

// Operates the canvases with a gamepad where there is nothing to play, or where the player has freed the choice. Once a
// pad is used, one control there is always chosen and framed: the cross and the left stick move the choice, A presses
// it as a finger would, and B does what Escape does.
class PadCursor {
public:
    // A new panel says where to begin. Its controls may still be on their way in.
    void Choose(GameObject& control);
    GameObject* Chosen() const { return chosen.Get(); }
    bool IsUsed() const { return used; }

    void Update();
    void Paint(CanvasBrush& brush) const;

private:
    static Vector2 ReadDirection();  // one of four, or zero
    static std::vector<Selectable*> FindControls();
    static Selectable* FindFirst();
    void Begin();
    void Move();
    void Lift();

    Ref<GameObject> chosen;
    bool used = false, visible = false;
    bool moves = false;  // the pad is for choosing
    Vector2 direction;
    bool holdsOn = false;  // the direction is from before and counts for nothing
    double seenAt = 0;     // when the choice could last be touched
    double moveAt = 0;     // when a direction that is held counts again
    bool isDown = false;
};

}  // namespace engine
