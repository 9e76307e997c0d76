#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/input/Key.h"
#include "engine/math/Vector.h"

namespace engine {

class InputDevices;

// Plays a game made for a touch screen with keyboard and mouse, or with a gamepad: keys put fingers onto the on-screen
// controls, and the mouse, captured while there is something to look around with, drags one over the look area. The
// controls cannot tell.
//
// Which key touches which control is told by JSON text, see assets/input/README.md.
class KeyFingers {
public:
    explicit KeyFingers(std::string_view json);  // throws std::runtime_error that says what is wrong

    // Once a frame, when the devices have been read.
    void Update(InputDevices& devices);
    // Something can be looked round with. Else there is a menu or a window, or the player has freed the pointer.
    bool IsPlaying() const { return playing; }
    std::string PadControlFor(std::string_view control) const;
    // Whether a press that begins now touches a control. Then it is for nobody else.
    bool Takes(InputDevices& devices, Key key) const;
    bool TakesPad(InputDevices& devices, std::string_view control) const;
    bool IsKeyElsewhere(const InputDevices& devices, std::string_view control) const;

    // Of controls; the first that can be touched counts. None behind "!Name" does while that one can be touched.
    using Names = std::vector<std::string>;
    // Where a gamepad's choice begins, while it is free.
    Names FirstChoices() const { return freed ? firstChoices : Names(); }

private:
    struct Finger {
        Key key;
        bool withShift = false;
        Names controls;
        Key heldBy = Key::None;  // the key that put it down; None while it is up
    };
    std::map<std::string, std::string, std::less<>> bars;  // from a control to the one that keeps its key from it
    struct PadFinger {
        std::string control;  // "rightTrigger"
        Names controls;
        bool whilePlaying = true;  // or else in menus and windows
        bool isDown = false, wasHeld = false;
    };
    struct Stick {
        std::array<Key, 4> keys;  // up, down, left, right
        Names controls;
        bool isDown = false;
        Vector2 middle;
    };

    static bool Answers(const InputDevices& devices, const Finger& finger, Key key);
    void UpdateCapture(InputDevices& devices);
    bool MoveKeys(InputDevices& devices);
    bool MovePad(InputDevices& devices);
    void DragLook(InputDevices& devices);
    void LiftLook(InputDevices& devices);

    std::vector<Finger> fingers;
    std::vector<PadFinger> padFingers;
    std::string padLook;  // the stick that looks round
    std::vector<Stick> sticks;
    Names look, capture;
    Key freeKey = Key::None;
    std::string padFree;  // the gamepad's button that does the same
    bool padFreeWasHeld = false;
    Names firstChoices;
    bool playing = false;
    bool freed = false;     // the player wants to see the pointer, or to choose with a gamepad
    bool switches = false;  // in this frame

    bool lookIsDown = false, lookWasLifted = false;
    Vector2 lookPosition, waiting;  // motion that no finger has made yet
    double movedAt = 0;
};

}  // namespace engine
