#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/World.h"
#include "engine/input/Key.h"
#include "engine/math/Geometry.h"

union SDL_Event;

namespace engine {

class InputActions;
class KeyFingers;

// Screen positions are pixels from the lower left corner.

// A finger on the screen. It stays in the list for the frame in which it was lifted.
struct Touch {
    enum class Phase { Began, Moved, Stationary, Ended, Canceled };

    int id = 0;
    Phase phase = Phase::Began;
    Vector2 position;
    Vector2 delta;  // since the last frame

    bool IsDown() const { return phase != Phase::Ended && phase != Phase::Canceled; }
};

// An event of a finger or the mouse, for the canvas. The mouse is pointer -1 and presses with its left button; a finger
// has the id of its touch.
struct PointerEvent {
    enum class Kind { Move, Down, Up, Cancel, Scroll };
    static constexpr int Mouse = -1;

    Kind kind = Kind::Move;
    int pointer = Mouse;
    Vector2 position;
    Vector2 scroll = {};  // in notches; positive is up and right
};

struct KeyChange {
    Key key = Key::None;
    bool down = false;  // false: the key went up
};

// Something typed into a text field: either text, or a key that went down or repeats.
struct Typed {
    std::string text;  // UTF-8
    Key key = Key::None;
    bool withControl = false;
};

// A keyboard, mouse, gamepad or touch screen. Each control is a number with a name: "w", "leftStick/x", "delta/y".
struct InputDevice {
    int id = 0;
    std::string kind;   // "Gamepad"
    std::string usage;  // tells two devices of a kind apart ("LeftHand"); mostly empty
    std::string name;   // to show to the player; empty for the keyboard, the mouse and on-screen controls
    std::map<std::string, float, std::less<>> controls;

    // Returns the x and y of a stick or a motion. A single control, such as a button, is only x.
    Vector2 Read(std::string_view control) const;
};

// Returns whether a control that can be pushed halfway, such as a trigger, counts as pressed. As fingers tremble, it is
// let go clearly below the point at which it is pressed. `before`: whether it was pressed until now.
inline bool CountsAsPressed(float push, bool before) { return push >= (before ? 0.35f : 0.5f); }

// Tells what the player does with keyboard, mouse, gamepads and touch screen. Everything that happens between two
// frames is seen in the next one. Only the end of a press that began in that time is seen in the one after, so that
// code that asks once a frame what is pressed notices every press, however short it was.
//
// The window passes its events to Handle. Tests and scripts call Press, MoveMouse and the methods near them, with the
// same effect.
class InputDevices : public WorldModule {
public:
    InputDevices();
    ~InputDevices() override;

    // --- Keys and buttons ---
    bool Held(Key key) const;
    bool Pressed(Key key) const;   // went down in this frame
    bool Released(Key key) const;  // went up in this frame
    Key FirstPressed() const;      // the first key that went down in this frame, or None

    // --- Mouse, touches, tilt ---
    Vector2 MousePosition() const { return mousePosition; }
    Vector2 MouseDelta() const { return mouseDelta; }  // of this frame, also while the mouse is captured
    const std::vector<Touch>& Touches() const { return touches; }
    const Touch* FindTouch(int id) const;
    // Direction of gravity relative to the device, in g.
    Vector3 Acceleration() const { return acceleration; }

    // Named axes: "Horizontal", "Vertical", "Mouse X", "Mouse Y", "Mouse ScrollWheel", and a gamepad's "RT", "LT",
    // "DPH" and "DPV". An unknown name reads 0.
    float Axis(std::string_view name) const;

    // --- Devices ---
    const InputDevice* FindDevice(int id) const;
    std::vector<const InputDevice*> Gamepads() const;  // all that are plugged in now

    // --- For the canvas ---
    // In the order in which they happened. A captured mouse causes none.
    const std::vector<PointerEvent>& PointerEvents() const { return pointerEvents; }
    const std::vector<Typed>& TypedKeys() const { return typed; }
    // While a text field has the keyboard, no key reaches the game. `letters` false is for a window that waits for a
    // single key: it turns off input methods, which would keep the key to themselves.
    void SetTyping(bool on, bool letters = true);
    bool IsTyping() const { return typing; }
    bool IsTypingLetters() const { return typing && typesLetters; }
    // While a window covers the game, keys only touch the controls of the window. Several windows may do so at once:
    // each calls this with true, and later with false.
    void CoverGame(bool on);
    // The state of a key itself, even if its press does not reach the game.
    bool IsDown(Key key) const { return State(key).down; }
    bool WentDown(Key key) const { return State(key).wentDown; }
    // The keys that went down or up in this frame, in the order in which they did.
    const std::vector<KeyChange>& KeyChanges() const { return keyChanges; }
    Vector2 ScreenSize() const { return screenSize; }

    // Returns where a finger can touch the control with this name, or nothing while it is hidden or covered. Set by
    // CanvasSystem.
    std::function<std::optional<Vector2>(const std::string& name)> findControl;

    // --- Keyboard and mouse as fingers ---
    // From now on keys and the captured mouse touch the on-screen controls as fingers do, see KeyFingers.
    void UseKeysAsFingers(std::string_view json);
    // Returns whether gamepads choose among the controls of the canvas, rather than play: see PadCursor.
    bool PadChoosesControls() const;
    // Returns whether a menu or window covers the game, so that the player can't look round.
    bool IsGameCovered() const;
    // Returns whether the player last used a gamepad, rather than keyboard or mouse.
    bool UsesPad() const { return usesPad; }
    // Returns the button or trigger of a gamepad that touches this on-screen control, such as "rightTrigger"; empty if
    // there is none.
    std::string PadControlFor(std::string_view control) const;
    // While the cursor is locked, only the motion of the mouse counts, not where the pointer is.
    bool CursorLocked() const { return cursorLocked; }
    void LockCursor(bool on);
    // Puts the pointer at this place, at once.
    void PutMouse(Vector2 position) {
        mousePosition = position;
        pointerEvents.push_back({PointerEvent::Kind::Move, PointerEvent::Mouse, position});
    }
    // Whether the window hides the pointer and keeps it. Without the focus it does not, as other windows need the
    // pointer.
    bool HoldsMouse() const { return cursorLocked && focused; }

    // --- What the devices do ---
    void Handle(const SDL_Event& event);
    // The picture may fill only a part of the window, see Window::PictureArea.
    void SetScreenSize(Vector2 pixels, Rect partOfWindow = {0, 0, 1, 1}) {
        screenSize = pixels;
        screenArea = partOfWindow;
    }
    void Press(Key key, int pad = 0);  // `pad`: id of the gamepad that has the button
    void Release(Key key, int pad = 0);
    // Does what Escape does, but without switching the key signs on the screen from gamepad to keyboard.
    void GoBack();
    void MoveMouse(Vector2 by);
    void MoveMouseTo(Vector2 position);
    void Scroll(Vector2 notches);
    void TouchDown(int id, Vector2 position);
    void TouchMove(int id, Vector2 position);
    void TouchUp(int id, bool canceled = false);
    void Tilt(Vector3 gravity);
    void Type(std::string_view text);
    // Sets a control by its path ("<Gamepad>/leftStick/x"). On-screen controls reach the actions this way. Without a
    // `device` id it is set on a device of its own, so that it doesn't conflict with plugged-in ones.
    void SetControl(std::string_view path, float value, int device = 0);
    int PlugIn(std::string kind, std::string name);  // returns the id of the new device
    void Unplug(int device);

    void ReadInput() override;

private:
    friend class InputActions;
    struct KeyState {
        bool held = false, pressed = false, released = false;  // as the game sees the key
        bool down = false, wentDown = false;
    };

    // Something that was done since the last frame.
    struct Change {
        std::string control;            // the key, finger or part of a gamepad that did it; empty if none was pressed
        std::optional<float> pushedTo;  // how far the control is pressed from then on; none if that stays the same
        std::function<void()> make;
        int waited = 0;  // frames
    };
    // How far a control is pressed. If a press begins and ends in one frame, its end waits for the next one, and so
    // does all that is done to the control after it.
    struct Push {
        float now = 0;  // 1 is all the way
        bool rose = false, waits = false;
    };

    void Later(std::function<void()> make) { Later("", {}, std::move(make)); }
    void Later(std::string control, std::optional<float> pushedTo, std::function<void()> make) {
        pending.push_back({std::move(control), pushedTo, std::move(make)});
    }
    InputDevice& Device(std::string_view kind, std::string_view usage = {});
    InputDevice* FindDevice(int id);
    void Write(InputDevice& device, std::vector<std::pair<std::string, float>> changes);
    const KeyState& State(Key key) const;
    void SetKey(Key key, bool down, int device = 0);
    void TellGame(Key key, bool down, int device = 0);
    void MouseMoved(Vector2 by);
    void HandlePad(const SDL_Event& event);
    Vector2 FromWindow(unsigned window, float x, float y) const;
    Vector2 FromParts(Vector2 ofWindow) const;
    float PadAxis(std::string_view control) const;
    bool GameIgnoresPads() const;

    void RunPending();

    std::unique_ptr<KeyFingers> keyFingers;
    std::vector<Change> pending;
    std::map<std::string, Push> pushes;  // by control
    std::vector<std::unique_ptr<InputDevice>> devices;
    int lastDevice = 0;
    std::vector<std::weak_ptr<InputActions>> listeners;
    std::map<int64_t, int> fingers;             // from the window system's number of a finger to the id of its touch
    bool fingerCameDown = false;                // since the last click of the mouse, and has not been lifted
    std::map<int, std::shared_ptr<void>> pads;  // by SDL's number of the gamepad

    std::array<KeyState, 300> keys;
    std::vector<KeyChange> keyChanges;
    Vector2 mousePosition, mouseDelta, mouseScroll;
    bool mouseIsDown = false;  // the left button is down as a pointer, for the canvas
    Vector3 acceleration{0, -1, 0};
    std::vector<Touch> touches;
    std::vector<PointerEvent> pointerEvents;
    std::vector<Typed> typed;
    Vector2 screenSize{1280, 720};
    Rect screenArea{0, 0, 1, 1};
    bool typing = false, typesLetters = false;
    int covers = 0;  // number of windows that cover the game
    bool cursorLocked = false, focused = true;
    bool usesPad = false;
};

// The devices of the current world.
InputDevices& Input();

}  // namespace engine
