#pragma once

#include "engine/ui/Text.h"
#include "modes/party/StatueMobEventHandler.h"

namespace game {

// Lies over the panel's item of the event's monster, which cannot be chosen before the event has ended, and shows how
// long that takes.
class StatueMobEvent_BoxTimer : public Component {
public:
    Ref<Text> _time;
    Ref<GameObject> _adsIcon;  // of the item; waits until the event has ended

    static bool IsMobUnlocked();

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    void Redraw();
};

}  // namespace game
