#pragma once

#include "core/Singleton.h"
#include "engine/net/NetworkView.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace game {

class CombatActorHealth;

// What all players of a boss fight see: the countdown to the next boss, or his hit points.
class KillOrDieUI : public Singleton<KillOrDieUI, NetworkComponent>, public Streamed {
public:
    Ref<Image> healthbar;
    Ref<GameObject> healthBarBack, timer;
    Ref<Text> timerTxt;

    void SetHealthbar(CombatActorHealth* health);
    void SwitchUi(bool activateTimer);
    void UpdateTimer(int second);
    // To all, also to those who come later.
    template <class T> void Tell(void (KillOrDieUI::*what)(T), T value) {
        View().Call(what, Target::All.LatestOnly(), value);
    }

    void Wake() override;
    void Update() override;
    void Stream(NetworkStream& stream) override;
    static MethodTable Methods();

private:
    Ref<CombatActorHealth> actorHealth;
    float currentValue = 0, syncedValue = 0;  // parts of the bar: as computed here, and as the host sees it
};

}  // namespace game
