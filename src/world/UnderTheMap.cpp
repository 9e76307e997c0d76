#include "world/UnderTheMap.h"

#include "player/LocalPlayer.h"
#include "player/ViewController.h"

namespace game {

void UnderTheMap::Update() {
    constexpr float above = 1;  // metres above the floor; no ground of a map lies as low
    LocalPlayer* player = LocalPlayer::Instance();
    if (!player || !player->IsAlive() || !start) return;
    const float height = player->TargetTransform().Position().y;
    if (height > floor + above && height < lid) return;
    if (const auto view = ViewController::Instance(); view && view->IsLocalVehicleViewActive())
        return;  // the player can still get out of the vehicle
    player->ApplyVelocity({});
    player->MoveTo(start->Position());
    player->TurnTo(start->EulerAngles().y);
}

}  // namespace game
