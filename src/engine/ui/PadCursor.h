#pragma once

#include <optional>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/math/Geometry.h"

namespace engine {

class CanvasBrush;
class Selectable;

// Lets the player operate the canvases with a gamepad: in menus and windows, and during play once he has pressed the
// button for choosing controls. Once a gamepad was used, one control is always chosen and framed. The D-pad and the
// left stick choose another one, A presses it as a finger would, and B does what Escape does.
class PadCursor {
public:
    // Chooses a control, such as the first one of a new panel. It may still be fading in.
    void Choose(GameObject& control);
    GameObject* Chosen() const { return chosen.Get(); }
    bool IsUsed() const { return used; }

    void Update();
    void Paint(CanvasBrush& brush) const;

private:
    Vector2 ReadDirection() const;  // one of four directions, or zero
    static std::vector<Selectable*> FindControls();
    static Selectable* FindFirst();
    void Begin();
    void Move();
    void Lift();

    Ref<GameObject> chosen;
    bool used = false, visible = false;
    bool moves = false;  // whether the gamepad chooses controls now, rather than plays
    Vector2 direction;
    bool holdsOn = false;  // the direction was held before the choice began, so it has no effect until it is let go
    double seenAt = 0;     // real time when the chosen control could last be touched
    double moveAt = 0;     // real time when a held direction moves the choice again
    bool isDown = false;
    bool movesControl = false;  // the direction that is held has moved the chosen control itself, such as a slider
};

}  // namespace engine
