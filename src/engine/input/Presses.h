#pragma once

#include <map>
#include <set>

#include "engine/input/Input.h"

namespace engine {

class KeyFingers;

// Whom the player presses for. Each press of a key or of a gamepad's button has one taker: the text field that he
// writes in, the window over the game, the on-screen control that it touches (see KeyFingers), and only without one of
// these the game, which reads InputDevices. So nobody who reads a key has to ask whether it is for him. Mouse buttons
// reach the game in any case, for tools read them beside their controls.
class Presses : public WorldModule {
public:
    static Presses& Current() { return World::Current().Module<Presses>(); }

    // What he does with a gamepad, whether the game hears of it or not.
    const InputDevice& PushedOn(const InputDevice& pad) { return pushed[pad.id]; }
    // Whether the key of this control does something else now, though the control can be touched.
    bool IsKeyElsewhere(std::string_view control) const;
    // Once the player has freed the choice with a gamepad: the controls of which the first that there is comes first.
    std::vector<std::string> FirstChoices() const;

private:
    friend class InputDevices;
    using Changes = std::vector<std::pair<std::string, float>>;

    // Notes what the player pushes. What isn't for the game rests there.
    void Keep(const InputDevice& pad, Changes& changes, bool rests);
    bool Touches(Key key) const;

    const KeyFingers* fingers = nullptr;
    std::map<int, InputDevice> pushed;                           // by the gamepad's id
    std::set<std::pair<int, std::string>, std::less<>> buttons;  // of gamepads, that are pressed for somebody else
    std::set<Key> keys;                                          // the same
    bool padsRested = false;
};

}  // namespace engine
