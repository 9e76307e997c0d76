#include "player/HealthBar.h"

#include "core/GameStatus.h"
#include "engine/math/MathHelpers.h"
#include "player/CharacterHealth.h"
#include "player/LocalPlayer.h"

namespace game {

void HealthBar::Update() {
    if (!bar) return;
    if (!GameStatus::IsOnline()) {
        // The player's own health, not that of a weapon that the player mans.
        if (const CharacterHealth* player = CharacterHealth::Instance())
            bar->SetSilently(player->health / player->maxHealth);
        return;
    }
    const LocalPlayer* player = LocalPlayer::Instance();
    const float left = player ? player->HitPoints() : 0;
    bar->SetSilently(left > 0 ? left / player->MaxHitPoints() : 0);
    if (number) number->SetText(std::to_string(Math::RoundToInt(left)));
}

}  // namespace game
