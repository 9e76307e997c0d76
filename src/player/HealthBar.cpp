#include "player/HealthBar.h"

#include "core/GameStatus.h"
#include "engine/math/MathHelpers.h"
#include "player/CharacterHealth.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"

namespace game {

void HealthBar::Update() {
    if (!bar) return;
    if (!GameStatus::IsOnline()) {
        // Mounts and weapons that the player mans have a health of their own, which the number shows, too.
        const ViewController* view = ViewController::Instance();
        const auto* manned =
            view && view->activeCarController ? view->activeCarController->characterHealth.Get() : nullptr;
        if (const CharacterHealth* shown = manned ? manned : CharacterHealth::Instance())
            bar->SetSilently(shown->health / shown->maxHealth);
        return;
    }
    const LocalPlayer* player = LocalPlayer::Instance();
    const float left = player ? player->HitPoints() : 0;
    bar->SetSilently(left > 0 ? left / player->MaxHitPoints() : 0);
    if (number) number->SetText(std::to_string(Math::RoundToInt(left)));
}

}  // namespace game
