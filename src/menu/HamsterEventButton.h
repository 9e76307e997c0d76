#pragma once

#include "engine/base/Component.h"
#include "engine/base/Static.h"
#include "player/ScaleShaker.h"

namespace game {

// Shows that a prize waits.
class HamsterEventButton : public Component {
public:
    static HamsterEventButton* Instance() { return instance->Get(); }

    Ref<GameObject> notificator;
    Ref<ScaleShaker> scaleShaker;
    bool checkBounceOnNotificator = true;

    void Wake() override { instance = Ref<HamsterEventButton>(this); }
    void OnEnable() override;
    void Update() override;

private:
    static inline Static<Ref<HamsterEventButton>> instance;
};

}  // namespace game
