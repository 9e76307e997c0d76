#pragma once

#include "engine/ui/Text.h"
#include "modes/party/StatueMobEventHandler.h"

namespace game {

// Covers the event's monster in the spawn menu until the event has ended, and shows the remaining time.
class StatueMobEvent_BoxTimer : public Component {
public:
    Ref<Text> _time;
    Ref<GameObject> _adsIcon;  // the item's sign for ads, hidden until the event has ended

    static bool IsMobUnlocked();

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

private:
    void Redraw();
};

}  // namespace game
