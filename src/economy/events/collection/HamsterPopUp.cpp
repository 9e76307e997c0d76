#include "economy/events/collection/HamsterPopUp.h"

#include "engine/platform/Platform.h"
#include "engine/ui/Widgets.h"
#include "menu/HamsterEventManager.h"
#include "player/LocalPlayer.h"

namespace game {

void HamsterPopUp::SwitchActive(bool on) {
    HamsterEventManager* event = HamsterEventManager::Instance();
    if (on && event) {
        const bool reached = event->UpdateProgress();
        if (reached) RainCoins();
        const bool earned = reached || HamsterEventManager::PrizeWasRecieved();
        prizeMessage->SetActive(earned);
        notPrizeMessage->SetActive(!earned);
        if (earned) codeTxt->SetText(HamsterEventManager::GetCode());
        canvasGroup->alpha = 0;
        gameObject.SetActive(true);
    }
    Tweens::Kill(*canvasGroup);
    Tweens::Fade(*canvasGroup, on ? 1 : 0, 0.5f).Ease(Ease::Linear).OnComplete([this, on] {
        if (!on) gameObject.SetActive(false);
    });
}

// Lets coins fall in front of the player. They ring when they hit the ground.
void HamsterPopUp::RainCoins() const {
    const LocalPlayer* player = LocalPlayer::Instance();
    if (!player || !player->Eyes() || !coins) return;
    const Transform& eyes = player->Eyes()->transform;
    const Vector3 ahead = eyes.Forward().WithY(0).Normalized() * 4.0f;
    Destroy(Instantiate(*coins, eyes.Position() + ahead + Vector3::Up * 1.8f, Quaternion::Identity), 5);
}

void HamsterPopUp::CopyCode() {
    Platform().device.CopyText(codeTxt->GetText());
    sequence.Kill();
    copied->transform.SetLocalScale(Vector3::Zero);
    copied->alpha = 1;
    sequence = Tweens::Sequence()
                   .Append(Tweens::Scale(copied->transform, 1, 0.2f).Ease(Ease::Linear))
                   .Append(Tweens::Fade(*copied, 0, 0.5f).Ease(Ease::Linear))
                   .RealTime();
}

}  // namespace game
