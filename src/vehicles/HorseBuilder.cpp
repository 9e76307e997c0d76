// The horse that stands in maps: saddled, and ready to pull a cart.

#include <array>
#include <cmath>

#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "core/SoundManager.h"
#include "engine/anim/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "vehicles/CarExplosion.h"
#include "vehicles/Horse.h"
#include "vehicles/VehicleParts.h"
#include "vehicles/riders/SeatedRider.h"
#include "world/SharedMapThing.h"

namespace game {

namespace {

float Swing(float part) { return std::sin(part * 2 * Pi); }

// --- How it moves ---

using HorseClip = std::shared_ptr<AnimationClip>;

HorseClip Standing() {
    auto clip = std::make_shared<AnimationClip>("Stand", 4.0f, true);
    clip->Turn("Neck", [](float t) { return Vector3(5 + 5 * Swing(t), 4 * Swing(t * 2), 0); });
    clip->Turn("Tail", [](float t) { return Vector3(0, 0, 14 * Swing(t * 4) * std::max(0.0f, Swing(t))); });
    return clip;
}

// Makes a clip for walking or running. `phases` are the parts of a stride at which the legs begin: front left and
// right, back left and right.
HorseClip Pace(const char* name, float seconds, std::array<float, 4> phases, float reach, float bounce, float pitch) {
    auto clip = std::make_shared<AnimationClip>(name, seconds, true);
    constexpr const char* legs[] = {"LeftFrontLeg", "RightFrontLeg", "LeftBackLeg", "RightBackLeg"};
    for (int i = 0; i < 4; ++i) {
        const float phase = phases[i];
        clip->Turn(legs[i], [=](float t) { return Vector3(reach * Swing(t + phase), 0, 0); });
        // The shin bends while the leg comes forward.
        clip->Turn(std::string(legs[i]) + "/Shin",
                   [=](float t) { return Vector3(1.6f * reach * std::max(0.0f, -Swing(t + phase + 0.25f)), 0, 0); });
    }
    const float beats = pitch > 3 ? 1 : 2;
    clip->Move("", [=](float t) { return Vector3(0, bounce * (1 + Swing(t * beats)), 0); });
    clip->Turn("", [=](float t) { return Vector3(pitch * Swing(t * beats + 0.2f), 0, 0); });
    clip->Turn("Neck", [=](float t) { return Vector3(8 - (4 + 2 * pitch) * Swing(t * beats + 0.3f), 0, 0); });
    clip->Turn("Tail", [=](float t) { return Vector3(12 + 1.2f * reach, 6 * Swing(t), 0); });
    return clip;
}

AnimatorControllerRef Paces() {
    static const AnimatorControllerRef paces = [] {
        auto made = std::make_shared<AnimatorController>();
        made->Bool("Move").Float("Speed");
        auto& layer = made->Layer("Base Layer");
        layer.State("Stand", Standing()).To("Go").When("Move");
        layer.State("Go")
            .Blend("Speed", {{Pace("Walk", 0.95f, {0, 0.5f, 0.75f, 0.25f}, 17, 0.012f, 0.5f), 0.12f},
                             {Pace("Trot", 0.62f, {0, 0.5f, 0.5f, 0}, 26, 0.035f, 1), 0.5f},
                             {Pace("Gallop", 0.48f, {0, 0.14f, 0.55f, 0.68f}, 42, 0.06f, 5), 1}})
            .To("Stand")
            .Unless("Move");
        return made;
    }();
    return paces;
}

// --- What it is made of ---

// The horse stands on two runners instead of hooves, as runners slide over kerbs.
void AddSolids(GameObject& root) {
    for (const float side : {-0.2f, 0.2f}) {
        auto& runner = root.AddComponent<CapsuleCollider>();
        runner.SetAxis(2);
        runner.SetRadius(0.3f);
        runner.SetHeight(1.9f);
        runner.SetCenter({side, 0.3f, 0});
    }
    auto& trunk = root.AddComponent<BoxCollider>();
    trunk.SetCenter({0, 1, 0});
    trunk.SetSize({0.7f, 0.76f, 1.7f});
    auto& head = root.AddComponent<BoxCollider>();
    head.SetCenter({0, 1.6f, 1.05f});
    head.SetSize({0.34f, 0.7f, 0.7f});
}

// Gathers all parts that move with the horse's back below one object, with the seat of the rider.
Transform& GatherBody(GameObject& root) {
    Transform& body = root.AddChild("Body").GetTransform();
    auto* looks = root.GetComponent<MeshRenderer>();
    auto& copy = body.gameObject.AddComponent<MeshRenderer>();
    copy.mesh = looks->mesh;
    copy.materials = looks->materials;
    DestroyNow(*looks);
    for (const char* part :
         {"Neck", "Tail", "LeftFrontLeg", "RightFrontLeg", "LeftBackLeg", "RightBackLeg", "SteeringWheel", "Seat"})
        if (Transform* moved = root.GetTransform().Find(part)) moved->SetParent(&body);
    return body;
}

void Saddle(Horse& horse, const Bounds& bounds) {
    GameObject& root = horse.gameObject;
    GameObject* rider = AddRider(root);
    auto& pose = *rider->GetComponent<SeatedRider>();
    const auto add = [&](const char* name, Vector3 place) -> Transform& {
        Transform& made = root.AddChild(name).GetTransform();
        made.SetLocalPosition(place);
        return made;
    };
    pose.leftFoot = add("StirrupLeft", {-0.41f, 0.84f, 0.06f});
    pose.rightFoot = add("StirrupRight", {0.41f, 0.84f, 0.06f});
    horse.FirstPersonCameraPos = pose.eyes = add("Eyes", {0, 2.3f, 0.1f});
    pose.eyes->SetLocalEulerAngles({14, 0, 0});
    pose.eyesAt = {0, 0.26f, 0.06f};  // over the mane
    auto& seats = root.AddComponent<TarnwickOnline::VehicleSeats>()._seats;
    seats.resize(1);
    seats.front().View = Ref<GameObject>(rider);
    AddDoor(root, bounds);
}

GameObject* MakeHorse() {
    GameObject& root = GameObject::CreateTemplate("Horse");
    const auto model = Model::Load("animals/horse");
    ModelOptions looks;
    looks.colliders = false;
    BuildModel(*model, root, looks);
    AddSolids(root);
    root.SetTag("Car");
    root.SetLayerInTree(Layer::GravyGunObject);
    root.AddComponent<Body>().SetMass(400);
    root.AddComponent<InteractableGravyObject>();
    root.AddComponent<NetworkView>();
    root.AddComponent<SharedMapThing>();

    auto& horse = root.AddComponent<Horse>();
    horse.VehicleName = "Horse";
    horse.Gearbox.MainRatio = horse.Gearbox.ReversGearRatio = 1;
    horse.Gearbox.GearsRatio = {1};
    horse.carExplosion = AddWreck(root);
    horse.fireFx = AddFlames(root, model->GetBounds());
    horse.burnable = true;
    AddHitch(horse);
    Saddle(horse, model->GetBounds());
    constexpr float rider = 0.7f;  // metres that the rider's name is above the horse's ears
    root.AddComponent<TarnwickOnline::bl_NamePlateDrawer>().height = model->GetBounds().Max().y + rider;
    GameObject& hooves = root.AddChild("Hooves");
    horse._gallopingSFX = AddPlacedSound(hooves, {.clip = MakeSound("gallop"),
                                                  .playOnWake = false,
                                                  .loop = true,
                                                  .volume = 0,
                                                  .minDistance = 4,
                                                  .group = SoundManager::MainMixer});
    auto& animator = GatherBody(root).gameObject.AddComponent<Animator>();
    animator.SetController(Paces());
    horse._animator = animator;
    return &root;
}

const ResourceMaker<GameObject> horse("Prefabs/Vehicles/Horse", MakeHorse);

}  // namespace

}  // namespace game
