#pragma once

#include "core/Singleton.h"
#include "engine/math/Vector.h"

namespace game {

enum class PlatformType { None, Mobile, PC };

// Tells weapons, vehicles and actors what the player does, whatever he plays with.
class UserInputManager : public NewestSingleton<UserInputManager> {
public:
    game::PlatformType PlatformType() const { return platformType; }
    bool ShootButtonPressed() const;
    // x to the right, y forward. Keys are not normalised: two together are longer than one.
    Vector2 GetControlledMoveInput() const;

    void AwakeSingleton() override;
    void Update() override;

private:
    game::PlatformType platformType = game::PlatformType::None;
    Vector2 keyboardMove;
};

}  // namespace game
