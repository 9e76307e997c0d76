#pragma once

#include "engine/base/Component.h"
#include "engine/base/Static.h"
#include "engine/input/Input.h"
#include "player/UserInputManager.h"

namespace game {

// Where the controls of whoever flies a craft come together.
class FlyGameController : public Component {
public:
    static FlyGameController* Instance() { return instance->Get(); }

    bool nitro = false;  // the boost is held
    Ref<GameObject> nitroButton;

    void Wake() override { instance = Ref<FlyGameController>(this); }
    void Update() override {
        const UserInputManager* input = UserInputManager::Instance();
        if (!input || input->PlatformType() != PlatformType::PC) return;
        if (Input().Pressed(Key::LeftShift)) nitro = true;
        if (Input().Released(Key::LeftShift)) nitro = false;
    }

private:
    static inline Static<Ref<FlyGameController>> instance;
};

}  // namespace game
