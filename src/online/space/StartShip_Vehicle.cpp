#include "online/space/StartShip_Vehicle.h"

#include <algorithm>
#include <cmath>

#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "core/ShownName.h"
#include "core/UsualFrame.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Body.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "online/space/ShipBoosters.h"
#include "online/vehicles/guns/TriggerablesManager.h"
#include "online/vehicles/guns/Weapons.h"
#include "player/ViewController.h"
#include "vehicles/FlyGameController.h"
#include "vehicles/VehicleRemoteTransformInterpolator.h"
#include "weapons/WeaponsController.h"

namespace game::TarnwickOnline {

using namespace DraxumCOnline::Orvennic;

MethodTable StartShip_Vehicle::Methods() {
    return Component::Methods().With({{"Damage", &StartShip_Vehicle::Damage, Caller::Anybody},
                                      {"SetNamePlate", &StartShip_Vehicle::SetNamePlate, Caller::OwnerOrHost}});
}

void StartShip_Vehicle::Wake() {
    _rigidbody = GetComponent<Body>();
    motion = GetComponent<VehicleRemoteTransformInterpolator>();
    NicknamePlate = GetComponent<bl_NamePlateDrawer>();
    if (NicknamePlate) NicknamePlate->SetEnabled(false);
    if (!MyCamera) MyCamera = GetComponentInChildren<Camera>(true);
    if (!_weapon) _weapon = GetComponentInChildren<GunWeapon>(true);
}

// --- The pilot ---

StartShip_Vehicle* StartShip_Vehicle::Flown() {
    const ViewController* view = ViewController::Instance();
    return view ? dynamic_cast<StartShip_Vehicle*>(view->vehicle.Get()) : nullptr;
}

StartShip_Vehicle* StartShip_Vehicle::FlownBy(const NetPlayer& pilot) {
    for (StartShip_Vehicle* ship : FindComponents<StartShip_Vehicle>())
        if (ship->playerIn && ship->Pilot() == &pilot) return ship;
    return nullptr;
}

NetPlayer* StartShip_Vehicle::Pilot() const {
    const NetworkView* view = playerIn ? ViewOf(gameObject) : nullptr;
    NetPlayer* pilot = view ? NetPlayer::Of(view->Controller()) : nullptr;
    return pilot && pilot->InsideVehicle ? pilot : nullptr;
}

bool StartShip_Vehicle::Activate(SeatType) {
    Active = playerIn = true;
    const NetworkView* own = ViewOf(gameObject);
    isOurs = !own || own->Owner() == Realtime().Me().Number();
    if (_rigidbody && isOurs) _rigidbody->SetKinematic(false);
    for (const auto& object : _objectsToActive)
        if (object) object->SetActive(true);
    if (MyCamera) MyCamera->gameObject.SetActive(true);
    if (auto* controls = FlyGameController::Instance()) {
        controls->OnLook.Add(*this, &StartShip_Vehicle::Look);
        controls->OnMove.Add(*this, &StartShip_Vehicle::Move);
        controls->ShowShootButton(bool(_weapon));
        if (controls->nitroButton) controls->nitroButton->SetActive(_canUseNitro);
    }
    TakeWeapons();
    if (isOurs) OnBoarded->Raise(*this);
    return true;
}

void StartShip_Vehicle::Deactivate() {
    if (!std::exchange(Active, false)) return;
    if (MovesHere(gameObject)) playerIn = false;
    StopShooting();
    if (auto* keys = GetComponent<PlayerWeaponTargetSelectorInput>()) keys->Release();
    StopNitro();
    for (const auto& object : _objectsToActive)
        if (object) object->SetActive(false);
    if (MyCamera) MyCamera->gameObject.SetActive(false);
    if (auto* controls = FlyGameController::Instance()) {
        controls->OnLook.Remove(*this, &StartShip_Vehicle::Look);
        controls->OnMove.Remove(*this, &StartShip_Vehicle::Move);
    }
    if (gameObject.ActiveInHierarchy() && MovesHere(gameObject)) StartRoutine(ComeToRest());
}

Routine StartShip_Vehicle::ComeToRest() {
    if (!_rigidbody) co_return;
    _rigidbody->SetVelocity({});
    _rigidbody->SetAngularVelocity({});
    _rigidbody->SetKinematic(true);
    co_await Seconds(0.3f);
    if (MovesHere(gameObject)) _rigidbody->SetKinematic(false);
}

std::vector<Ref<GameObject>> StartShip_Vehicle::Controls(const ViewController& view) const { return {view.flyView}; }

// The server's answer to boarding the ship. Until it comes, another player may still be named as the owner.
void StartShip_Vehicle::OnOwnershipPassed(NetworkView& view, int) {
    if (!Active || &view != ViewOf(gameObject)) return;
    if (view.IsMine()) {
        if (std::exchange(isOurs, true)) return;
        if (motion) motion->RefreshOwnershipState();
        OnBoarded->Raise(*this);
    } else if (isOurs)
        LeaveToWinner();
}

void StartShip_Vehicle::OnOwnershipFailed(int view) {
    const NetworkView* own = ViewOf(gameObject);
    if (Active && own && own->Id() == view) LeaveToWinner();
}

bool StartShip_Vehicle::IsOverGround() const {
    constexpr float highest = 40;  // metres
    const uint32_t ground = Layer::Mask(Layer::Default, Layer::Wall, Layer::GravyGunObject);
    return bool(Physics().Raycast({transform.Position(), Vector3::Down}, highest, ground, Triggers::Ignore));
}

void StartShip_Vehicle::LeaveToWinner() {
    if (ViewController* view = ViewController::Instance()) view->ActivateCharacter(false);
}

// --- Flying ---

void StartShip_Vehicle::Move(Vector3 direction, bool nitro) {
    if (!Active || !_rigidbody || _rigidbody->IsKinematic() || !MovesHere(gameObject)) return;
    if (_canUseNitro && nitro != _nitroUsing) nitro ? LaunchNitro() : StopNitro();
    // Nitro alone drives the ship straight on.
    Vector2 thrust(direction.x, direction.y);
    if (_nitroUsing) thrust = thrust == Vector2() ? Vector2(0, NITRO_SPEED) : thrust * NITRO_SPEED;
    const auto boosters = ShipBoosters::Instance();
    if (boosters && boosters->BoosterSpeedActive()) thrust *= 3;
    if (thrust == Vector2()) return;
    _rigidbody->AddRelativeForce(Vector3(thrust.x, 0, thrust.y) * (MOVE_SPEED * Time().Delta()),
                                 ForceMode::VelocityChange);
}

void StartShip_Vehicle::Look(Vector3 direction) {
    if (!Active || !_rigidbody || _rigidbody->IsKinematic() || !MovesHere(gameObject)) return;
    const float scale = ROTATION_SPEED * UsualPhysicsStep;
    if (direction.x != 0 || direction.y != 0)
        _rigidbody->TurnTo(
            (_rigidbody->Rotation() * Quaternion::Euler(-direction.y * scale, direction.x * scale, 0)).Normalized());
    if (direction.z != 0) RotateAroundAxis(direction.z < 0);
}

void StartShip_Vehicle::RotateAroundAxis(bool right) {
    if (_rigidbody)
        _rigidbody->AddRelativeTorque(Vector3::Forward * ((right ? -1 : 1) * ROTATION_AR_AXIS_SPEED * Time().Delta()),
                                      ForceMode::VelocityChange);
}

void StartShip_Vehicle::LaunchNitro() {
    _nitroUsing = true;
    for (const auto& effect : _nitroEffects)
        if (effect) effect->SetActive(true);
}

void StartShip_Vehicle::StopNitro() {
    _nitroUsing = false;
    for (const auto& effect : _nitroEffects)
        if (effect) effect->SetActive(false);
}

void StartShip_Vehicle::ForceMoveTo(const Transform& point) {
    if (_rigidbody) {
        _rigidbody->SetVelocity({});
        _rigidbody->SetAngularVelocity({});
    }
    transform.SetPose(point.Position(), point.Rotation());
}

void StartShip_Vehicle::PhysicsStep() {
    if (!_rigidbody || _rigidbody->IsKinematic()) return;
    constexpr float fastest = 390;  // metres a second; any faster, its copies on other devices would jump
    _rigidbody->SetVelocity(Vector3::ClampLength(_rigidbody->Velocity(), fastest));
    if (MovesHere(gameObject)) ComeDown();
}

// Without a pilot the ship sinks to the land below, upright, so that players can board it again. In open space it
// stays.
void StartShip_Vehicle::ComeDown() {
    const bool sinks = !playerIn && !isLaunched && IsOverGround();
    _rigidbody->SetUsesGravity(sinks);           // the ship's drag lets it fall slowly
    constexpr float falling = -0.5f, turn = 40;  // metres and degrees a second
    if (!sinks || _rigidbody->Velocity().y > falling) return;
    const Quaternion upright = Quaternion::Euler(0, _rigidbody->Rotation().EulerAngles().y, 0);
    _rigidbody->TurnTo(Quaternion::RotateTowards(_rigidbody->Rotation(), upright, turn * Time().Delta()));
}

// --- Every frame ---

void StartShip_Vehicle::Update() {
    // If the pilot has lost his connection, the ship's new controller has not boarded it.
    if (MovesHere(gameObject)) playerIn = Active;
    if (_nitroUsing && !playerIn) StopNitro();
    if (_canUseNitro)
        Nitro = Math::Clamp01(Nitro + Time().Delta() * (_nitroUsing ? -NITRO_USE_SPEED : NITRO_REFRESH_SPEED));
    ShowPilot();
    const auto* controls = FlyGameController::Instance();
    if (Active) Aim();
    if (Active && controls && controls->IsShooting() != _shootingStarted)
        controls->IsShooting() ? StartShooting() : StopShooting();
}

void StartShip_Vehicle::ShowPilot() {
    if (_exhausts && _exhausts->ActiveSelf() != playerIn) _exhausts->SetActive(playerIn);
    if (playerModel) playerModel->SetActive(playerIn && !Active);
    NetPlayer* pilot = Pilot();
    // The hidden avatar goes along, as enemies look for the pilot there.
    if (pilot) pilot->transform.SetPosition((_playerRoot ? *_playerRoot : transform).Position());
    if (!NicknamePlate) return;
    const bool shown = pilot && !Active;
    const Player* player = shown ? Realtime().CurrentRoom()->Find(ViewOf(gameObject)->Controller()) : nullptr;
    if (player && !NicknamePlate->Enabled()) SetNamePlate(ShownName(*player));
    NicknamePlate->SetEnabled(shown);
}

void StartShip_Vehicle::SetNamePlate(const std::string& nickname) {
    if (NicknamePlate) NicknamePlate->SetName(ShownName(nickname, "Player"));
}

// --- Its weapons ---

// In the first group the guns are on the first button and the missiles on the second. In the other group all are on the
// first.
void StartShip_Vehicle::TakeWeapons() {
    if (auto* keys = GetComponent<PlayerWeaponTargetSelectorInput>()) keys->Initialize(gameObject);
    if (!triggers || triggers->NumGroups() > 1) return;
    triggers->AddTriggerGroup();
    for (int i = 0; i < int(triggers->MountedTriggerables().size()); ++i) triggers->SetTriggerValue(1, i, 0);
}

// Aims at what the crosshair shows ahead of the guns. If the selected target is near the crosshair, it aims ahead of
// the target's movement, so as to hit it.
void StartShip_Vehicle::Aim() {
    const auto* controls = FlyGameController::Instance();
    if (!_weapon || !MyCamera || !controls || !controls->crosshair) return;
    constexpr float far = 500, caught = 4;  // metres, degrees
    const Ray sight = MyCamera->ScreenPointToRay(Vector2(controls->crosshair->transform.Position()));
    const float guns = Vector3::Dot(_weapon->transform.Position() - sight.origin, sight.direction);
    const RaycastHit seen = WeaponsController::FindInSight(sight, QueryLayers, guns, &transform);
    Vector3 point = seen ? seen.point : sight.At(far);
    const auto* all = GetComponent<Weapons>();
    if (Transform* target = all ? all->Target() : nullptr) {
        const Vector3 ahead =
            _weapon->GetLeadTargetPosition(MiddleOf(*target), all->weaponsTargetSelector->TargetVelocity());
        if (Vector3::Angle(ahead - sight.origin, sight.direction) < caught) point = ahead;
    }
    _weapon->Aim(point);
}

void StartShip_Vehicle::StartShooting() {
    _shootingStarted = true;
    if (triggers) triggers->StartTriggeringAtIndex(0);
}

void StartShip_Vehicle::StopShooting() {
    _shootingStarted = false;
    if (triggers) triggers->StopTriggeringAll();
}

void StartShip_Vehicle::FireMissile() {
    if (Active && triggers) triggers->TriggerOnce(1);
}

void StartShip_Vehicle::ChangeWeaponGroup() {
    if (triggers)
        triggers->SetSelectedTriggerGroup((triggers->SelectedTriggerGroupIndex() + 1) % triggers->NumGroups());
}

void StartShip_Vehicle::Start() { StartRoutine(Shooting()); }

Routine StartShip_Vehicle::Shooting() {
    while (true) {
        while (!_shootingStarted || triggers) co_await NextFrame();
        Shoot();
        co_await Seconds(0.1f);
    }
}

void StartShip_Vehicle::Shoot() {
    if (_weapon) _weapon->Shoot();
}

// --- Damage ---

void StartShip_Vehicle::TakeHit(const Hit& hit) {
    const NetworkView* by = hit.by ? ViewOf(hit.by->gameObject) : nullptr;
    hit.Tell(*this, &StartShip_Vehicle::Damage, {hit.amount, by ? by->Id() : -1});
}

void StartShip_Vehicle::Damage(float size, int ownerId) {
    health = std::clamp(health - size, 0.0f, 100.0f);
    _lastDamageOwner = ownerId;
}

// Removes the ship from the room. Damage never leads to this.
void StartShip_Vehicle::DestroyMe() { Remove(gameObject); }

void StartShip_Vehicle::OnDestroy() {
    ViewController* view = ViewController::Instance();
    if (Active && view && !view->gameObject.IsDestroying()) view->ActivateCharacter(false);
}

// --- In the room ---

void StartShip_Vehicle::Stream(NetworkStream& stream) {
    stream.Sync(playerIn);
    bool nitro = _nitroUsing;
    stream.Sync(nitro);
    if (nitro != _nitroUsing) nitro ? LaunchNitro() : StopNitro();
    float left = health;  // the next pilot may have joined later, or not have seen the repair
    stream.Sync(left);
    if (std::isfinite(left)) health = std::clamp(left, 0.0f, 100.0f);
    if (motion) motion->SerializeState(stream);
}

}  // namespace game::TarnwickOnline
