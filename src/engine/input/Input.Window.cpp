#include <SDL2/SDL.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/input/Input.h"
#include "engine/input/OwnKeys.h"

namespace engine {

Vector2 InputDevices::FromParts(Vector2 ofWindow) const {
    return Vector2((ofWindow.x - screenArea.x) / screenArea.width, (ofWindow.y - screenArea.y) / screenArea.height) *
           screenSize;
}

// Converts a point of the window, where y counts down from the top, to one of the picture.
Vector2 InputDevices::FromWindow(unsigned window, float x, float y) const {
    int width = 0, height = 0;
    if (SDL_Window* found = SDL_GetWindowFromID(window)) SDL_GetWindowSize(found, &width, &height);
    if (width <= 0 || height <= 0) return {x, screenSize.y - y};
    return FromParts({x / float(width), 1 - y / float(height)});
}

void InputDevices::Handle(const SDL_Event& event) {
    auto mouseKey = [](int button) {
        return button == SDL_BUTTON_LEFT     ? Key::MouseLeft
               : button == SDL_BUTTON_RIGHT  ? Key::MouseRight
               : button == SDL_BUTTON_MIDDLE ? Key::MouseMiddle
                                             : Key::None;
    };
    switch (event.type) {
        case SDL_KEYDOWN: {
            const Key key = KeyFromScancode(event.key.keysym.scancode);
            if (!event.key.repeat)
                Press(key);
            else
                Later([this, key] {
                    if (typing) typed.push_back({"", key});
                });
            break;
        }
        case SDL_KEYUP: Release(KeyFromScancode(event.key.keysym.scancode)); break;
        case SDL_KEYMAPCHANGED: OwnKeys::OnChosen->Raise(); break;
        case SDL_TEXTINPUT: Type(event.text.text); break;

        // A touch screen also sends events of a mouse. They are ignored, as its fingers have events of their own.
        case SDL_MOUSEMOTION:
            if (event.motion.which == SDL_TOUCH_MOUSEID) break;
            if (HoldsMouse())
                MoveMouse({float(event.motion.xrel), -float(event.motion.yrel)});
            else if (!cursorLocked)
                MoveMouseTo(FromWindow(event.motion.windowID, float(event.motion.x), float(event.motion.y)));
            break;
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.which == SDL_TOUCH_MOUSEID) break;
            // While the mouse is captured, X11 also reports a tap as one click of the mouse.
            if (std::exchange(fingerCameDown, false) && HoldsMouse()) break;
            // When the pointer has just been released, the button may go down before the mouse has moved.
            if (!cursorLocked)
                MoveMouseTo(FromWindow(event.button.windowID, float(event.button.x), float(event.button.y)));
            Press(mouseKey(event.button.button));
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.which != SDL_TOUCH_MOUSEID) Release(mouseKey(event.button.button));
            break;
        case SDL_MOUSEWHEEL:
            if (event.wheel.which != SDL_TOUCH_MOUSEID) Scroll({event.wheel.preciseX, event.wheel.preciseY});
            break;

        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: {
            const Vector2 position = FromParts({event.tfinger.x, 1 - event.tfinger.y});
            auto known = fingers.find(event.tfinger.fingerId);
            if (event.type != SDL_FINGERMOTION) fingerCameDown = event.type == SDL_FINGERDOWN;
            if (event.type == SDL_FINGERDOWN && known == fingers.end()) {
                int free = 0;
                while (std::any_of(fingers.begin(), fingers.end(), [&](auto& finger) { return finger.second == free; }))
                    ++free;
                fingers[event.tfinger.fingerId] = free;
                TouchDown(free, position);
            } else if (event.type == SDL_FINGERMOTION && known != fingers.end()) {
                TouchMove(known->second, position);
            } else if (event.type == SDL_FINGERUP && known != fingers.end()) {
                TouchUp(known->second);
                fingers.erase(known);
            }
            break;
        }
        // Some systems go on reporting the mouse while another window has the focus.
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) focused = true;
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) focused = false;
            // Some systems don't tell that they have taken a finger for a gesture of their own. And once a tablet has
            // been turned, its fingers lie elsewhere in the picture.
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST ||
                event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
                for (const auto& [number, touch] : fingers) TouchUp(touch, true);
                fingers.clear();
            }
            break;
        default: HandlePad(event);
    }
}

void InputDevices::HandlePad(const SDL_Event& event) {
    struct Pad {
        SDL_GameController* controller;
        int device;
        ~Pad() { SDL_GameControllerClose(controller); }
    };
    auto find = [&](int number) {
        auto found = pads.find(number);
        return found == pads.end() ? nullptr : static_cast<Pad*>(found->second.get());
    };
    switch (event.type) {
        case SDL_CONTROLLERDEVICEADDED: {
            SDL_GameController* controller = SDL_GameControllerOpen(event.cdevice.which);
            if (!controller) break;
            const int number = SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(controller));
            const char* name = SDL_GameControllerName(controller);
            if (find(number))
                SDL_GameControllerClose(controller);
            else
                pads[number] = std::shared_ptr<Pad>(new Pad{controller, PlugIn("Gamepad", name ? name : "")});
            break;
        }
        case SDL_CONTROLLERDEVICEREMOVED:
            if (Pad* pad = find(event.cdevice.which)) {
                Unplug(pad->device);
                pads.erase(event.cdevice.which);
            }
            break;
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP: {
            Pad* pad = find(event.cbutton.which);
            if (!pad) break;
            const bool down = event.type == SDL_CONTROLLERBUTTONDOWN;
            const int id = pad->device;
            static const std::map<int, Key> keysOf = {
                {SDL_CONTROLLER_BUTTON_A, Key::PadA},
                {SDL_CONTROLLER_BUTTON_B, Key::PadB},
                {SDL_CONTROLLER_BUTTON_X, Key::PadX},
                {SDL_CONTROLLER_BUTTON_Y, Key::PadY},
                {SDL_CONTROLLER_BUTTON_LEFTSHOULDER, Key::PadLeftShoulder},
                {SDL_CONTROLLER_BUTTON_RIGHTSHOULDER, Key::PadRightShoulder},
                {SDL_CONTROLLER_BUTTON_BACK, Key::PadBack},
                {SDL_CONTROLLER_BUTTON_START, Key::PadStart},
                {SDL_CONTROLLER_BUTTON_LEFTSTICK, Key::PadLeftStick},
                {SDL_CONTROLLER_BUTTON_RIGHTSTICK, Key::PadRightStick},
            };
            static const std::map<int, const char*> directions = {
                {SDL_CONTROLLER_BUTTON_DPAD_UP, "<Gamepad>/dpad/up"},
                {SDL_CONTROLLER_BUTTON_DPAD_DOWN, "<Gamepad>/dpad/down"},
                {SDL_CONTROLLER_BUTTON_DPAD_LEFT, "<Gamepad>/dpad/left"},
                {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, "<Gamepad>/dpad/right"},
            };
            if (auto key = keysOf.find(event.cbutton.button); key != keysOf.end())
                down ? Press(key->second, id) : Release(key->second, id);
            else if (auto direction = directions.find(event.cbutton.button); direction != directions.end())
                SetControl(direction->second, float(down), id);
            break;
        }
        case SDL_CONTROLLERAXISMOTION: {
            Pad* pad = find(event.caxis.which);
            if (!pad || event.caxis.axis >= SDL_CONTROLLER_AXIS_MAX) break;
            static constexpr const char* paths[] = {"<Gamepad>/leftStick/x",  "<Gamepad>/leftStick/y",
                                                    "<Gamepad>/rightStick/x", "<Gamepad>/rightStick/y",
                                                    "<Gamepad>/leftTrigger",  "<Gamepad>/rightTrigger"};
            // Worn sticks rest up to here. Whatever is less counts as 0, so that cars drive straight ahead.
            constexpr float middle = 0.24f;
            const float raw = std::clamp(float(event.caxis.value) / 32767, -1.0f, 1.0f);
            const float size = std::max(0.0f, (std::abs(raw) - middle) / (1 - middle));
            const bool vertical =
                event.caxis.axis == SDL_CONTROLLER_AXIS_LEFTY || event.caxis.axis == SDL_CONTROLLER_AXIS_RIGHTY;
            SetControl(paths[event.caxis.axis], (raw < 0) != vertical ? -size : size, pad->device);
            break;
        }
        default: break;
    }
}

}  // namespace engine
