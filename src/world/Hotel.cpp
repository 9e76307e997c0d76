// Adds what players of a room find in the grand hotel: doors that are the same on all devices, a ladder to the roof,
// jump platforms, ammunition, medical kits, and a slope that kills.

#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "engine/audio/SoundMaker.h"
#include "engine/base/Scenes.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/physics/Body.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/HingeJoint.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Model.h"
#include "online/session/bl_ItemManager.h"
#include "online/session/level/Supplies.h"
#include "online/session/level/bl_BasicDoor.h"
#include "online/session/level/bl_DeathZone.h"
#include "online/session/level/bl_JumpPlatform.h"
#include "online/session/level/bl_Ladder.h"

namespace game {

namespace {

using namespace TarnwickOnline;

template <class T> T& AddTrigger(GameObject& object, Vector3 center) {
    auto& area = object.AddComponent<T>();
    area.SetTrigger(true);
    area.SetCenter(center);
    return area;
}

template <class T> GameObject* MakeItem(const char* name, const char* model) {
    GameObject& object = GameObject::CreateTemplate(name);
    object.SetLayer(Layer::Interactable);
    BuildModel(model, object);
    AddTrigger<SphereCollider>(object, {0, 0.7f, 0}).SetRadius(0.8f);
    object.AddComponent<T>();
    return &object;
}

GameObject* MakeJumpPlatform() {
    GameObject& object = GameObject::CreateTemplate("Jump Platform");
    BuildModel("hotel/jump-platform", object);
    AddTrigger<BoxCollider>(object, {0, 0.7f, 0}).SetSize({1.3f, 0.8f, 1.3f});
    object.AddComponent<bl_JumpPlatform>().JumpSound = MakeSound("whoosh", 5);
    return &object;
}

const ResourceMaker<GameObject> ammunition("Prefabs/Level/Ammunition",
                                           [] { return MakeItem<bl_Ammo>("Ammunition", "hotel/ammunition"); });
const ResourceMaker<GameObject> kit("Prefabs/Level/MedicalKit",
                                    [] { return MakeItem<bl_MedicalKit>("Medical Kit", "hotel/medical-kit"); });
const ResourceMaker<GameObject> jumpPlatform("Prefabs/Level/JumpPlatform", MakeJumpPlatform);

GameObject& AddArea(const char* name, Bounds area) {
    GameObject& object = GameObject::Create(name);
    object.SetLayer(Layer::IgnoreRaycast);
    object.GetTransform().SetPosition(area.center);
    AddTrigger<BoxCollider>(object, {}).SetSize(area.Size());
    return object;
}

// Replaces the swinging doors of the hotel's rooms by doors that open for all players of the room alike.
void AddDoors(const Transform& house) {
    auto& doors = GameObject::Create("Doors").AddComponent<bl_DoorManager>();
    for (Transform* part : house.Find("Inside")->Children()) {
        GameObject& leaf = part->gameObject;
        if (!leaf.name.starts_with("Door")) continue;
        DestroyNow(*leaf.GetComponent<InteractableGravyObject>());
        DestroyNow(*leaf.GetComponent<HingeJoint>());
        auto* body = leaf.GetComponent<Body>();
        body->SetKinematic(true);
        leaf.SetLayerInTree(Layer::Default);
        auto& door = leaf.AddComponent<bl_BasicDoor>();
        door.doorPivot = *part;
        const Vector3 closed = part->LocalRotation().EulerAngles();
        door.CloseRotation = closed;
        door.OpenInsideRotation += closed;
        door.OpenOutsideRotation += closed;
        door.OpenSound = MakeSound("door", 1);
        door.CloseSound = MakeSound("door", 2);
        doors.allDoors.emplace_back(door);
    }
}

// Adds a ladder from the ground beside the wall to behind the railing of the roof.
void AddLadder(Vector3 bottom, Vector3 top, float yaw) {
    GameObject& object = GameObject::Create("Ladder");
    object.GetTransform().SetPose(bottom, Quaternion::Euler(-90, yaw, 0));
    const auto end = [&](const char* name, Vector3 place) {
        GameObject& area = object.AddChild(name);
        area.SetLayer(Layer::IgnoreRaycast);
        area.GetTransform().SetPose(place, {});
        auto& touch = AddTrigger<BoxCollider>(area, {0, 1, 0});
        touch.SetSize({0.7f, 2, 0.7f});
        return Ref<Collider>(touch);
    };
    object.AddComponent<bl_Ladder>([&](bl_Ladder& ladder) {
        ladder.BottomCollider = end("Bottom", bottom);
        ladder.TopCollider = end("Top", top);
    });
}

// Gives ammunition and medical kits names that are the same on all devices.
void NameSupplies(const Scene& scene) {
    int count = 0;
    for (const Transform* root : scene.Roots())
        for (auto* item : root->gameObject.GetComponentsInChildren<Supply>(true)) {
            item->ItemName = item->gameObject.name + " " + std::to_string(++count);
            item->isInitializated = true;
        }
    GameObject::Create("Supplies").AddComponent<bl_ItemManager>();
}

void BuildLevel(Scene& scene) {
    for (const Transform* root : scene.Roots())
        if (const Transform* house = root->Find("hotel")) AddDoors(*house);
    AddArea("Doors Area", {{0, 9, 0}, {16, 10, 11}}).AddComponent<bl_CameraRayActiveTrigger>();
    AddLadder({12.75f, 0.05f, 1}, {11.2f, 16.2f, 1}, -90);
    AddArea("Avalanche Slope", {{0, 20, 90}, {90, 40, 6}}).AddComponent<bl_DeathZone>().CustomMessage.clear();
    NameSupplies(scene);
}

const SceneBuilder level("Hotel", 900, "Level", BuildLevel);

}  // namespace

}  // namespace game
