#include "online/space/HangarShips.h"

#include <algorithm>

#include "core/Authority.h"
#include "core/Layers.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/NetPlayer.h"
#include "online/space/HangarLaunch.h"
#include "online/space/StartShip_Vehicle.h"
#include "online/vehicles/RoomVehicles.h"

namespace game::TarnwickOnline {

static const ValueList fromHangar{true};  // instantiation data of ships that the hangar has made

void HangarShips::Start() { StartRoutine(KeepSupplied()); }

Routine HangarShips::KeepSupplied() {
    constexpr int launch = 4;  // seconds until the last ship has left its berth
    for (int empty = 0; true; empty = HasShip() ? 0 : empty + 1) {
        if (empty > launch && Realtime().InRoom() && Realtime().IsHost()) Refill();
        co_await Seconds(1);
    }
}

bool HangarShips::HasShip() const {
    return std::ranges::any_of(FindComponents<StartShip_Vehicle>(), [&](const StartShip_Vehicle* ship) {
        return ship->HasRoom() && hangar.Contains(transform.InverseTransformPoint(ship->transform.Position()));
    });
}

static bool IsOfHangar(const StartShip_Vehicle& ship) {
    const NetworkView* view = ViewOf(ship.gameObject);
    return view && (view->Creator() == 0 || view->InstantiationData() == fromHangar);
}

// Removes the ships that players have left behind, but for each player one stays, the nearest: he may be on his way
// back to it. Ships that players have placed themselves are theirs.
static void RemoveLeftBehind() {
    std::vector<StartShip_Vehicle*> left = FindComponents<StartShip_Vehicle>();
    std::erase_if(left, [](const StartShip_Vehicle* ship) { return !ship->HasRoom() || !IsOfHangar(*ship); });
    for (const NetPlayer* player : FindComponents<NetPlayer>()) {
        const auto distance = [&](const StartShip_Vehicle* ship) {
            return Vector3::Distance(ship->transform.Position(), player->Whereabouts());
        };
        if (player->IsAlive() && !left.empty()) left.erase(std::ranges::min_element(left, {}, distance));
    }
    for (const StartShip_Vehicle* ship : left) Remove(ship->gameObject);
}

static bool IsFree(const HangarShips::Berth& berth) {
    constexpr float high = 2.5f;  // metres above the floor
    constexpr Vector3 room{4.5f, 2, 6};
    constexpr uint32_t solid = Layer::Mask(Layer::Ship, Layer::Character, Layer::Local, Layer::GravyGunObject);
    return Physics()
        .OverlapBox(berth.place.position + Vector3::Up * high, room, berth.place.rotation, solid, Triggers::Ignore, 1)
        .empty();
}

void HangarShips::Refill() const {
    RemoveLeftBehind();
    for (const Berth& berth : berths)
        if (IsFree(berth))
            Realtime().InstantiateForRoom(berth.ship, berth.place.position, berth.place.rotation, fromHangar);
}

void AddHangarShips(GameObject& hangar) {
    hangar.AddChild("HangarShips").AddComponent<HangarShips>([&](HangarShips& made) {
        made.hangar = hangar.GetComponentInChildren<HangarLaunch>(true)->hangar;
        for (const Transform* root : hangar.GetScene().Roots())
            for (const RoomVehicle& kind : RoomVehicle::All())
                if (root->gameObject.GetComponent<StartShip_Vehicle>() && root->Name().starts_with(kind.name))
                    made.berths.push_back({kind.Template(), {root->Position(), root->Rotation()}});
    });
}

}  // namespace game::TarnwickOnline
