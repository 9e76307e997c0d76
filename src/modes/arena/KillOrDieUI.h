#pragma once

#include "core/Singleton.h"
#include "engine/net/NetworkView.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game {

class CombatActorHealth;

// Shows all players of a boss fight the countdown to the next boss, or the boss's hit points.
class KillOrDieUI : public Singleton<KillOrDieUI, NetworkComponent>, public Streamed {
public:
    Ref<Image> healthbar;
    Ref<GameObject> healthBarBack, timer;
    Ref<Text> timerTxt;

    void SetHealthbar(CombatActorHealth* health);
    void SwitchUi(bool activateTimer);
    void UpdateTimer(int second);
    // Calls a method on all devices, and later on those of players who join late.
    template <class T> void Tell(void (KillOrDieUI::*what)(T), T value) {
        View().Call(what, Target::All.LatestOnly(), value);
    }

    void Wake() override;
    void Update() override;
    void Stream(NetworkStream& stream) override;
    static MethodTable Methods();

private:
    Ref<CombatActorHealth> actorHealth;
    // Filled part of the health bar, 0 to 1: as computed here, and as the host streams it.
    float currentValue = 0, syncedValue = 0;
};

}  // namespace game
