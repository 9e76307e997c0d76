#include "vehicles/VehicleParts.h"

#include <algorithm>
#include <functional>

#include "catalogue/Catalogue.h"
#include "core/Layers.h"
#include "economy/skins/LoadCharacterSkin.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/Humanoid.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"
#include "online/vehicles/AdvancedCarCameraFollow.h"
#include "vehicles/CarEnterTrigger.h"
#include "vehicles/CarExplosion.h"
#include "vehicles/VehiclePassengerActivator.h"
#include "vehicles/kit/Car.h"
#include "vehicles/riders/SeatedRider.h"
#include "weapons/legacy/Fireball.h"

namespace game {

void AddDoor(GameObject& root, const Bounds& bounds) {
    GameObject& door = root.AddChild("EnterZone");
    door.SetLayer(Layer::IgnoreRaycast);
    auto& zone = door.AddComponent<BoxCollider>();
    zone.SetTrigger(true);
    zone.SetNoticed(Layer::Mask(Layer::Character, Layer::Local, Layer::TrailerHitch));
    zone.SetCenter(bounds.center);
    zone.SetSize(bounds.Size() + Vector3(2.4f, 0.5f, 2));
    GameObject& exit = door.AddChild("Exit", {bounds.center.x - bounds.extents.x - 0.8f, 0.2f, bounds.center.z});
    door.AddComponent<CarEnterTrigger>().ExitPosition = exit.GetTransform();
}

void AddHitch(Trundor::Car& car) {
    Transform* hitch = car.transform.Find("Hitch");
    if (!hitch) return;
    car.TrailerConnectorPosition = *hitch;
    car.TrailerConnectorMask = Layer::Mask(Layer::TrailerHitch);
}

void AddPassengerView(GameObject& root, const Bounds& bounds) {
    GameObject& view = root.AddChild("PassengerView");
    view.SetActive(false);
    auto& passengers = view.AddComponent<Trundor::VehiclePassengerActivator>();
    GameObject& middle = view.AddChild("Target", bounds.center + Vector3::Up * bounds.extents.y);
    passengers._cameraTarget = middle.GetTransform();
    GameObject& eyes = view.AddChild("Camera");
    eyes.SetActive(false);
    auto& camera = eyes.AddComponent<Camera>();
    camera.depth = 50;
    camera.layerMask = ~Layer::Mask(Layer::PlayerParts, Layer::UI);
    passengers.MyCamera = camera;
    auto& follow = eyes.AddComponent<TarnwickOnline::AdvancedCarCameraFollow>();
    follow.target = middle.GetTransform();
    follow.offset = {0, 1, -2.5f - bounds.extents.z * 1.6f};
    follow.smoothTime = 0.12f;
    follow.rotationSpeed = 16;
}

// --- Who sits in it ---

namespace {

// Puts the rider's hands to the ends of a handlebar, to both sides of a wheel, or round a stick.
void HoldSteeringWheel(SeatedRider& rider, Transform& wheel) {
    const auto* looks = wheel.GetComponent<MeshRenderer>();
    if (!looks || !looks->mesh || looks->mesh->vertices.empty()) return;
    Vector3 most;
    for (const Vector3& vertex : looks->mesh->vertices) most = Vector3::Max(most, vertex);
    const float side = std::max(most.x * 0.85f, 0.04f);
    rider.leftHand = wheel.AddChild("GripLeft", {-side, most.y * 0.7f, 0});
    rider.rightHand = wheel.AddChild("GripRight", {side, most.y * 0.7f, 0});
}

// Whether any part of the vehicle is right above the seat.
bool HasRoof(const GameObject& root, const Transform& seat) {
    constexpr float lap = 0.3f;  // metres above the seat
    const auto turn = [](Vector3 from, Vector3 to) { return from.x * to.z - from.z * to.x; };
    for (const auto* part : root.GetComponentsInChildren<MeshRenderer>(true)) {
        const auto corner = [&](size_t i) {
            return seat.InverseTransformPoint(part->transform.TransformPoint(part->mesh->vertices[i]));
        };
        if (!part->mesh || part->transform.IsChildOf(seat)) continue;
        const std::vector<uint32_t>& triangles = part->mesh->triangles;
        for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
            const Vector3 a = corner(triangles[i]), b = corner(triangles[i + 1]), c = corner(triangles[i + 2]);
            const float ab = turn(a, b), bc = turn(b, c), ca = turn(c, a);
            if (std::min({a.y, b.y, c.y}) > lap && ((ab > 0 && bc > 0 && ca > 0) || (ab < 0 && bc < 0 && ca < 0)))
                return true;
        }
    }
    return false;
}

}  // namespace

// Makes a figure that sits at this place, switched off.
static SeatedRider& MakeRider(Transform& seat) {
    GameObject& rider = GameObject::Create("Rider", &seat);
    rider.SetActive(false);
    HumanoidLooks looks;  // the same as those of the player
    looks.colors = {{"top", *PaletteColor("orange")}, {"trousers", *PaletteColor("navy")}};
    looks.wears = {"hair-short"};
    looks.height = 1.75f;
    BuildHumanoid(looks, rider);
    // The player who sits down says which skin it shows.
    auto& skin = rider.AddComponent<SkinManagement::LoadCharacterSkin>();
    skin.block = true;
    skin.height = looks.height;
    rider.GetTransform().SetLocalPosition({0, -0.45f * looks.height / 1.9f, 0});
    rider.AddComponent<Animator>().SetController(SeatedRider::Poses());
    return rider.AddComponent<SeatedRider>();
}

GameObject* AddRider(GameObject& root) {
    Transform* seat = root.GetTransform().Find("Seat");
    if (!seat) return nullptr;
    const bool drives = !seat->Find("Rider");
    SeatedRider& pose = MakeRider(*seat);
    if (HasRoof(root, *seat)) pose.GetComponent<SkinManagement::LoadCharacterSkin>()->room = 1.95f;
    // A rider who has nothing to hold stands.
    const auto has = [&](const char* part) { return root.GetTransform().Find(part) != nullptr; };
    if (drives && !has("SteeringWheel") && !has("Turret") && !has("Gun")) {
        pose.stands = true;
        pose.transform.SetLocalPosition({});
    }
    if (Transform* wheel = drives ? root.GetTransform().Find("SteeringWheel") : nullptr)
        HoldSteeringWheel(pose, *wheel);
    return &pose.gameObject;
}

// Lets a player sit on the racing seat, which can be glued onto a platform.
static void AddOccupant(GameObjectType type, const CatalogueRow&, GameObject& root) {
    if (type != GameObjectType::CarChair) return;
    GameObject& occupant = MakeRider(root.GetTransform()).gameObject;
    occupant.SetTag("CharacterModel");
    constexpr Vector3 cushion(0, 0.42f, 0.02f);
    occupant.GetTransform().SetLocalPosition(occupant.GetTransform().LocalPosition() + cushion);
}
static const ArchetypePart racingSeat("furniture", 300, AddOccupant);

// --- Its end ---

CarExplosion& AddWreck(GameObject& root) {
    GameObject& wreck = root.AddChild("Wreck");
    wreck.SetActive(false);
    std::vector<Ref<Transform>> parts;
    const auto add = [&](const MeshRenderer* looks) {
        if (!looks || !looks->mesh) return;
        GameObject& part = wreck.AddChild(looks->gameObject.name);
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
    const std::function<void(const GameObject&)> addTree = [&](const GameObject& object) {
        if (!object.ActiveSelf()) return;
        add(object.GetComponent<MeshRenderer>());
        for (const Transform* part : object.GetTransform().Children()) addTree(part->gameObject);
    };
    addTree(root);

    GameObject& fire = wreck.AddChild("Fire");
    BuildEffect("fire", fire);
    fire.SetActive(false);
    Ombrevo::Kestrune::Legacy::BuildFireball(wreck.AddChild("Blast"), 1.6f);
    auto& explosion = wreck.AddComponent<CarExplosion>();
    explosion.partsForExplose = std::move(parts);
    explosion.fireFx = fire;
    explosion.blackmaterial = std::make_shared<Material>("Burnt", Color(0.07f, 0.065f, 0.07f));
    return explosion;
}

GameObject& AddFlames(GameObject& root, const Bounds& bounds) {
    GameObject& fire = root.AddChild("Fire", {0, bounds.center.y, bounds.center.z + bounds.extents.z * 0.55f});
    GameObject& steam = fire.AddChild("Steam");
    BuildEffect("steam", steam);
    steam.SetActive(false);
    BuildEffect("fire", fire);
    fire.SetActive(false);
    return fire;
}

}  // namespace game
