#include "online/session/level/bl_DeathZone.h"

#include <algorithm>
#include <cmath>

#include "core/Format.h"
#include "engine/base/Clock.h"
#include "engine/physics/Collider.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_GameTexts.h"
#include "online/session/bl_PlayerHealthManager.h"

namespace game::TarnwickOnline {

// Compares places, as players can also be moved into the zone or out of it at once.
bool bl_DeathZone::HasInside(const NetPlayer& player) const {
    const auto* area = GetComponent<Collider>();
    return player.IsAlive() && player.gameObject.ActiveInHierarchy() && area &&
           area->GetBounds().Contains(player.transform.Position() + Vector3::Up);
}

// A player who has just spawned cannot die yet, so this tries again every second.
void bl_DeathZone::Update() {
    NetPlayer* player = NetPlayer::Instance();
    const bool isInside = player && HasInside(*player);
    if ((counted || shown >= 0) && (!isInside || counted.Get() != player)) End();
    if (!isInside) return;
    if (!counted) dies = Time().Now() + (instaKill ? 0 : countDown);
    counted = player;
    const int left = std::max(int(std::ceil(dies - Time().Now())), 0);
    if (!instaKill && left != shown) Warn(left);
    shown = left;
    if (left > 0 || Time().Now() < nextTry) return;
    nextTry = Time().Now() + 1;
    if (auto* health = player->GetComponent<bl_PlayerHealthManager>()) health->Suicide();
}

void bl_DeathZone::Warn(int seconds) const {
    const auto warning = KillZoneWarning::Instance();
    if (!warning) return;
    warning->text->SetText(
        Format(CustomMessage.empty() ? std::string_view(bl_GameTexts::KillZoneMessage) : CustomMessage, seconds));
    warning->content->SetActive(true);
}

void bl_DeathZone::End() {
    counted = {};
    shown = -1;
    if (const auto warning = KillZoneWarning::Instance()) warning->content->SetActive(false);
}

}  // namespace game::TarnwickOnline
