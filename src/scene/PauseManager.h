#pragma once

#include "core/GameStatus.h"
#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "engine/base/Static.h"

namespace engine {
class CharacterController;
}

namespace game {

// Protects the player while the game is interrupted, such as by an ad, a menu or another application: nothing can hurt
// or push him until it goes on.
class PauseManager : public FirstSingleton<PauseManager> {
public:
    static inline Static<bool> paused{false};

    bool block = true;  // ignores changes of focus during the first five seconds

    // Whether nothing can hurt or move the player now. In a room the game goes on without a pause.
    static bool ProtectsPlayer() { return *paused && !GameStatus::IsOnline(); }
    void PauseApplication();
    void PlayApplication() { StartRoutine(PlayApplicationDelay()); }
    Routine PlayApplicationDelay();

    void Start() override { StartRoutine(Unblock()); }
    void OnApplicationFocus(bool focused) override;

private:
    Routine Unblock();
    void FindController();

    Ref<CharacterController> characterController;  // the player's
    bool isAway = false;                           // the pause began because another window has the focus
};

}  // namespace game
