#pragma once

#include "core/Singleton.h"

namespace game {

class ScaleShaker;

// Bounces while a prize is waiting for the player.
class HamsterEventButton : public NewestSingleton<HamsterEventButton> {
public:
    Ref<GameObject> notificator;
    Ref<ScaleShaker> scaleShaker;
    bool checkBounceOnNotificator = true;

    void OnEnable() override;
    void Update() override;
};

}  // namespace game
