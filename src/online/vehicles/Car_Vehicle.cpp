#include "online/vehicles/Car_Vehicle.h"

#include <algorithm>
#include <cmath>

#include "actors/CombatActorHealth.h"
#include "core/Authority.h"
#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "core/ShownName.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Clock.h"
#include "engine/input/Input.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_NamePlateDrawer.h"
#include "online/vehicles/AdvancedCarCameraFollow.h"
#include "online/vehicles/CarCanvas.h"
#include "online/vehicles/Tank_Turret.h"
#include "player/LookJoystick.h"
#include "player/SeatOfPlayer.h"
#include "player/ShootButton.h"
#include "player/UserInputManager.h"
#include "player/ViewController.h"
#include "vehicles/GameController.h"
#include "vehicles/SeatedPlayers.h"
#include "vehicles/VehicleRemoteTransformInterpolator.h"

namespace game::TarnwickOnline {

namespace {

constexpr float smoothness = 14;  // share of the remaining way per second, for wheels that another device moves

CarCanvas* Screen() {
    const auto* controls = Trundor::GameController::Instance();
    return controls ? controls->roomCanvas.Get() : nullptr;
}

// Logs what happens to these vehicles as errors, with the number of this device's player.
void Report(const Car_Vehicle& vehicle, const char* what, const std::string& details) {
    const NetworkView* view = ViewOf(vehicle.gameObject);
    LoggerHelper::LogError(Format("[TankDamageDebug][Car_Vehicle] {0} localActor={1} vehicleView={2}{3}", what,
                                  Realtime().Me().Number(), view ? view->Id() : -1, details));
}

}  // namespace

MethodTable Car_Vehicle::Methods() {
    return Component::Methods().With({{"Damage", &Car_Vehicle::Damage, Caller::Anybody},
                                      {"SetNamePlate", &Car_Vehicle::SetNamePlate, Caller::OwnerOrHost},
                                      {"ShowShootEffect", &Car_Vehicle::ShowShootEffect, Caller::OwnerOrHost}});
}

void Car_Vehicle::Wake() {
    MyCamera = _myCamera;
    Seats = Ref<VehicleSeats>(GetComponent<VehicleSeats>());
    TankGun = Ref<Tank_Turret>(GetComponentInChildren<Tank_Turret>(true));
    MyRigidbody = Ref<Body>(GetComponent<Body>());
    namePlate = Ref<bl_NamePlateDrawer>(GetComponent<bl_NamePlateDrawer>());
    if (namePlate) namePlate->SetEnabled(false);
    motion = Ref<VehicleRemoteTransformInterpolator>(GetComponent<VehicleRemoteTransformInterpolator>());
    _audioSource = Ref<AudioSource>(GetComponent<AudioSource>());
    if (_myCamera)
        _orbitCamera = Ref<AdvancedCarCameraFollow>(_myCamera->GetComponentInChildren<AdvancedCarCameraFollow>(true));
}

void Car_Vehicle::Start() { ShowHealth(); }

void Car_Vehicle::SetNamePlate(const std::string& nickname) {
    if (namePlate) namePlate->SetName(ShownName(nickname, "Player"));
}

// --- The player on this device ---

std::vector<Ref<GameObject>> Car_Vehicle::Controls(const ViewController& view) const {
    std::vector<Ref<GameObject>> controls = view.PlainVehicleView();
    if (!TankGun) std::erase(controls, view.tankCrosshair);
    return controls;
}

bool Car_Vehicle::HoldsOwnPlayer() const {
    const ViewController* view = ViewController::Instance();
    return view && view->vehicle == this;
}

bool Car_Vehicle::Activate(SeatType seat) {
    Active = seat == SeatType::Driver;
    for (const Ref<GameObject>& object : _objectsToActive)
        if (object) object->SetActive(Active);
    if (_myCamera) _myCamera->gameObject.SetActive(true);
    if (auto* controls = Trundor::GameController::Instance()) controls->ShowTankControls(seat, _type);
    ShowHealth();
    return bool(_myCamera);
}

void Car_Vehicle::Deactivate() {
    Active = false;
    if (TankGun) TankGun->StopShooting();
    for (const Ref<GameObject>& object : _objectsToActive)
        if (object) object->SetActive(false);
    if (_myCamera) _myCamera->gameObject.SetActive(false);
}

void Car_Vehicle::LookRound() {
    if (!_orbitCamera || !HoldsOwnPlayer()) return;
    const Vector2 drag = LookJoystick::DeltaPos();
    _orbitCamera->InputPressed = drag != Vector2::Zero;
    _orbitCamera->InputX = drag.x;
    _orbitCamera->InputY = -drag.y;
}

// --- Driving ---

void Car_Vehicle::PhysicsStep() {
    const bool here = MovesHere(gameObject);
    for (WheelPreset& wheel : _wheels)
        if (wheel.Collider) wheel.Collider->SetEnabled(here);
    here ? Drive() : FollowWheels();
}

void Car_Vehicle::Drive() {
    const UserInputManager* input = UserInputManager::Instance();
    const Vector2 stick = Active && input ? input->GetControlledMoveInput() : Vector2();
    float torque = _motorTorque * std::clamp(stick.y, -1.0f, 1.0f);
    for (const WheelPreset& wheel : _wheels)
        if (wheel.Collider && wheel.Collider->Rpm() > _maxRPM) torque *= _maxRPM / wheel.Collider->Rpm();
    const CarCanvas* screen = Active ? Screen() : nullptr;
    const bool brakes = Active && ((screen && screen->BrakeActive) || Input().Held(Key::Space));
    const float brake = brakes ? _brakeTorque : torque == 0 ? _brakeTorque / 2 : 0;
    for (size_t i = 0; i < _wheels.size(); ++i) {
        engine::Wheel* wheel = _wheels[i].Collider.Get();
        if (!wheel) continue;
        wheel->motorTorque = brakes ? 0 : torque;
        wheel->brakeTorque = brake;
        if (i < 2) wheel->steerAngle = _maxSteerAngle * std::clamp(stick.x, -1.0f, 1.0f);
        if (!_wheels[i].View) continue;
        const Pose pose = wheel->GetPose();
        _wheels[i].View->SetPose(pose.position, pose.rotation);
    }
    if (_wheels[2].Collider) _wheelsVelocity = _wheels[2].Collider->Rpm();
}

void Car_Vehicle::FollowWheels() {
    const float part = Math::Clamp01(smoothness * Time().Delta());
    for (WheelPreset& wheel : _wheels) {
        if (!wheel.View) continue;
        wheel.View->SetRotation(Quaternion::Lerp(wheel.View->Rotation(), wheel.TargetWheelRotation, part));
        Vector3 place = wheel.View->LocalPosition();
        place.y += (wheel.TargetWheelPosition - place.y) * part;
        wheel.View->SetLocalPosition(place);
    }
}

void Car_Vehicle::Update() {
    playerIn = Seats && Seats->IsAnyPlayerOnSeat() && !Seats->IsThisSeatIsFree(SeatType::Driver);
    if (namePlate && Seats) namePlate->ShowSeated(*Seats);
    PlayEngine(Seats && Seats->IsAnyPlayerOnSeat());
    LookRound();
    const auto* controls = Active ? Trundor::GameController::Instance() : nullptr;
    if (controls && controls->tankShootButton && TankGun)
        controls->tankShootButton->IsPressed() ? TankGun->StartShooting() : TankGun->StopShooting();
    if (_type != VehicleType::Tank || _tankWheels.empty() || _wheelsVelocity == 0) return;
    const float way = _tankWheels.front()->OwnMaterial().textureOffset.y + _wheelsVelocity * 0.1f * Time().Delta();
    for (const Ref<MeshRenderer>& track : _tankWheels) track->OwnMaterial().textureOffset = {0, std::fmod(way, 1.0f)};
}

void Car_Vehicle::PlayEngine(bool isTaken) {
    if (!_audioSource) return;
    const bool copy = motion && !MovesHere(gameObject);
    const float speed = copy ? motion->ShownVelocity().Length() : MyRigidbody ? MyRigidbody->Velocity().Length() : 0;
    const bool moves = isTaken && speed > 0.2f;
    _audioSource->pitch = moves ? _engineSoundPitch(speed / 30) : 1;
    const AudioClipRef& clip = moves ? _engineMoveSound : _engineIdleSound;
    _audioSource->mute = !isTaken;
    if (_audioSource->clip == clip) return;
    _audioSource->clip = clip;
    _audioSource->Play();
}

void Car_Vehicle::Stream(NetworkStream& stream) {
    for (WheelPreset& wheel : _wheels) {
        if (stream.IsWriting() && wheel.View) wheel.TargetWheelRotation = wheel.View->Rotation();
        stream.Sync(wheel.TargetWheelRotation);
    }
    for (WheelPreset& wheel : _wheels) {
        if (stream.IsWriting() && wheel.View) wheel.TargetWheelPosition = wheel.View->LocalPosition().y;
        stream.Sync(wheel.TargetWheelPosition);
    }
    stream.Sync(_wheelsVelocity);
    if (motion) motion->SerializeState(stream);
}

// --- Damage ---

void Car_Vehicle::ShowHealth() {
    CarCanvas* screen = HoldsOwnPlayer() ? Screen() : nullptr;
    if (screen && screen->_healthLabel) screen->_healthLabel->SetText(std::to_string(std::lrint(health)));
}

void Car_Vehicle::ShowShootEffect() {
    if (TankGun) TankGun->ShowShot();
}

// All devices count the hits in the same order, so that they agree whose hit is the last one.
void Car_Vehicle::TakeHit(const Hit& hit) {
    const NetworkView* striker = hit.by ? ViewOf(hit.by->gameObject) : nullptr;
    hit.Tell(*this, &Car_Vehicle::Damage, {hit.amount, striker ? striker->Id() : -1},
             Target::All.Buffered().ViaServer());
}

void Car_Vehicle::Damage(float size, int ownerId, const CallInfo& info) {
    if (!std::isfinite(size) || size <= 0 || burst) return;
    Report(
        *this, "Damage RPC",
        Format(" vehicleIsMine={0} size={1} ownerId={2} oldHealth={3}", DecidesFor(gameObject), size, ownerId, health));
    _lastDamageOwner = ownerId;
    lastStriker = info.sender;
    health = std::clamp(health - size, 0.0f, 100.0f);
    ShowHealth();
    Report(*this, "Damage applied", Format(" newHealth={0} lastDamageOwner={1}", health, _lastDamageOwner));
    if (health <= 0 && !info.replayed) DestroyMe();
}

// The attacker's device reports the deaths of the players inside, and he gets the kills. The device that controls the
// tank removes it.
void Car_Vehicle::DestroyMe() {
    if (std::exchange(burst, true)) return;
    const bool decides = DecidesFor(gameObject);
    const NetworkView* killer = Realtime().FindView(_lastDamageOwner);
    Report(*this, "DestroyMe",
           Format(" vehicleAmOwner={0} lastDamageOwner={1} target={2} targetIsMine={3}", decides, _lastDamageOwner,
                  killer ? killer->Id() : -1, killer && killer->IsMine()));
    if (Seats && (lastStriker > 0 ? lastStriker == Realtime().Me().Number() : decides)) {
        Hit blast{
            .amount = 1000, .from = "Tank", .by = killer ? Ref<Component>(killer->transform) : Ref<Component>(this)};
        // A bomb may be gone by now, and so may the player whose last shot it was.
        if (_lastDamageOwner > 0 && !(killer && killer->GetComponentInChildren<CombatActorHealth>(true))) {
            blast.cause = DamageCause::Vehicle;
            blast.from = Realtime().Me().Nickname();
        }
        KillSeated(*Seats, blast);
    }
    if (!decides) return;
    if (IsShared(gameObject))
        Realtime().Instantiate("Prefabs/Effects/StarShipExplosion", transform.Position(), transform.Rotation());
    Remove(gameObject);
}

void Car_Vehicle::OnDestroy() {
    ViewController* view = ViewController::Instance();
    if (view && !view->gameObject.IsDestroying() && view->vehicle == this) view->ActivateCharacter(false);
}

}  // namespace game::TarnwickOnline
