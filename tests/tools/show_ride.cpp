// Draws what the players of a room see of a vehicle: the first drives it, the second sits beside the driver, the third
// stands outside. The second row shows it while they hold their triggers.
//     show_ride sheet.png VEHICLE [--touch]
// A vehicle is a type of the catalogue (CarTruck), one of rooms (OnlineTank), or the gun of a map (MapTurret).
#include <iostream>

#include "SavePicture.h"
#include "catalogue/GameObjectManager.h"
#include "core/Layers.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/net/RealtimeClient.h"
#include "engine/platform/Platform.h"
#include "engine/render/Graphics.h"
#include "engine/render/Window.h"
#include "engine/ui/Pointer.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "online/vehicles/Turret_Vehicle.h"
#include "player/ShootButton.h"
#include "player/ViewController.h"
#include "support/TestRoom.h"
#include "vehicles/GameController.h"

namespace game {
namespace {

constexpr int width = 640, height = 360, players = 3;
constexpr Vector3 place(4, 0.3f, 6);

std::shared_ptr<Texture> Picture(TestRoom& room, int player, Window& window) {
    auto as = room.As(player);
    Graphics().Attach(&window);
    room[player].Step(1.0 / 60);
    auto picture = Graphics().Capture()->Resized(width, height);
    Graphics().Attach(nullptr);
    return picture;
}

void Enter(TestRoom& room, DeviceKind device) {
    for (int player = 0; player < players; ++player) {
        auto as = room.As(player);
        Platform().device.kind = device;
        SetUpCollisionLayers();
        TarnwickOnline::NetCore::ChangeGameType(TarnwickOnline::NetCore::GameStatusType::Online);
        GameObject::Create("NetCore").AddComponent<TarnwickOnline::NetCore>();
        GetScenes().LoadNow("Flatgrass");
    }
    room.Join();
    for (int player = 0; player < players; ++player) {
        auto as = room.As(player);
        GetScenes().LoadNow("MainGameplay_Online", SceneMode::Added);
    }
    room.RunSeconds(1);
}

// Places the vehicle and returns the id of its view; 0 for a gun of the map, which each player's world makes itself.
int Put(TestRoom& room, const std::string& name) {
    if (name == "MapTurret") {
        for (int player = 0; player < players; ++player) {
            auto as = room.As(player);
            Instantiate(*Resources().Load<GameObject>("Vehicles/MapTurret"), place, {});
        }
        return 0;
    }
    auto as = room.As(0);
    const auto type = EnumFromName<GameObjectType>(name);
    if (!type) return ViewOf(*Realtime().Instantiate("Prefabs/Vehicles/" + name, place, {}))->Id();
    return ViewOf(GameObjectManager::Instance()
                      ->SpawnNewObjectInRealtimeNetwork(*type, place, {}, false, false, "")
                      ->gameObject)
        ->Id();
}

void GetIn(TestRoom& room, int player, int view) {
    {
        auto as = room.As(player);
        IVehicle* vehicle = view ? Realtime().FindView(view)->GetComponentInChildren<IVehicle>(true)
                                 : FindComponent<TarnwickOnline::Turret_Vehicle>();
        if (vehicle) ViewController::Instance()->ActivateCar(*vehicle);
    }
    room.RunSeconds(0.6);
}

void Fire(TestRoom& room, int player) {
    auto as = room.As(player);
    Pointer thumb;
    if (const auto* controls = Trundor::GameController::Instance()) controls->tankShootButton->OnPointerDown(thumb);
}

int Show(const std::string& file, const std::string& name, DeviceKind device) {
    Window window({.title = "Ride", .width = width * 2, .height = height * 2, .offscreen = true});
    TestRoom room(players);
    Enter(room, device);
    const int view = Put(room, name);
    room.RunSeconds(2);
    for (const int player : {0, 1}) GetIn(room, player, view);
    {
        auto as = room.As(2);
        LocalPlayer& own = *LocalPlayer::Instance();
        own.MoveTo(place + Vector3(-6, 0, 5));
        own.LookAlong(Quaternion::Euler(4, 130, 0));
    }
    room.RunSeconds(2);
    Texture sheet(width * players, height * 2);
    for (int row = 0; row < 2; ++row) {
        if (row > 0) {
            for (const int player : {0, 1}) Fire(room, player);
            room.RunSeconds(0.25);
        }
        for (int player = 0; player < players; ++player)
            PutOnSheet(sheet, *Picture(room, player, window), row * players + player, players);
    }
    SavePicture(sheet, file);
    return 0;
}

}  // namespace
}  // namespace game

int main(int count, char** arguments) {
    const bool touch = count == 4 && std::string_view(arguments[3]) == "--touch";
    if (count == 3 || touch)
        return game::Show(arguments[1], arguments[2], touch ? engine::DeviceKind::Phone : engine::DeviceKind::Computer);
    std::cerr << "show_ride sheet.png VEHICLE [--touch]\n";
    return 2;
}
