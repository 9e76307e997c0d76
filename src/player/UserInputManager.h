#pragma once

#include "engine/base/Component.h"
#include "engine/base/Static.h"
#include "engine/math/Vector.h"

namespace game {

enum class PlatformType { None, Mobile, PC };

// Tells weapons, vehicles and actors what the player does, whatever he plays with.
class UserInputManager : public Component {
public:
    static UserInputManager* Instance() { return instance->Get(); }

    game::PlatformType PlatformType() const { return platformType; }
    bool ShootButtonPressed() const;
    // x to the right, y forward. Keys are not normalised: two together are longer than one.
    Vector2 GetControlledMoveInput() const;

    void Wake() override;
    void Update() override;

private:
    static inline Static<Ref<UserInputManager>> instance;

    game::PlatformType platformType = game::PlatformType::None;
    Vector2 keyboardMove;
};

}  // namespace game
