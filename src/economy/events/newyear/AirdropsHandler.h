#pragma once

#include "core/EventTimer.h"
#include "core/TimerLocal.h"
#include "economy/events/newyear/NYEventConfig.h"
#include "engine/base/Object.h"

namespace game::NYEvent2025 {

class Airdrop;
class AirdropButton;
class AirdropPanel;

// Drops a crate with snowballs every few minutes while the player is on a map alone. The next countdown starts when he
// has emptied the crate.
class AirdropsHandler : public Logic::ITickable {
public:
    AirdropsHandler(const NYEventConfig& config, Object& owner);  // `owner` must outlive this object

    void SetAirdropButton(AirdropButton& button);
    void SetAirdropPanel(AirdropPanel& panel);

    void Tick() override;
    void StartNewTimer();
    void FinishTimerInstantly();
    void ShowPointer(float duration);
    void HidePointer();

private:
    void OnMapLoaded();
    void OnMapUnloaded();
    void OnEventFinished();
    void OnTimerFinished();
    void Drop();

    const NYEventConfig& _nyEventConfig;
    Logic::TimerLocal _airdropTimer;
    Ref<AirdropButton> _airdropButton;
    Ref<AirdropPanel> _airdropPanel;
    Ref<Airdrop> _airdrop;  // the latest crate
    bool _onMap = false;
    bool _isDue = false;  // a crate falls as soon as the navigation mesh is built
};

}  // namespace game::NYEvent2025
