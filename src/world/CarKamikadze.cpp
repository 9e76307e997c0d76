#include "world/CarKamikadze.h"

#include "catalogue/Catalogue.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "economy/skins/LoadCharacterSkin.h"
#include "engine/anim/Animator.h"
#include "engine/anim/HumanoidPoses.h"
#include "engine/base/Coroutine.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Body.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Humanoid.h"
#include "engine/render/Palette.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"
#include "vehicles/CarEnterTrigger.h"
#include "vehicles/VehicleSeats.h"
#include "weapons/legacy/Fireball.h"
#include "world/Bomb.h"

namespace game {

using TarnwickOnline::VehicleSeats;

// --- The car ---

void CarKamikadze::Wake() {
    carController = GetComponent<Trundor::CarController>();
    carEnterTrigger = GetComponentInChildren<CarEnterTrigger>(true);
    if (!carEnterTrigger) return;
    carEnterTrigger->blockExitPointPositioning = true;
    exit = carEnterTrigger->ExitPosition;
    if (exit) exit->SetParent(nullptr);  // the exit must not move with the car
}

void CarKamikadze::OnDestroy() {
    if (exit) Destroy(exit->gameObject);
    if (cameraManModel) Destroy(*cameraManModel);
}

MethodTable CarKamikadze::Methods() {
    return Component::Methods().With({{"StandAt", &CarKamikadze::StandAt, Caller::Anybody},
                                      {"Explode", &CarKamikadze::Explode, Caller::OwnerOrHost}});
}

void CarKamikadze::Update() {
    if (!carController || std::exchange(playerIn, carController->playerIn) == carController->playerIn) return;
    LocalPlayer* player = LocalPlayer::Instance();
    if (playerIn && carController->Active && player)
        CustomGameplayTools::InvokeActionForAllGameTypes(
            &CarKamikadze::StandAt, this, {player->TargetTransform().Position()}, Target::All.LatestOnly());
}

// Moves the figure and the exit. Only the driver's device may say where he stands.
void CarKamikadze::StandAt(Vector3 place, const CallInfo& info) {
    const auto* seats = carController ? carController->Seats.Get() : nullptr;
    if (!cameraManModel || !seats || (IsShared(gameObject) && seats->_seats.front().ActorNr != info.sender)) return;
    const Vector3 way = (transform.Position() - place).WithY(0);
    cameraManModel->GetTransform().SetPose(place,
                                           way.Length() > 0.01f ? Quaternion::LookRotation(way) : Quaternion::Identity);
    if (exit) exit->SetPosition(place);
}

void CarKamikadze::Explode() {
    if (std::exchange(explodes, true)) return;
    StartRoutine(GetOutAndExplode());
}

// Throws out the driver and sets off the bomb. In a room the damage counts as the driver's.
Routine CarKamikadze::GetOutAndExplode() {
    const auto* seats = carController ? carController->Seats.Get() : nullptr;
    const NetworkView* driver = seats ? Realtime().FindView(seats->_seats.front().PlayerId) : nullptr;
    if (bomb && driver) bomb->shotBy = Ref<Component>(driver->transform);
    ViewController* view = ViewController::Instance();
    if (view && carController && carController->Active) view->ActivateCharacter(false);  // passengers stay inside
    co_await Seconds(0.1f);
    if (!bomb) co_return;
    // The car may be shot to pieces before the blast has reached everything, so the bomb must not go with it.
    bomb->transform.SetParent(nullptr);
    bomb->gameObject.SetActive(true);
    bomb->Explosion(transform.Up());
}

// --- The figure ---

// Puts the figure where the driver stands. On other devices his exact place arrives a moment later.
void CameraMan::OnEnable() {
    transform.SetParent(nullptr);
    const NetworkView* avatar = seats ? Realtime().FindView(seats->_seats.front().PlayerId) : nullptr;
    LocalPlayer* player = LocalPlayer::Instance();
    if (avatar || player) transform.SetPosition((avatar ? avatar->transform : player->TargetTransform()).Position());
    // When the driver gets out he stands in the figure until the server has freed his seat.
    if (avatar && avatar->IsMine())
        for (Collider* his : avatar->GetComponentsInChildren<Collider>(true))
            Physics().IgnoreCollision(*GetComponent<Collider>(), *his);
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
    GameObject& figure = car.AddChild("Camera Man");
    figure.SetActive(false);
    figure.SetLayer(Layer::GravyGunObject);
    HumanoidLooks looks;  // the same as those of the player
    looks.colors = {{"top", *PaletteColor("orange")}, {"trousers", *PaletteColor("navy")}};
    looks.wears = {"hair-short"};
    looks.height = 1.75f;
    BuildHumanoid(looks, figure);
    auto& skin = figure.AddComponent<SkinManagement::LoadCharacterSkin>();  // the driver says which skin it shows
    skin.block = true;
    skin.height = looks.height;
    static const AnimatorControllerRef stands = [] {
        auto clip = std::make_shared<AnimationClip>("Steer", 2.0f, true);
        clip->Body([](float t) {  // holds a remote control before the chest with both hands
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
    GameObject& remote = figure.AddChild("Remote", {0, 1.12f, 0.4f});
    BuildModel("remote-control", remote);
    auto& shape = figure.AddComponent<CapsuleCollider>();
    shape.SetCenter({0, 0.88f, 0});
    shape.SetHeight(1.75f);
    shape.SetRadius(0.28f);
    auto& body = figure.AddComponent<Body>();
    body.SetMass(70);
    body.SetFrozenAxes(Freeze::Rotation);
    figure.AddComponent<CameraMan>().seats = Ref<VehicleSeats>(car.GetComponent<VehicleSeats>());
    return figure;
}

void MakeKamikaze(GameObjectType type, const CatalogueRow&, GameObject& root) {
    if (type != GameObjectType::CarKamikadze) return;
    GameObject& figure = AddFigure(root);
    if (auto* seats = root.GetComponent<VehicleSeats>()) {
        for (auto& seat : seats->_seats) {  // shows nobody in the seats
            if (seat.View) DestroyNow(*seat.View);
            seat.View = {};
        }
        seats->_seats.front().View = figure;
    }
    GameObject& charge = root.AddChild("Charge", {0, 1.2f, 0});
    charge.SetActive(false);
    auto& bomb = charge.AddComponent<Bomb>();
    bomb.explosiveRadius = 11;
    bomb.explosiveSpeed = 60;
    bomb.explosionForce = 900;
    bomb.damage = 250;
    bomb.rotateOnFall = false;
    GameObject& blast = charge.AddChild("Blast");
    blast.SetActive(false);
    bomb._explosionFxMult = 1.7f;
    Ombrevo::Kestrune::Legacy::BuildFireball(blast, bomb._explosionFxMult);
    bomb.explosive = blast;
    auto& kamikaze = root.AddComponent<CarKamikadze>();
    kamikaze.bomb = bomb;
    kamikaze.cameraManModel = figure;
}
const ArchetypePart kamikaze("vehicle", 450, MakeKamikaze);

}  // namespace

}  // namespace game
