#pragma once

#include "core/Singleton.h"
#include "engine/math/Vector.h"

namespace game {

enum class PlatformType { None, Mobile, PC };

// Tells weapons, vehicles and actors what the player does, with a touch screen, keys or a gamepad.
class UserInputManager : public NewestSingleton<UserInputManager> {
public:
    game::PlatformType PlatformType() const { return platformType; }
    bool ShootButtonPressed() const;
    // x points to the right, y forward. Keys are not normalised: two together give a vector longer than 1.
    Vector2 GetControlledMoveInput() const;

    void AwakeSingleton() override;
    void Update() override;

private:
    game::PlatformType platformType = game::PlatformType::None;
    Vector2 keyboardMove;
};

}  // namespace game
