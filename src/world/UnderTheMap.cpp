#include "world/UnderTheMap.h"

#include "player/LocalPlayer.h"
#include "player/ViewController.h"

namespace game {

void UnderTheMap::Update() {
    constexpr float above = 1;  // metres: no ground lies as low
    LocalPlayer* player = LocalPlayer::Instance();
    if (!player || !player->IsAlive() || !start || player->TargetTransform().Position().y > floor + above) return;
    if (const auto view = ViewController::Instance(); view && view->IsLocalVehicleViewActive())
        return;  // he can get out
    player->ApplyVelocity({});
    player->MoveTo(start->Position());
    player->TurnTo(start->EulerAngles().y);
}

}  // namespace game
