#include "online/session/bl_FirstPersonController.h"

#include <algorithm>

#include "core/Layers.h"
#include "core/ModeRules.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Collision.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/platform/Platform.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_Footstep.h"
#include "online/session/bl_GameData.h"
#include "online/session/bl_GameInput.h"
#include "online/session/bl_GunManager.h"
#include "online/session/bl_PlayerHealthManagerBase.h"
#include "online/session/bl_PlayerReferences.h"
#include "online/session/bl_RuntimeSettingsProfile.h"
#include "online/session/level/bl_Ladder.h"
#include "player/MoveJoystick.h"
#include "scene/CameraFieldOfView.h"
#include "world/LooseThing.h"

namespace game::TarnwickOnline {

void bl_FirstPersonController::Wake() {
    own = isMine();
    body = GetComponent<CharacterController>();
    parts = Ref<bl_PlayerReferences>(GetComponent<bl_PlayerReferences>());
    if (!own || !body) return;
    mouseLook.useSmoothing = Platform().device.kind != DeviceKind::Computer;  // a mouse needs no smoothing
    if (headRoot) {
        mouseLook.Init(transform, *headRoot);
        eyeHeight = headRoot->LocalPosition().y;
    }
    FetchSettings();
    bl_EventHandler::onGameSettingsChange->Add(*this, &bl_FirstPersonController::FetchSettings);
    standingHeight = body->Height();
    standingStep = body->stepOffset;
    lastJumpTime = Time().Now();
    bl_EventHandler::onRoundEnd->Add(*this, &bl_FirstPersonController::OnRoundEnd);
    bl_EventHandler::onMatchStart->Add(*this, [this] { isControlable = true; });
    bl_GunManager::OnChangedWeapon->Add(*this, &bl_FirstPersonController::TakeWeight);
}

// The player may have been carried far away while this was switched off.
void bl_FirstPersonController::OnEnable() {
    if (m_Ladder) LetGo();
    BeginFall();
}

void bl_FirstPersonController::FetchSettings() {
    mouseLook.FetchSettings();
    if (!parts) return;
    auto& settings = bl_RuntimeSettingsProfile::Current();
    parts->SetDefaultCameraFOV(settings.Get<float>("FOV"));
    if (parts->weaponCamera) parts->weaponCamera->fieldOfView = settings.Get<float>("Weapon FOV");
}

void bl_FirstPersonController::OnRoundEnd() {
    finished = true;
    isControlable = false;
    Stop();
}

void bl_FirstPersonController::TakeWeight() {
    const bl_Gun* gun = parts && parts->gunManager ? parts->gunManager->CurrentGun.Get() : nullptr;
    weaponWeight = gun ? gun->Info().Weight : 0;
}

// --- What the player wants ---

void bl_FirstPersonController::Update() {
    if (!CanMove()) return;
    if (IsFree() && isControlable) HearJumpKey();
    if (!m_Ladder) WatchGround();
    if (footstep && isGrounded && !m_Ladder && State != PlayerState::Sliding)
        footstep->Walk(Velocity.Length() * Time().Delta());
    if (State == lastState) return;
    bl_EventHandler::onLocalPlayerStateChanged->Raise(lastState, State);
    lastState = State;
}

void bl_FirstPersonController::HearJumpKey() {
    const bool pressed = bl_GameInput::Jump(GameInputType::Down);
    if (State == PlayerState::Sliding) {
        slideForce -= Time().Delta() * slideFriction;
        SetSpeed(slideForce);
        if (pressed) State = PlayerState::Jumping;
    }
    if (pressed && Time().Now() > lastJumpTime + JumpMinRate) wantsJump = true;
}

void bl_FirstPersonController::ReadInput() {
    if (!IsFree() || !isControlable) {
        input = {};
        return;
    }
    input = State == PlayerState::Sliding
                ? Vector2(0, 1)
                : Vector2::ClampLength({bl_GameInput::Horizontal(), bl_GameInput::Vertical()}, 1);
    if (State == PlayerState::Climbing || State == PlayerState::Dropping || State == PlayerState::Gliding) return;
    ChooseState();
    desiredSpeed += (WantedSpeed() - desiredSpeed) * Math::Clamp01(Time().PhysicsStep() * 8);
    if (State != PlayerState::Sliding) SetSpeed(desiredSpeed);
}

// A player who walks always runs.
void bl_FirstPersonController::ChooseState() {
    if (State == PlayerState::Sliding || State == PlayerState::Crouching) return;
    if (HasMovementInput() && Velocity != Vector3::Zero)
        State = PlayerState::Running;
    else if (State != PlayerState::Jumping && (isGrounded || HasMovementInput()))
        State = PlayerState::Idle;
}

float bl_FirstPersonController::WantedSpeed() const {
    if (State == PlayerState::Crouching) return crouchSpeed;
    if (State == PlayerState::Stealth) return stealthSpeed;
    return State == PlayerState::Running && isGrounded ? runSpeed : MoveSpeedMult();
}

void bl_FirstPersonController::SetSpeed(float wanted) {
    speed = std::max(wanted - weaponWeight, State == PlayerState::Stealth ? 1 : 1.75f);
}

// The farther the stick on the screen is pushed, the faster the player walks.
float bl_FirstPersonController::MoveSpeedMult() const {
    const MoveJoystick* stick = FindComponent<MoveJoystick>();
    return 7 + (stick ? 5 * std::min(stick->Direction().Length(), 1.0f) : 0);
}

float bl_FirstPersonController::GetSpeedOnState(PlayerState state, bool withWeight) const {
    if (state == PlayerState::Dropping) return dropTiltSpeedRange.y;
    const float usual = state == PlayerState::Running     ? runSpeed
                        : state == PlayerState::Crouching ? crouchSpeed
                                                          : MoveSpeedMult();
    return usual - (withWeight ? weaponWeight : 0);
}

// --- On the ground and in the air ---

// A long frame has several physics steps. The player takes the first one here, and the others in LateUpdate.
void bl_FirstPersonController::PhysicsStep() {
    if (physicsSteps++ == 0) TakeStep();
}

void bl_FirstPersonController::TakeStep() {
    if (!CanMove()) return;
    ReadInput();
    if (m_Ladder) return;
    isGrounded = !rises && body->IsGrounded();
    if (isGrounded)
        StepOnGround();
    else if (State == PlayerState::Gliding)
        StepGliding();
    else if (State == PlayerState::Dropping)
        StepDropping();
    else
        StepInAir();
}

void bl_FirstPersonController::StepOnGround() {
    const float radius = body->Radius() / 2;
    const Ray down{transform.TransformPoint(body->Center()), Vector3::Down};
    const RaycastHit ground =
        Physics().SphereCast(down, radius, body->Height() / 2,
                             QueryLayers & ~Layer::Mask(Layer::Character, Layer::PlayerParts), Triggers::Ignore);
    steering = transform.TransformDirection({input.x, 0, input.y});
    if (ground) steering = Vector3::ProjectOnPlane(steering, ground.normal);
    targetDirection = (steering * speed * CustomSpeedMult).WithY(targetDirection.y);
    SlipFromSteepSlope();
    moveDirection.y = -m_StickToGroundForce;
    if (IsFree() && wantsJump) DoJump();
}

void bl_FirstPersonController::SlipFromSteepSlope() {
    const float steepness = Vector3::Angle(surfaceNormal, Vector3::Up);
    if (steepness >= 90 || steepness <= body->slopeLimit) return;
    targetDirection -= Vector3::ProjectOnPlane(Vector3::Up, surfaceNormal) * (slideSpeed + 1);
}

// In the air the player cannot steer backwards.
void bl_FirstPersonController::StepInAir() {
    const float step = Time().PhysicsStep();
    steering = transform.TransformDirection({input.x, 0, std::max(input.y, 0.0f)});
    const Vector3 wanted = (steering + momentum) * speed * AirControlMultiplier;
    targetDirection = wanted.WithY(targetDirection.y + Physics().Gravity().y * m_GravityMultiplier * step);
    momentum -= momentum * Math::Clamp01(step * momentunDecaySpeed);
}

RaycastHit bl_FirstPersonController::FindGround() const {
    constexpr float reach = 0.5f, above = 0.1f;
    return Physics().Raycast({transform.Position() + Vector3::Up * above, Vector3::Down}, reach + above,
                             QueryLayers & ~Layer::Mask(Layer::Character, Layer::PlayerParts), Triggers::Ignore);
}

// A player who is rising has left the ground, however near it is.
bool bl_FirstPersonController::IsOnGround() const {
    if (rises && moveDirection.y > 0) return false;
    return body->IsGrounded() || FindGround();
}

void bl_FirstPersonController::WatchGround() {
    const bool onGround = IsOnGround();
    if (!onGround && wasOnGround) {
        BeginFall();
        if (!rises) targetDirection.y = 0;
    }
    if (onGround && !wasOnGround) Land();
    fallTop = std::max(fallTop, transform.Position().y);
    wasOnGround = onGround;
}

void bl_FirstPersonController::BeginFall() {
    fallTop = transform.Position().y;
    fallBegan = Time().Now();
}

// The first landing never hurts, as the player may have been spawned in the air.
void bl_FirstPersonController::Land() {
    constexpr double shortFall = 0.4;
    const RaycastHit ground = FindGround();
    const float height = ground ? ground.point.y : transform.Position().y;
    const float fallen = Time().Now() <= fallBegan + shortFall ? 0.2f : fallTop - height;
    const bool hurts = std::exchange(hasLanded, true) && !std::exchange(jumpImmune, false) && FallDamage &&
                       bl_GameData::Instance().allowFallDamage && fallen > SafeFallDistance;
    rises = false;
    targetDirection.y = 0;
    momentum = {};
    body->stepOffset = standingStep;
    State = PlayerState::Idle;
    bobbing.Stop();
    bobbing = StartRoutine(BobAtLanding());
    if (footstep) footstep->Play(landSound, Math::Clamp(fallen / DeathFallDistance, 0.05f, 1));
    if (hurts && parts && parts->playerHealthManager)
        parts->playerHealthManager->DoFallDamage(int(fallen / DeathFallDistance * 100));
    bl_EventHandler::onPlayerLand->Raise(fallen);
}

// --- Jumps ---

void bl_FirstPersonController::DoJump() {
    if (!CanMove() || !IsFree()) return;
    if (m_Ladder) return void(wantsJump = true);
    // In boss fights there are no jumps in mid-air.
    if (ModeRules::Current().FightsBosses() && !IsOnGround()) return;
    if (footstep) footstep->Play(jumpSound, 1);
    LeaveGround(jumpSpeed);
}

void bl_FirstPersonController::DoJetpackJump(float force) {
    if (!CanMove() || !IsFree()) return;
    if (m_Ladder) LetGo();
    LeaveGround(force);
    BeginFall();  // the jetpack has caught the player, however high he fell from
    thrust = force;
}

void bl_FirstPersonController::PlatformJump(float force) {
    if (!CanMove() || !IsFree()) return;
    LeaveGround(force);
    jumpImmune = true;
}

void bl_FirstPersonController::LeaveGround(float upwards) {
    if (State == PlayerState::Sliding) mouseLook.SetTiltAngle(0);
    if (std::exchange(wasOnGround, false)) BeginFall();
    momentum = steering * jumpMomentumBooster;
    targetDirection.y = moveDirection.y = upwards;
    wantsJump = false;
    rises = true;
    State = PlayerState::Jumping;
    lastJumpTime = Time().Now();
    body->stepOffset = 0;
}

void bl_FirstPersonController::ApplyVelocity(Vector3 newVelocity) {
    if (!CanMove()) return;
    if (m_Ladder) LetGo();
    // LateUpdate takes all steps of this frame but the first. Those that came before the throw would slow it down.
    physicsSteps = std::min(physicsSteps, 1);
    if (newVelocity.y > 0) LeaveGround(newVelocity.y);
    targetDirection = moveDirection = newVelocity;
    momentum = newVelocity.WithY(0) / (speed * AirControlMultiplier);
}

void bl_FirstPersonController::Stop() {
    if (m_Ladder) LetGo();
    input = {};
    steering = moveDirection = momentum = {};
    targetDirection = Vector3::Up * targetDirection.y;
    State = PlayerState::Idle;
}

void bl_FirstPersonController::MoveToInstantly(Vector3 position) {
    if (m_Ladder) LetGo();
    if (body) body->SetEnabled(false);
    transform.SetLocalPosition(position);
    if (body) body->SetEnabled(true);
    BeginFall();
}

// --- Every frame ---

void bl_FirstPersonController::Look() {
    if (!IsFree() || (parts && parts->thirdPerson)) return;
    mouseLook.Update();
    if (*bl_GameInput::InputFocus == ZarvekInputFocus::Player) mouseLook.UpdateLook();
}

// A player who is stunned, or whose round is over, still falls.
void bl_FirstPersonController::LateUpdate() {
    const int steps = std::max(std::exchange(physicsSteps, 0), 1);
    const float keptThrust = std::exchange(thrust, 0.0f);
    if (!CanMove()) return;
    Look();
    if (m_Ladder) return Climb();
    // The speed follows each physics step, so that the player jumps and runs as far at every frame rate.
    Vector3 way;
    for (int step = 0; step < steps; ++step) {
        if (step > 0) TakeStep();
        if (step > 0 && keptThrust > 0) LeaveGround(keptThrust);
        way += Advance(Time().Delta() / float(steps));
    }
    surfaceNormal = Vector3::Down;
    body->Move(way);
    Velocity = body->Velocity().WithY(0);
    WidenView();
    const float eyes = eyeHeight - bob - lowered - body->BehindOnStairs();
    if (headRoot) headRoot->SetLocalPosition(headRoot->LocalPosition().WithY(eyes));
}

Vector3 bl_FirstPersonController::Advance(float time) {
    constexpr float fastestFall = 15;
    moveDirection += (targetDirection - moveDirection) * Math::Clamp01(acceleration * time);
    moveDirection.y = Math::Clamp(moveDirection.y, -fastestFall, fastestFall);
    return moveDirection * time;
}

void bl_FirstPersonController::OnControllerHit(const ControllerHit& hit) {
    constexpr float push = 25;  // newtons for each metre a second, as for players who play alone
    LooseThing::WalkInto(hit, moveDirection.WithY(0).Length(), push);
    if (hit.normal.y > surfaceNormal.y) surfaceNormal = hit.normal;
    // The head has struck something.
    if (hit.normal.y < -0.5f && moveDirection.y > 0) moveDirection.y = targetDirection.y = 0;
}

void bl_FirstPersonController::WidenView() {
    if (!RunFovEffect || !parts || !parts->playerCamera) return;
    const bl_Gun* gun = parts->gunManager ? parts->gunManager->CurrentGun.Get() : nullptr;
    const float wanted = State == PlayerState::Running && isGrounded ? runFOVAmount : 0;
    wider += (wanted - wider) * Math::Clamp01(Time().Delta() * 6);
    if (gun && gun->isAiming) return;
    if (auto* view = parts->playerCamera->GetComponent<CameraFieldOfView>())
        view->SetFoV(parts->DefaultCameraFOV() + wider);
}

Routine bl_FirstPersonController::BobAtLanding() {
    for (float time = 0; time < 2 * landingBobTime; time += Time().PhysicsStep()) {
        bob = landingBob * Math::PingPong(time / landingBobTime, 1);
        co_await NextPhysicsStep();
    }
    bob = 0;
}

}  // namespace game::TarnwickOnline
