#pragma once

#include "core/Singleton.h"
#include "engine/input/Input.h"
#include "player/UserInputManager.h"

namespace game {

// Where the controls of whoever flies a craft come together.
class FlyGameController : public NewestSingleton<FlyGameController> {
public:
    bool nitro = false;  // the boost is held
    Ref<GameObject> nitroButton;

    void Update() override {
        const UserInputManager* input = UserInputManager::Instance();
        if (!input || input->PlatformType() != PlatformType::PC) return;
        if (Input().Pressed(Key::LeftShift)) nitro = true;
        if (Input().Released(Key::LeftShift)) nitro = false;
    }
};

}  // namespace game
