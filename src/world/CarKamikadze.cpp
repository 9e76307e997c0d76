#include "world/CarKamikadze.h"

#include "catalogue/Catalogue.h"
#include "core/Layers.h"
#include "engine/anim/Animator.h"
#include "engine/anim/HumanoidPoses.h"
#include "engine/base/Coroutine.h"
#include "engine/physics/Body.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/render/Humanoid.h"
#include "engine/render/Palette.h"
#include "online/vehicles/VehicleSeats.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"
#include "vehicles/CarEnterTrigger.h"
#include "weapons/legacy/Fireball.h"
#include "world/Bomb.h"

namespace game {

// --- The car ---

void CarKamikadze::Wake() {
    carController = GetComponent<Trundor::CarController>();
    carEnterTrigger = GetComponentInChildren<CarEnterTrigger>(true);
    if (!carEnterTrigger) return;
    carEnterTrigger->blockExitPointPositioning = true;
    exit = carEnterTrigger->ExitPosition;
    if (exit) exit->SetParent(nullptr);  // it does not go with the car
}

void CarKamikadze::OnDestroy() {
    if (exit) Destroy(exit->gameObject);
    if (cameraManModel) Destroy(*cameraManModel);
}

void CarKamikadze::Update() {
    if (!carController || playerIn == carController->playerIn) return;
    playerIn = carController->playerIn;
    playerIn ? Enter() : Exit();
}

void CarKamikadze::Enter() {
    LocalPlayer* player = LocalPlayer::Instance();
    if (!player || !cameraManModel) return;
    const Vector3 place = player->TargetTransform().Position();
    Transform& figure = cameraManModel->GetTransform();
    figure.SetParent(nullptr);
    cameraManModel->SetActive(true);
    const Vector3 way = (transform.Position() - place).WithY(0);
    figure.SetPose(place, way.Length() > 0.01f ? Quaternion::LookRotation(way) : Quaternion::Identity);
    if (exit) exit->SetPosition(place);
}

void CarKamikadze::Exit() {
    // Who leaves it to its fate watches the blast from his own place.
    if (cameraManModel) cameraManModel->SetActive(false);
}

void CarKamikadze::Explode() {
    if (std::exchange(explodes, true)) return;
    StartRoutine(GetOutAndExplode());
}

Routine CarKamikadze::GetOutAndExplode() {
    ViewController* view = ViewController::Instance();
    if (view && view->carKamikadze == this && view->activeCarController) view->ActivateCharacter(false);
    co_await Seconds(0.1f);
    if (!bomb) co_return;
    bomb->transform.SetParent(nullptr);  // the car bursts before the blast has reached everything
    bomb->gameObject.SetActive(true);
    bomb->Explosion(transform.Up());
}

// --- The figure ---

void CameraMan::OnEnable() {
    transform.SetParent(nullptr);
    for (Body* body : GetComponentsInChildren<Body>()) body->SetContinuous(true);
    ApplyImpulse();
}

void CameraMan::ApplyImpulse() {
    if (auto* body = GetComponent<Body>()) body->AddForce(impulseForce, ForceMode::VelocityChange);
}

void CameraMan::OnDisable() {
    if (auto* body = GetComponent<Body>()) body->SetVelocity({});
}

namespace {

GameObject& AddFigure(GameObject& car) {
    GameObject& figure = GameObject::Create("Camera Man", &car.GetTransform());
    figure.SetActive(false);
    figure.SetLayer(Layer::GravyGunObject);
    HumanoidLooks looks;  // those of the player
    looks.colors = {{"top", *PaletteColor("orange")}, {"trousers", *PaletteColor("navy")}};
    looks.wears = {"hair-short"};
    looks.height = 1.75f;
    BuildHumanoid(looks, figure);
    static const AnimatorControllerRef stands = [] {
        auto clip = std::make_shared<AnimationClip>("Steer", 2.0f, true);
        clip->Body([](float t) {  // both hands on the remote control before his chest
            HumanPose pose = HumanoidPoses::At(HumanMove::Idle, t);
            pose[HumanBone::LeftUpperArm] = Quaternion::Euler({-34, 12, 0});
            pose[HumanBone::RightUpperArm] = Quaternion::Euler({-34, -12, 0});
            pose[HumanBone::LeftLowerArm] = Quaternion::Euler({-68, 22, 0});
            pose[HumanBone::RightLowerArm] = Quaternion::Euler({-68, -22, 0});
            return pose;
        });
        auto made = std::make_shared<AnimatorController>();
        made->Layer("Base Layer").State("Steer", clip);
        return made;
    }();
    figure.AddComponent<Animator>().SetController(stands);
    GameObject& remote = GameObject::Create("Remote", &figure.GetTransform());
    remote.GetTransform().SetLocalPosition({0, 1.12f, 0.4f});
    BuildModel("remote-control", remote);
    auto& shape = figure.AddComponent<CapsuleCollider>();
    shape.SetCenter({0, 0.88f, 0});
    shape.SetHeight(1.75f);
    shape.SetRadius(0.28f);
    auto& body = figure.AddComponent<Body>();
    body.SetMass(70);
    body.SetFrozenAxes(Freeze::Rotation);
    figure.AddComponent<CameraMan>();
    return figure;
}

void MakeKamikaze(GameObjectType type, const CatalogueRow&, GameObject& root) {
    if (type != GameObjectType::CarKamikadze) return;
    if (auto* seats = root.GetComponent<TarnwickOnline::VehicleSeats>())  // nobody sits in it
        for (auto& seat : seats->_seats) {
            if (seat.View) DestroyNow(*seat.View);
            seat.View = {};
        }
    GameObject& charge = GameObject::Create("Charge", &root.GetTransform());
    charge.GetTransform().SetLocalPosition({0, 1.2f, 0});
    charge.SetActive(false);
    auto& bomb = charge.AddComponent<Bomb>();
    bomb.explosiveRadius = 11;
    bomb.explosiveSpeed = 60;
    bomb.explosionForce = 900;
    bomb.damage = 250;
    bomb.rotateOnFall = false;
    GameObject& blast = GameObject::Create("Blast", &charge.GetTransform());
    blast.SetActive(false);
    bomb._explosionFxMult = 1.7f;
    Ombrevo::Kestrune::Legacy::BuildFireball(blast, bomb._explosionFxMult);
    bomb.explosive = blast;
    auto& kamikaze = root.AddComponent<CarKamikadze>();
    kamikaze.bomb = bomb;
    kamikaze.cameraManModel = AddFigure(root);
}
const ArchetypePart kamikaze("vehicle", 450, MakeKamikaze);

}  // namespace

}  // namespace game
