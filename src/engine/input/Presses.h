#pragma once

#include <map>
#include <set>

#include "engine/input/Input.h"

namespace engine {

class KeyFingers;

// Decides what each press of a key or gamepad button is for. It is for one of these only: the text field that has the
// keyboard; the window over the game; the on-screen control that it touches (see KeyFingers); or else the game, which
// reads InputDevices. So code that reads a key needn't ask whether the press is meant for it. Mouse buttons always
// reach the game, as tools read them beside their controls.
class Presses : public WorldModule {
public:
    static Presses& Current() { return World::Current().Module<Presses>(); }

    // Returns what the player does with a gamepad, even if it does not reach the game.
    const InputDevice& PushedOn(const InputDevice& pad) { return pushed[pad.id]; }
    // Returns whether the key of this control, or its button on the gamepad that is used, does something else now,
    // although the control can be touched.
    bool IsKeyElsewhere(std::string_view control) const;
    // Returns names of the controls at which a gamepad begins to choose while the player has freed the pointer, the
    // best first.
    std::vector<std::string> FirstChoices() const;

private:
    friend class InputDevices;
    using Changes = std::vector<std::pair<std::string, float>>;

    // Stores what the player does with a gamepad, and sets those changes to 0 that are not for the game. `rests`: the
    // game ignores gamepads now.
    void Keep(const InputDevice& pad, Changes& changes, bool rests);
    bool Touches(Key key) const;

    const KeyFingers* fingers = nullptr;
    std::map<int, InputDevice> pushed;  // state of each gamepad as the player holds it, by its id
    // Pressed buttons of gamepads that are not for the game.
    std::set<std::pair<int, std::string>, std::less<>> buttons;
    std::set<Key> keys;  // pressed keys that are not for the game
    bool padsIgnored = false;
};

}  // namespace engine
