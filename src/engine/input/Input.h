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
    Vector2 delta;                       // since the last frame
    std::optional<Phase> endsNext = {};  // lifted in the frame in which it began

    bool IsDown() const { return phase != Phase::Ended && phase != Phase::Canceled; }
};

// What a pointer did, for the canvas. The mouse is pointer -1 and presses with its left button; a finger's number is
// its touch's id.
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
    bool down = false;  // or else up
};

// Something typed into a text field: text, or a key that went down or repeats.
struct Typed {
    std::string text;  // UTF-8
    Key key = Key::None;
    bool withControl = false;
};

// A keyboard, mouse, gamepad or touch screen. Its controls are numbers by name: "w", "leftStick/x", "delta/y".
struct InputDevice {
    int id = 0;
    std::string kind;   // "Gamepad"
    std::string usage;  // tells two of a kind apart: "LeftHand"; mostly empty
    std::string name;   // for the player
    std::map<std::string, float, std::less<>> controls;

    // A control that is a stick or a motion has an x and a y; a single one is only x.
    Vector2 Read(std::string_view control) const;
};

// What the player's devices say. What happens between two frames is seen in the next one; a key that went down and up
// in that time was both pressed and released.
//
// The window hands its events to Handle; tests and scripts use the methods next to it, with the same effect.
class InputDevices : public WorldModule {
public:
    InputDevices();
    ~InputDevices() override;

    // --- Keys and buttons ---
    bool Held(Key key) const;
    bool Pressed(Key key) const;   // went down in this frame
    bool Released(Key key) const;  // went up in this frame
    Key FirstPressed() const;      // in this frame, or None

    // --- Mouse, touches, tilt ---
    Vector2 MousePosition() const { return mousePosition; }
    Vector2 MouseDelta() const { return mouseDelta; }  // of this frame, also while the pointer is captured
    const std::vector<Touch>& Touches() const { return touches; }
    const Touch* FindTouch(int id) const;
    // The pull of gravity in the device's own directions, in g.
    Vector3 Acceleration() const { return acceleration; }

    // Named axes: "Horizontal", "Vertical", "Mouse X", "Mouse Y", "Mouse ScrollWheel", and a gamepad's "RT", "LT",
    // "DPH" and "DPV". An unknown name reads 0.
    float Axis(std::string_view name) const;

    // --- Devices ---
    const InputDevice* FindDevice(int id) const;
    std::vector<const InputDevice*> Gamepads() const;  // all that are plugged in

    // --- For the canvas ---
    // In the order in which they happened. A captured mouse is no pointer.
    const std::vector<PointerEvent>& PointerEvents() const { return pointerEvents; }
    const std::vector<Typed>& TypedKeys() const { return typed; }
    // While a text field has the keyboard, no key reaches the game. Whoever only waits for some key wants no letters:
    // an input method would keep the key to itself.
    void SetTyping(bool on, bool letters = true);
    bool IsTyping() const { return typing; }
    bool IsTypingLetters() const { return typing && typesLetters; }
    // While a window covers the game, keys only touch the window's controls. Several may do so at once: each that calls
    // with true calls with false later.
    void CoverGame(bool on);
    // What the finger on the key does, whether the game hears of it or not.
    bool IsDown(Key key) const { return State(key).down; }
    bool WentDown(Key key) const { return State(key).wentDown; }
    // The keys that went down or up in this frame, in the order in which they did.
    const std::vector<KeyChange>& KeyChanges() const { return keyChanges; }
    Vector2 ScreenSize() const { return screenSize; }

    // Where a finger can touch the control with this name; nothing while it is hidden or covered. The canvas sets it.
    std::function<std::optional<Vector2>(const std::string& name)> findControl;

    // --- Keyboard and mouse as fingers ---
    // Keys and the captured mouse touch the on-screen controls from now on, see KeyFingers.
    void UseKeysAsFingers(std::string_view json);
    // Where there is nothing to play, a gamepad chooses among the controls of the canvas.
    bool PadMovesChoice() const;
    // Whether the player used a gamepad last, and not keys or mouse.
    bool UsesPad() const { return usesPad; }
    // What of a gamepad touches the control: "rightTrigger". Empty without any.
    std::string PadControlFor(std::string_view control) const;
    // While this is true only the motion of the pointer counts, and not where it is.
    bool CursorLocked() const { return cursorLocked; }
    void LockCursor(bool on);
    // While this is true the window hides the pointer and keeps it: without the focus it belongs to others.
    bool HoldsMouse() const { return cursorLocked && focused; }

    // --- What the devices do ---
    void Handle(const SDL_Event& event);
    // The picture may fill only a part of the window: see Window::PictureArea.
    void SetScreenSize(Vector2 pixels, Rect partOfWindow = {0, 0, 1, 1}) {
        screenSize = pixels;
        screenArea = partOfWindow;
    }
    void Press(Key key, int pad = 0);  // a gamepad's button: on this one
    void Release(Key key, int pad = 0);
    // What Escape does, also for somebody with a gamepad: the signs on the screen stay as they are.
    void GoBack();
    void MoveMouse(Vector2 by);
    void MoveMouseTo(Vector2 position);
    void Scroll(Vector2 notches);
    void TouchDown(int id, Vector2 position);
    void TouchMove(int id, Vector2 position);
    void TouchUp(int id, bool canceled = false);
    void Tilt(Vector3 gravity);
    void Type(std::string_view text);
    // Writes a control by its path ("<Gamepad>/leftStick/x"): this is how on-screen controls reach the actions.
    // They have devices of their own, so that they do not fight with what is plugged in.
    void SetControl(std::string_view path, float value, int device = 0);
    int PlugIn(std::string kind, std::string name);  // answers the device's id
    void Unplug(int device);

    void ReadInput() override;

private:
    friend class InputActions;
    struct KeyState {
        bool held = false, pressed = false, released = false;  // for the game
        bool down = false, wentDown = false;
    };

    void Later(std::function<void()> change) { pending.push_back(std::move(change)); }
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
    bool PadsRest() const;  // for the game

    void RunPending();

    std::unique_ptr<KeyFingers> keyFingers;
    std::vector<std::function<void()>> pending;  // what happened since the last frame
    std::vector<std::unique_ptr<InputDevice>> devices;
    int lastDevice = 0;
    std::vector<std::weak_ptr<InputActions>> listeners;
    std::map<int64_t, int> fingers;             // the window system's number of a finger, and ours
    std::map<int, std::shared_ptr<void>> pads;  // SDL's number of a gamepad

    std::array<KeyState, 300> keys;
    std::vector<KeyChange> keyChanges;
    Vector2 mousePosition, mouseDelta, mouseScroll;
    bool mouseIsDown = false;  // as a pointer
    Vector3 acceleration{0, -1, 0};
    std::vector<Touch> touches;
    std::vector<PointerEvent> pointerEvents;
    std::vector<Typed> typed;
    Vector2 screenSize{1280, 720};
    Rect screenArea{0, 0, 1, 1};
    bool typing = false, typesLetters = false;
    int covers = 0;  // windows over the game
    bool cursorLocked = false, focused = true;
    bool usesPad = false;
};

// The devices of the current world.
InputDevices& Input();

}  // namespace engine
