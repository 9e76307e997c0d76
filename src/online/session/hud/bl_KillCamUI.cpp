#include "online/session/hud/bl_KillCamUI.h"

#include <algorithm>
#include <cmath>

#include "core/Format.h"
#include "core/Lower.h"
#include "core/ShownName.h"
#include "engine/base/Clock.h"
#include "online/session/bl_GameData.h"
#include "online/session/bl_GameTexts.h"
#include "online/session/bl_PlayerHealthManagerBase.h"
#include "weapons/WeaponPicture.h"

namespace game::TarnwickOnline {

void bl_KillCamUI::Show(const KillCamInfo& info) {
    std::string name = info.TargetName.empty() && info.Target ? info.Target->name : info.TargetName;
    if (const size_t dead = name.find("(die)"); dead != std::string::npos) name.erase(dead, 5);
    name = ShownName(name, "Player");
    const bl_GunInfo& gun = bl_GameData::Instance().GetWeapon(info.GunID);
    GunImage->sprite = WeaponPicture(gun.Offline);
    GunNameText->SetText(Upper(gun.Name));
    KillerNameText->SetText(name);
    KillCamSpectatingText->SetText(Format("<size=8>{0}:</size>\n{1}", Upper(bl_GameTexts::Spectating), name));
    const auto* health = info.Target ? info.Target->GetComponent<bl_PlayerHealthManagerBase>() : nullptr;
    KillerHealthText->SetText(health ? Format("HEALTH: {0}", health->GetHealth()) : "");
    content->SetActive(true);
    StopAllRoutines();
    StartRoutine(CountDown());
}

void bl_KillCamUI::Hide() {
    StopAllRoutines();
    content->SetActive(false);
}

Routine bl_KillCamUI::CountDown() {
    for (float left = bl_GameData::Instance().PlayerRespawnTime; left > 0; left -= Time().Delta()) {
        RespawnCountText->SetText(Format(bl_GameTexts::RespawnIn, int(std::floor(left))));
        co_await NextFrame();
    }
    RespawnCountText->SetText(Format(bl_GameTexts::RespawnIn, 0));
}

}  // namespace game::TarnwickOnline
