#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/PadCursor.h"
#include "engine/ui/Pointer.h"

namespace engine {

struct PointerEvent;

// Arranges and paints the canvases of a world, and tells their controls about fingers and the mouse.
class CanvasSystem : public WorldModule {
public:
    // Scripts look for a control by its name, then touch it with the finger of this id. Keys and gamepads do so, too,
    // with higher ids.
    static constexpr int FirstByName = 90;

    CanvasSystem();

    // Returns all objects that a pointer could touch at this point of the screen, the uppermost first.
    std::vector<GameObject*> ObjectsAt(Vector2 screenPoint) const;
    GameObject* TopmostAt(Vector2 screenPoint) const;
    // Returns the active controls with this name, in the order in which they were created.
    std::vector<CanvasRect*> ControlsNamed(std::string_view name) const;
    const Pointer* FindPointer(int id) const;
    bool IsPressed(const GameObject& control) const;  // a pointer that went down on the control has not been lifted
    bool IsHeld(const GameObject& control) const;     // a pressed pointer drags the control, or would if it moved

    GameObject* Selected() const { return selected.Get(); }
    void Select(GameObject* control);
    const PadCursor& Pad() const { return pad; }

    // Handles one event of a finger or the mouse. ReadInput calls it with those of the input devices; tests may call it
    // too.
    void Process(const PointerEvent& event);

    void ReadInput() override;
    void Layout() override;

private:
    friend class Canvas;
    friend class Pointer;

    std::vector<Canvas*> Canvases() const;  // active ones, the lowest first
    void Move(Pointer& pointer, Vector2 position);
    void Press(Pointer& pointer);
    void Lift(Pointer& pointer, bool canceled);
    void Hover(Pointer& pointer, GameObject* object);
    // Whether a press counts. `control`: what it would reach, or null.
    bool IsMeant(const Pointer& pointer, GameObject* control) const;
    // Whether a press that comes now still means the game, even if a window has covered it meanwhile.
    bool GoesOnPlaying() const;

    // The last click of the mouse or a finger.
    struct Click {
        double time = -1;  // real time, in seconds
        Vector2 place;
        std::string control;
    };

    std::map<int, Pointer> pointers;
    Click lastClick;
    double playedAt = -1;      // real time at which the player last played; -1 once he has opened a window himself
    double sawGameAt = -1;     // real time at which no window covered the game
    bool wasCaptured = false;  // the mouse, in the last frame
    PadCursor pad;
    Ref<GameObject> selected;
    std::vector<Ref<Canvas>> canvases;
};

// The canvases of the current world.
CanvasSystem& Canvases();

}  // namespace engine
