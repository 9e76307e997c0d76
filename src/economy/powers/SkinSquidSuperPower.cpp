#include "economy/powers/SkinSquidSuperPower.h"

#include "core/GameStatus.h"
#include "core/Ground.h"
#include "economy/powers/SquidDoll.h"
#include "engine/data/Resources.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/PhysicsWorld.h"
#include "player/ViewController.h"
#include "world/MapBarrier.h"

namespace game {

// Returns a place beside the player or his vehicle, with ground below and room for the doll. If there is none, the doll
// may come up among things or in the air, but not behind a wall.
static Vector3 Beside(const Transform& player) {
    const ViewController* view = ViewController::Instance();
    if (const auto exit = view ? view->PlaceBesideVehicle() : std::nullopt) return exit->position;
    const Vector3 eyes = player.Position() + Vector3::Up * 1.5f;
    std::optional<Vector3> fallback;
    for (const Vector3 side :
         {Vector3(1.6f, 0, 2.6f), {-1.6f, 0, 2.6f}, {0, 0, 1.5f}, {0, 0, -1.5f}, {1.5f, 0, 0}, {-1.5f, 0, 0}}) {
        const Vector3 place = eyes + player.TransformDirection(side), middle = place + Vector3::Down * 0.5f;
        if (FindWall(eyes, place)) continue;
        const RaycastHit ground = FindGround({place, Vector3::Down}, 3, &player);
        if (ground && Physics().OverlapSphere(middle, 0.6f, AllLayers, Triggers::Ignore, 1).empty())
            return ground.point;
        if (!fallback) fallback = ground ? ground.point : place;
    }
    return fallback.value_or(player.Position());
}

void SkinSquidSuperPower::Begin() {
    const Vector3 place = Beside(ViewController::PlayerOrVehicle());
    GameObject* doll = nullptr;
    if (GameStatus::IsOnline()) {
        doll = Realtime().Instantiate(DollName, place, Quaternion::Identity);
    } else if (const GameObject* made = Resources().Load<GameObject>(std::string("Network/") + DollName)) {
        doll = &Instantiate(*made);
        doll->GetTransform().SetPosition(place);
    }
    _currentDoll = Ref<SquidDoll>(doll ? doll->GetComponent<SquidDoll>() : nullptr);
}

void SkinSquidSuperPower::End() {
    if (_currentDoll) _currentDoll->Dismiss();
    _currentDoll = {};
}

}  // namespace game
