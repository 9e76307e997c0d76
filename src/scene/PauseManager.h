#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"

namespace engine {
class CharacterController;
}

namespace game {

// While the game is interrupted nothing hurts or pushes the player.
class PauseManager : public Component {
public:
    static PauseManager* Instance() { return instance->Get(); }
    static inline Static<bool> paused{false};

    bool block = true;  // changes of the application's focus do not count

    void PauseApplication();
    void PlayApplication() { StartRoutine(PlayApplicationDelay()); }
    Routine PlayApplicationDelay();

    void Wake() override;
    void Start() override { StartRoutine(Unblock()); }
    void OnApplicationFocus(bool focused) override;

private:
    Routine Unblock();
    void FindController();

    static inline Static<Ref<PauseManager>> instance;
    Ref<CharacterController> characterController;  // of the player
};

}  // namespace game
