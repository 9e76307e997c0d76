/*
 * Keeps the snow at the place of whatever the player controls. A routine removes the object
 * online; otherwise it waits for the map and the player before it shows the snow. Switches of the
 * view change `followed`, and LateUpdate moves the snow there.
 */
#include "economy/events/SnowEffect.h"

#include "core/GameStatus.h"
#include "engine/base/Coroutine.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"
#include "services/GameMapEventsSender.h"
#include "world/GuidedMissile.h"

namespace game {

void SnowEffect::OnEnable() { ViewController::OnControllersSwitched->Add(*this, &SnowEffect::OnViewSwitched); }
void SnowEffect::OnDisable() { ViewController::OnControllersSwitched->RemoveAll(*this); }

Routine SnowEffect::WaitForPlayer() {
    co_await NextFrame();
    if (GameStatus::IsOnline()) {
        Remove();
        co_return;
    }
    while (!GameMapEventsSender::IsMapLoadedNow()) co_await RealSeconds(0.2f);
    while (!LocalPlayer::Instance()) co_await NextFrame();
    // Called by hand for the first target, since `followed` would otherwise stay empty until the
    // next switch.
    OnViewSwitched(true);
    _snowEffect->SetActive(true);
}

void SnowEffect::OnViewSwitched(bool toCharacter) {
    const ViewController* view = ViewController::Instance();
    LocalPlayer* player = LocalPlayer::Instance();
    // Without a player this falls through to the view, where a guided missile goes before the
    // current target. If there is no view either, the old target stays.
    if (toCharacter && player)
        followed = Ref<Transform>(player->TargetTransform());
    else if (view)
        followed = view->guidedMissile ? Ref<Transform>(view->guidedMissile->transform) : view->currentTarget;
}

// Moves the snow to the player's place instead of making it a child: a child would disappear with a destroyed car or
// missile.
void SnowEffect::LateUpdate() {
    if (followed) _snowEffect->GetTransform().SetPosition(followed->Position());
}

}  // namespace game
