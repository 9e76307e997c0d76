// Adds to every map, while a room is played, the managers of the match and the camera for players who have no body.
#include "core/FixedViews.h"
#include "core/Layers.h"
#include "core/PlayLayer.h"
#include "engine/input/OwnKeys.h"
#include "engine/net/NetworkView.h"
#include "engine/render/Camera.h"
#include "online/play/Map.h"
#include "online/play/SpawnArea.h"
#include "online/session/TransferOwnershipManager.h"
#include "online/session/bl_GameManager.h"
#include "online/session/bl_GunPickUpManager.h"
#include "online/session/bl_InputData.h"
#include "online/session/bl_ObjectPooling.h"
#include "online/session/bl_RoomCamera.h"
#include "online/session/bl_RoomSettings.h"
#include "online/session/bl_SpawnPointManager.h"
#include "online/session/settings/bl_PostProcessEffects.h"

namespace game::TarnwickOnline {

namespace {

template <class T> T& AddManager(const char* name, int id) {
    GameObject& object = GameObject::Create(name);
    auto& view = object.AddComponent<NetworkView>();
    view.SetId(id);
    view.streaming = false;
    return object.AddComponent<T>();
}

void BuildCamera() {
    GameObject& object = GameObject::Create("Room Camera");
    if (const auto map = Map::Instance(); map && map->Spawner)
        object.GetTransform().SetPose(map->Spawner->bounds.center + Vector3::Up * 12, Quaternion::Euler(14, 0, 0));
    auto& camera = object.AddComponent<Camera>();
    camera.layerMask = ~Layer::Mask(Layer::PlayerParts, Layer::UI);
    object.AddComponent<bl_RoomCamera>();
}

// The controls on the screen follow the keys that the player has chosen for rooms.
struct KeysOfRooms : Component {
    void OnEnable() override { bl_InputData::Instance().TellDevices(); }
    void OnDisable() override { OwnKeys::Choose({}); }
};

void BuildMatch(Scene&) {
    BuildCamera();
    GameObject& settings = GameObject::Create("Match");
    settings.AddComponent<bl_PostProcessEffects>();
    settings.AddComponent<KeysOfRooms>();
    settings.AddComponent<bl_RoomSettings>();
    settings.AddComponent<bl_SpawnPointManager>();
    settings.AddComponent<bl_GunPickUpManager>();
    GameObject::Create("Shots").AddComponent<bl_ObjectPooling>();
    AddManager<TransferOwnershipManager>("Ownership", FixedView::Ownership);
    AddManager<bl_GameManager>("Match Manager", FixedView::Match);
}

const PlayLayer match(400, "Match", BuildMatch);

}  // namespace

}  // namespace game::TarnwickOnline
