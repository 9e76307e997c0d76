#include "vehicles/VehicleParts.h"

#include "core/Layers.h"
#include "engine/anim/HumanoidPoses.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Humanoid.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "vehicles/CarEnterTrigger.h"
#include "vehicles/CarExplosion.h"
#include "weapons/legacy/Fireball.h"

namespace game {

void AddDoor(GameObject& root, const Bounds& bounds) {
    GameObject& door = GameObject::Create("EnterZone", &root.GetTransform());
    door.SetLayer(Layer::IgnoreRaycast);
    auto& zone = door.AddComponent<BoxCollider>();
    zone.SetTrigger(true);
    zone.SetCenter(bounds.center);
    zone.SetSize(bounds.Size() + Vector3(2.4f, 0.5f, 2));
    GameObject& exit = GameObject::Create("Exit", &door.GetTransform());
    exit.GetTransform().SetLocalPosition({bounds.center.x - bounds.extents.x - 0.8f, 0.2f, bounds.center.z});
    door.AddComponent<CarEnterTrigger>().ExitPosition = exit.GetTransform();
}

// --- Who sits in it ---

GameObject* AddRider(GameObject& root) {
    Transform* seat = root.GetTransform().Find("Seat");
    if (!seat) return nullptr;
    GameObject& rider = GameObject::Create("Rider", seat);
    HumanoidLooks looks;  // those of the player
    looks.colors = {{"top", *PaletteColor("orange")}, {"trousers", *PaletteColor("navy")}};
    looks.wears = {"hair-short"};
    looks.height = 1.75f;
    BuildHumanoid(looks, rider);
    const float size = looks.height / 1.9f;
    rider.GetTransform().SetLocalPosition({0, -0.45f * size, 0});

    HumanPose pose = HumanoidPoses::At(HumanMove::Sit, 0);
    pose[HumanBone::LeftUpperArm] = Quaternion::Euler({-58, 8, 0});  // his hands reach for the wheel
    pose[HumanBone::RightUpperArm] = Quaternion::Euler({-58, -8, 0});
    pose[HumanBone::LeftLowerArm] = pose[HumanBone::RightLowerArm] = Quaternion::Euler({-24, 0, 0});
    std::array<Transform*, HumanBoneCount> bones;
    for (int i = 0; i < HumanBoneCount; ++i) {
        Transform& parent = i == 0 ? rider.GetTransform() : *bones[int(HumanBones[i].parent)];
        bones[i] = parent.Find(HumanBones[i].name);
        bones[i]->SetLocalRotation(pose.turns[i]);
    }
    bones[0]->Translate(pose.hips * size);
    rider.SetActive(false);
    return &rider;
}

// --- Its end ---

CarExplosion& AddWreck(GameObject& root) {
    GameObject& wreck = GameObject::Create("Wreck", &root.GetTransform());
    wreck.SetActive(false);
    std::vector<Ref<Transform>> parts;
    const auto add = [&](const MeshRenderer* looks) {
        if (!looks || !looks->mesh) return;
        GameObject& part = GameObject::Create(looks->gameObject.name, &wreck.GetTransform());
        part.GetTransform().SetPose(looks->transform.Position(), looks->transform.Rotation());
        auto& copy = part.AddComponent<MeshRenderer>();
        copy.mesh = looks->mesh;
        copy.materials = looks->materials;
        Bounds bounds(looks->mesh->vertices.front(), {});
        for (const Vector3& vertex : looks->mesh->vertices) bounds.Encapsulate(vertex);
        auto& solid = part.AddComponent<BoxCollider>();
        solid.SetCenter(bounds.center);
        solid.SetSize(Vector3::Max(bounds.Size() * 0.85f, Vector3::One * 0.05f));
        parts.emplace_back(part.GetTransform());
    };
    add(root.GetComponent<MeshRenderer>());
    for (const Transform* part : root.GetTransform().Children())
        if (part != &wreck.GetTransform()) add(part->gameObject.GetComponent<MeshRenderer>());

    GameObject& fire = GameObject::Create("Fire", &wreck.GetTransform());
    BuildEffect("fire", fire);
    fire.SetActive(false);
    Ombrevo::Kestrune::Legacy::BuildFireball(GameObject::Create("Blast", &wreck.GetTransform()), 1.6f);
    auto& explosion = wreck.AddComponent<CarExplosion>();
    explosion.partsForExplose = std::move(parts);
    explosion.fireFx = fire;
    explosion.blackmaterial = std::make_shared<Material>("Burnt", Color(0.07f, 0.065f, 0.07f));
    return explosion;
}

GameObject& AddFlames(GameObject& root, const Bounds& bounds) {
    GameObject& fire = GameObject::Create("Fire", &root.GetTransform());
    fire.GetTransform().SetLocalPosition({0, bounds.center.y, bounds.center.z + bounds.extents.z * 0.55f});
    GameObject& steam = GameObject::Create("Steam", &fire.GetTransform());
    BuildEffect("steam", steam);
    steam.SetActive(false);
    BuildEffect("fire", fire);
    fire.SetActive(false);
    return fire;
}

}  // namespace game
