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

// Lets a game made for touch screens be played with keyboard and mouse, or with a gamepad: keys put fingers onto the
// on-screen controls, and the captured mouse drags a finger over the area for looking round. The controls notice no
// difference.
//
// A JSON text says which key touches which control, see assets/input/README.md.
class KeyFingers {
public:
    static constexpr int lookTouch = 100;  // id of the touch that the mouse drags

    explicit KeyFingers(std::string_view json);  // throws std::runtime_error, which says what is wrong

    // Moves the fingers. Called once a frame, after the devices were read.
    void Update(InputDevices& devices);
    // Returns whether the player can look round. False in menus and windows, and while the player has freed the
    // pointer.
    bool IsPlaying() const { return playing; }
    // Returns whether the player sees the game, with no menu or window over it. He may have freed the pointer.
    bool SeesGame() const { return seesGame; }
    std::string PadControlFor(std::string_view control) const;
    // Return whether a press that begins now touches a control. If so, it has no other effect.
    bool Takes(InputDevices& devices, Key key) const;
    bool TakesPad(InputDevices& devices, std::string_view control) const;
    bool IsKeyElsewhere(const InputDevices& devices, std::string_view control) const;

    // Names of controls. The first one that can be touched now is used. After "!Name" the list ends if the control with
    // that name can be touched.
    using Names = std::vector<std::string>;
    // Returns the controls at which a gamepad begins to choose while the player has freed the pointer; else nothing.
    Names FirstChoices() const { return freed ? firstChoices : Names(); }

private:
    struct Finger {
        Key key;
        bool withShift = false;
        Names controls;
        Key heldBy = Key::None;  // the key that put it down; None while it is up
    };
    // For each control behind a "!Name", that name: while the control with the name can be touched, the key or the
    // gamepad's button doesn't reach this one.
    using Bars = std::map<std::string, std::string, std::less<>>;
    Bars bars, padBars;
    static void ReadBars(const Names& controls, Bars& bars);
    struct PadFinger {
        std::string control;  // "rightTrigger"
        Names controls;
        bool whilePlaying = true;  // true: works during play; false: in menus and windows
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
    std::string padLook;  // the stick for looking round
    std::vector<Stick> sticks;
    Names look, capture;
    Key freeKey = Key::None;
    std::string padFree;  // the gamepad's button with which the player begins to choose controls during play
    bool padFreeWasHeld = false;
    Names firstChoices;
    bool playing = false, seesGame = false;
    bool freed = false;     // the player has released the pointer, or chooses controls with a gamepad during play
    bool switches = false;  // `freed` has changed in this frame

    bool lookIsDown = false, lookWasLifted = false;
    Vector2 lookPosition, waiting;  // `waiting`: motion of the mouse that the finger hasn't followed yet
    double movedAt = 0;
};

}  // namespace engine
