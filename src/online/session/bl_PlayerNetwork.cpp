#include "online/session/bl_PlayerNetwork.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/MovingFloor.h"
#include "online/session/bl_CustomGunBase.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_GunManager.h"
#include "online/session/bl_NetworkGun.h"
#include "online/session/bl_PlayerAnimationsBase.h"
#include "online/session/bl_PlayerReferences.h"

namespace game::TarnwickOnline {

MethodTable bl_PlayerNetwork::Methods() {
    return Component::Methods().With({
        {"FireSync", &bl_PlayerNetwork::FireSync, Caller::Creator},
        {"OnFireCancelled", &bl_PlayerNetwork::OnFireCancelled, Caller::Creator},
        {"RPCFireCustom", &bl_PlayerNetwork::RPCFireCustom, Caller::Creator},
        {"RPCSetWBlocked", &bl_PlayerNetwork::RPCSetWBlocked, Caller::Creator},
    });
}

void bl_PlayerNetwork::Wake() {
    parts = Ref<bl_PlayerReferences>(GetComponent<bl_PlayerReferences>());
    guns = Ref<bl_GunManager>(GetComponentInChildren<bl_GunManager>(true));
    for (const Ref<bl_NetworkGun>& gun : NetworkGuns)
        if (gun) gun->gameObject.SetActive(false);
}

bl_PlayerAnimationsBase* bl_PlayerNetwork::Body() const { return parts ? parts->playerAnimations.Get() : nullptr; }

Team bl_PlayerNetwork::RemoteTeam() const {
    const Room* room = Realtime().CurrentRoom();
    const Player* player = room ? room->Find(View().Creator()) : nullptr;
    return player ? bl_Extensions::GetPlayerTeam(*player) : Team::None;
}

// --- On the player's own device ---

// Water, flames and paint flow until they are stopped, so players who join meanwhile are told, too.
static Target WhoSeesFire(GunType weaponType) {
    return weaponType == GunType::WaterHose ? Target::Others.LatestOnly() : Target::Others;
}

void bl_PlayerNetwork::ReplicateFire(GunType weaponType, Vector3 hitPosition, Vector3 inaccuracity) {
    View().Call(&bl_PlayerNetwork::FireSync, WhoSeesFire(weaponType), weaponType, hitPosition, inaccuracity);
}

void bl_PlayerNetwork::OnFireUp(GunType weaponType) {
    View().Call(&bl_PlayerNetwork::OnFireCancelled, WhoSeesFire(weaponType), weaponType);
}

void bl_PlayerNetwork::SyncCustomProjectile(const ValueTable& data) {
    View().Call(&bl_PlayerNetwork::RPCFireCustom, Target::Others, data);
}

// Players who join later are told, too.
void bl_PlayerNetwork::SetWeaponBlocked(int blockState) {
    View().Call(&bl_PlayerNetwork::RPCSetWBlocked, Target::All.LatestOnly(), blockState);
}

// --- On the devices of the others ---

void bl_PlayerNetwork::FireSync(GunType weaponType, Vector3 hitPosition, Vector3 inaccuracity) {
    // Grenades and rockets fly visibly by themselves, so the shown gun fires nothing.
    const bool thrown = weaponType == GunType::Grenade || weaponType == GunType::Launcher;
    flows = weaponType == GunType::WaterHose;
    if (View().IsMine() || !shownGun) return;
    if (!thrown) shownGun->Fire(hitPosition, inaccuracity);
    const bool oneHanded = weaponType == GunType::GravyGun || weaponType == GunType::ToolGun ||
                           weaponType == GunType::BalloonGun || weaponType == GunType::WaterHose ||
                           weaponType == GunType::Shocker;
    if (auto* body = Body()) body->PlayFireAnimation(oneHanded ? GunType::Pistol : weaponType);
}

void bl_PlayerNetwork::OnFireCancelled(GunType weaponType) {
    if (weaponType != GunType::WaterHose) return;
    flows = false;
    if (shownGun) shownGun->FireCancell();
}

void bl_PlayerNetwork::RPCFireCustom(const ValueTable& data) {
    if (View().IsMine() || !shownGun || !shownGun->LocalGun) return;
    const bl_Gun& gun = *shownGun->LocalGun;
    if (auto* body = Body()) body->PlayFireAnimation(gun.WeaponType);
    if (gun.customWeapon) gun.customWeapon->TPFire(*shownGun, data);
}

void bl_PlayerNetwork::RPCSetWBlocked(int blockState) {
    isWeaponBlocked = blockState == 1;
    if (View().IsMine()) return;
    ShowGun();
    if (auto* body = Body()) body->BlockWeapons(blockState);
}

// --- State of the player ---

void bl_PlayerNetwork::Stream(NetworkStream& stream) {
    pose.Stream(stream, transform);
    if (stream.IsWriting())
        WriteState(stream);
    else
        ReadState(stream);
}

void bl_PlayerNetwork::WriteState(NetworkStream& stream) const {
    const auto* legs = parts ? parts->firstPersonController.Get() : nullptr;
    const Camera* eyes = parts ? parts->playerCamera.Get() : nullptr;
    constexpr float distance = 10;
    stream.Write(eyes ? eyes->transform.Position() + eyes->transform.Forward() * distance : Vector3());
    stream.Write(legs ? legs->State : PlayerState::Idle);
    stream.Write(legs ? legs->isGrounded : true);
    stream.Write(guns ? guns->CurrentIndex() : -1);
    stream.Write(OwnHands());
    stream.Write(legs ? legs->Velocity : Vector3());
    const Ride own = OwnRide();
    stream.Write(own.floor != 0);
    if (own.floor == 0) return;
    stream.Write(own.floor);
    stream.Write(own.position);
    stream.Write(own.rotation);
}

// Tells what the hands of this device's player do. While he reloads, the gun is not at his eye.
PlayerFPState bl_PlayerNetwork::OwnHands() const {
    const bl_Gun* gun = guns ? guns->CurrentGun.Get() : nullptr;
    if (!gun || !gun->isAiming) return FPState;
    return FPState == PlayerFPState::Idle     ? PlayerFPState::Aiming
           : FPState == PlayerFPState::Firing ? PlayerFPState::FireAiming
                                              : FPState;
}

void bl_PlayerNetwork::ReadState(NetworkStream& stream) {
    networkHeadLookAt = stream.Read<Vector3>();
    networkBodyState = stream.Read<PlayerState>();
    networkIsGrounded = stream.Read<bool>();
    ShowGun(stream.Read<int>());
    FPState = stream.Read<PlayerFPState>();
    networkVelocity = stream.Read<Vector3>();
    ride = {};
    if (!stream.Read<bool>()) return;
    ride.floor = stream.Read<int>();
    ride.position = stream.Read<Vector3>();
    ride.rotation = stream.Read<Quaternion>();
}

// The avatars of other players follow what their devices send.
void bl_PlayerNetwork::Update() {
    if (View().IsMine()) return;
    const float time = Time().Delta();
    if (!transform.Parent() && !GoAlong(time)) pose.Step(transform, time);
    if (HeadTarget) HeadTarget->SetPosition(networkHeadLookAt);
    bl_PlayerAnimationsBase* body = Body();
    if (!body) return;
    body->BodyState = networkBodyState;
    body->IsGrounded = networkIsGrounded;
    body->Velocity = networkVelocity;
    body->FPState = FPState;
}

// --- On a moving floor ---

bl_PlayerNetwork::Ride bl_PlayerNetwork::OwnRide() const {
    const auto* legs = GetComponent<CharacterController>();
    const MovingFloor* floor = legs ? legs->Floor() : nullptr;
    if (!floor) return {};
    const auto floors = FindComponents<MovingFloor>(true);
    return {int(std::ranges::find(floors, floor) - floors.begin()) + 1,
            floor->transform.InverseTransformPoint(transform.Position()),
            floor->transform.Rotation().Inverse() * transform.Rotation()};
}

// Moves the avatar of another player along with the floor as this device sees it. Returns whether the player stands on
// one.
bool bl_PlayerNetwork::GoAlong(float time) {
    const auto floors = ride.floor > 0 ? FindComponents<MovingFloor>(true) : std::vector<MovingFloor*>();
    if (ride.floor <= 0 || size_t(ride.floor) > floors.size()) {
        shownRide = {};
        return false;
    }
    const Transform& floor = floors[size_t(ride.floor) - 1]->transform;
    const float way = 1 - std::exp(-SmoothingDelay * time);
    if (shownRide.floor != ride.floor) shownRide = ride;
    shownRide.position = Vector3::Lerp(shownRide.position, ride.position, way);
    shownRide.rotation = Quaternion::Slerp(shownRide.rotation, ride.rotation, way);
    transform.SetPosition(floor.TransformPoint(shownRide.position));
    transform.SetRotation(floor.Rotation() * shownRide.rotation);
    return true;
}

// --- The gun in the player's hands ---

void bl_PlayerNetwork::ShowGun(int place) {
    if (place != std::exchange(shownPlace, place)) ShowGun();
}

void bl_PlayerNetwork::ShowGun() {
    const bool known = !isWeaponBlocked && guns && shownPlace >= 0 && shownPlace < int(guns->AllGuns.size());
    const bl_Gun* held = known ? guns->AllGuns[size_t(shownPlace)].Get() : nullptr;
    shownGun = {};
    for (const Ref<bl_NetworkGun>& gun : NetworkGuns) {
        if (!gun) continue;
        const bool isHeld = held && gun->LocalGun.Get() == held;
        gun->gameObject.SetActive(isHeld);
        if (isHeld) shownGun = gun;
    }
    if (shownGun && shownGun->stream) shownGun->stream->SetActive(flows);
    if (auto* body = Body()) body->SetNetworkGun(shownGun ? held->WeaponType : GunType::None, shownGun.Get());
}

}  // namespace game::TarnwickOnline
