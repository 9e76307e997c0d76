#include "online/session/hud/bl_LocalKillNotifier.h"

#include "core/Format.h"
#include "core/ShownName.h"
#include "engine/anim/Tween.h"
#include "engine/ui/Widgets.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_GameData.h"
#include "online/session/bl_GameTexts.h"

namespace game::TarnwickOnline {

void bl_LocalKillNotifier::OnEnable() {
    bl_EventHandler::onLocalKill->Add(*this, &bl_LocalKillNotifier::OnLocalKill);
    staticNotification->alpha = 0;
    queue.clear();
}

void bl_LocalKillNotifier::OnDisable() {
    bl_EventHandler::onLocalKill->Remove(*this, &bl_LocalKillNotifier::OnLocalKill);
}

void bl_LocalKillNotifier::OnLocalKill(const KillInfo& kill) {
    queue.push_back(kill);
    if (queue.size() == 1) StartRoutine(ShowQueue());
}

Routine bl_LocalKillNotifier::ShowQueue() {
    for (; !queue.empty(); queue.pop_front()) {
        Show(queue.front());
        Tweens::Fade(*staticNotification, 1, 0.15f);
        co_await Seconds(IndividualShowTime);
        co_await Tweens::Fade(*staticNotification, 0, 0.2f);
    }
}

void bl_LocalKillNotifier::Show(const KillInfo& kill) {
    const bl_GameData& data = bl_GameData::Instance();
    NameText->SetText(ShownName(kill.Killed, kill.KilledNumber));
    ExtraText->SetText(kill.byHeadShot ? bl_GameTexts::HeadShot : bl_GameTexts::KillingInAction);
    std::string value = Format("{0} <b>+{1}</b>", bl_GameTexts::KilledEnemy, data.ScorePerKill);
    if (kill.byHeadShot) value += Format("\n{0} +{1}", bl_GameTexts::HeatShotBonus, data.ScorePerHeadShot);
    ValueText->SetText(value);
}

}  // namespace game::TarnwickOnline
