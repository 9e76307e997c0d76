#include "economy/powers/SkinSquidSuperPower.h"

#include "core/GameStatus.h"
#include "economy/powers/SquidDoll.h"
#include "engine/data/Resources.h"
#include "engine/net/RealtimeClient.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"
#include "world/MapBarrier.h"

namespace game {

// Returns a place beside the player or his vehicle.
static Vector3 Beside(const Transform& player) {
    const ViewController* view = ViewController::Instance();
    if (const auto exit = view ? view->PlaceBesideVehicle() : std::nullopt) return exit->position;
    const Vector3 eyes = Vector3::Up * 1.5f, way = player.Forward() * 2.6f + player.Right() * 1.6f;
    const Vector3 place = player.Position();
    return FindWall(place + eyes, place + eyes + way) ? place : place + way;
}

void SkinSquidSuperPower::Begin() {
    const Transform& player = ViewController::PlayerOrVehicle();
    // On foot, an offline player can push the doll aside. In a room he would stand inside it and see nothing else.
    const bool isPushed = !GameStatus::IsOnline() && &player == &LocalPlayer::Instance()->TargetTransform();
    const Vector3 place = isPushed ? player.Position() : Beside(player);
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
