#pragma once

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"

namespace engine {
class CharacterController;
}

namespace game {

// While the game is interrupted nothing hurts or pushes the player.
class PauseManager : public FirstSingleton<PauseManager> {
public:
    static inline Static<bool> paused{false};

    bool block = true;  // changes of the application's focus do not count

    void PauseApplication();
    void PlayApplication() { StartRoutine(PlayApplicationDelay()); }
    Routine PlayApplicationDelay();

    void Start() override { StartRoutine(Unblock()); }
    void OnApplicationFocus(bool focused) override;

private:
    Routine Unblock();
    void FindController();

    Ref<CharacterController> characterController;  // of the player
};

}  // namespace game
