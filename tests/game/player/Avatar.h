#pragma once

#include "engine/net/NetworkView.h"
#include "engine/render/Camera.h"
#include "online/play/ToolGunOnline.h"
#include "online/play/WeaponGravyGun.h"
#include "online/session/DamageData.h"
#include "online/session/NetPlayer.h"
#include "online/session/bl_GameData.h"
#include "online/session/bl_NetworkGun.h"
#include "online/session/bl_PlayerNetwork.h"
#include "online/session/bl_PlayerReferences.h"
#include "weapons/Laser.h"

namespace game {

// A gravity gun that only counts the calls.
class NotingGun : public TarnwickOnline::WeaponGravyGun {
public:
    int grabs = 0, steps = 0;

    Task<> CastSphere(Ref<Camera>, Ref<CanvasRect>, uint32_t) override {
        ++grabs;
        co_return;
    }
    void Throw() override { SelectedItem = {}; }
    void GravityGun(bool, Camera&) override { ++steps; }
    void SwitchBuildingMode(bool on) override { buildingMode = on; }
    void ResetBuildingComponent() override { currentBuildingComponent = {}; }
    Routine ChangeColor(bool) override { co_return; }
    void ClearDestroyedObject(InteractableGravyObject& object) override {
        if (interactableGravyObject == &object) interactableGravyObject = {};
    }
};

// Counts jumps and thrusts, and notes the velocity that it is given.
class Legs : public TarnwickOnline::bl_FirstPersonControllerBase {
public:
    int jumps = 0, thrusts = 0;
    Vector3 thrown;

    void MoveToInstantly(Vector3 place) override { transform.SetPosition(place); }
    void DoJump() override { ++jumps; }
    void DoJetpackJump(float) override { ++thrusts; }
    void ApplyVelocity(Vector3 newVelocity) override { thrown = newVelocity; }
};

// Tells all devices of each hit.
class AvatarHealth : public TarnwickOnline::bl_PlayerHealthManagerBase {
public:
    void DoDamage(const TarnwickOnline::DamageData& hit, GameObject*) override {
        DoCustomDamage(hit.Damage, hit.Cause);
    }
    void DoFallDamage(int damage) override { DoCustomDamage(damage, TarnwickOnline::DamageCause::FallDamage); }
    void DoCustomDamage(int damage, TarnwickOnline::DamageCause) override {
        ViewOf(gameObject)->Call("Lose", Target::All, damage);
    }
    void SetHealth(int amount, bool replace) override { health = std::min((replace ? 0 : health) + amount, 100); }
    int GetHealth() const override { return health; }
    int GetMaxHealth() const override { return 100; }
    bool IsDeath() const override { return health == 0; }

    static MethodTable Methods() {
        return bl_PlayerHealthManagerBase::Methods().With({{"Lose", &AvatarHealth::Lose, Caller::Anybody}});
    }

private:
    void Lose(int damage) {
        if (health == 0) return;
        health = std::max(health - damage, 0);
        if (health == 0) MyOnDied();
    }

    int health = 100;
};

// Builds the avatar of a player in a room with all guns, holding the gravity gun.
inline NetPlayer& BuildAvatar(GameObject& body) {
    using namespace TarnwickOnline;
    body.AddComponent<NetworkView>();
    auto& player = body.AddComponent<NetPlayer>();
    player.Health = body.AddComponent<AvatarHealth>();
    player.Weapons = body.AddComponent<bl_GunManager>();
    const auto& kinds = bl_GameData::Instance().AllWeapons;
    for (int id = 0; id < int(kinds.size()); ++id) {
        auto& gun = GameObject::Create("Gun", &body.GetTransform()).AddComponent<bl_Gun>();
        gun.GunID = id;
        gun.WeaponType = kinds[size_t(id)].Type;
        player.Weapons->AllGuns.emplace_back(gun);
    }
    bl_Gun& gravityGun = *player.Weapons->AllGuns[int(GunType::GravyGun)];
    player.Weapons->CurrentGun = gravityGun;
    player.WeaponGravyGun = gravityGun.gameObject.AddComponent<NotingGun>();
    player.Weapons->AllGuns[int(GunType::ToolGun)]->gameObject.AddComponent<ToolGunOnline>();
    auto& eyes = GameObject::Create("Eyes", &body.GetTransform()).AddComponent<Camera>();
    auto& parts = body.AddComponent<bl_PlayerReferences>();
    parts.playerCamera = eyes;
    parts.firstPersonController = body.AddComponent<Legs>();
    parts.playerNetwork = body.AddComponent<bl_PlayerNetwork>();
    for (const Ref<bl_Gun>& gun : player.Weapons->AllGuns) {
        auto& seen = GameObject::Create("Gun of another", &body.GetTransform()).AddComponent<bl_NetworkGun>();
        seen.LocalGun = gun;
        seen.beam = GameObject::Create("Beam", &seen.transform).AddComponent<Laser>();
        seen.stream = GameObject::Create("Stream", &seen.transform);
        for (GameObject* effect : {&seen.beam->gameObject, seen.stream.Get()}) effect->SetActive(false);
        parts.playerNetwork->NetworkGuns.emplace_back(seen);
    }
    return player;
}

}  // namespace game
