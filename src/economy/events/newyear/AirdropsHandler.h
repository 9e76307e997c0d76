#pragma once

#include "core/EventTimer.h"
#include "core/TimerLocal.h"
#include "economy/events/newyear/NYEventConfig.h"
#include "engine/base/Object.h"

namespace game::NYEvent2025 {

class Airdrop;
class AirdropButton;
class AirdropPanel;

// Lets a crate with snowballs fall every few minutes while the player is alone on a map. The next one waits until he
// has taken this one. The very first comes at once.
class AirdropsHandler : public Logic::ITickable {
public:
    AirdropsHandler(const NYEventConfig& config, Object& owner);  // `owner` must outlive it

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
    Ref<Airdrop> _airdrop;  // the newest
    bool _onMap = false;
    bool _isDue = false;  // it falls as soon as it is known where one can walk
};

}  // namespace game::NYEvent2025
