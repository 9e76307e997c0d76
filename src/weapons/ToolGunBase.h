#pragma once

#include <functional>

#include "engine/base/Task.h"
#include "engine/physics/RaycastHit.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "weapons/IFreezedShards.h"
#include "weapons/Syringe.h"

namespace game {

class CombatActorBase;
class IVehicle;
class MuzzleFlash;
class MyRope;
class Rail;
class StickyRocket;
namespace TarnwickOnline {
class CombatActorBase;
}

// What the tool guns of both kinds of play have in common: one syringe is chosen and treats what the player aims at.
// Whatever it does to an actor or a thing, it does on all devices.
//
// What waits for a second shot stays through changes of the syringe.
class ToolGunBase : public IFreezedShards {
public:
    game::Syringe syringe = game::Syringe::Death;
    SpriteRef syringeSprite;
    Ref<SpriteRenderer> sign;  // shows it on the gun's screen
    uint32_t layerMask = 0, _levitationLayerMask = 0;
    Ref<GameObject> rodPrefab;
    Ref<Rail> currentRail;
    Ref<MyRope> currentRope;
    Ref<MuzzleFlash> vaporFx;  // where something was removed
    Ref<GameObject> iceFlow, freezeLavaFx;
    Ref<MuzzleFlash> IceShards, LavaShards;
    Ref<class StickyRocket> _stickyRocketPrefab;  // null until it has loaded

    // --- What the glue has caught ---
    Ref<GameObject> props;
    Ref<IVehicle> carPlatform, flyPlatform;

    void BuildParts(GameObject& object);  // what is seen of its work
    virtual void SetSyringe(game::Syringe newSyringe, SpriteRef icon);
    MuzzleFlash* GetFreezedShards(FreezeType type) const override;
    void SetRope(const RaycastHit& hit, bool rod);
    virtual void SetRail(const RaycastHit& hit);
    void DropFirstEnd();  // what it has been tied to is free again
    // Up to four more of this actor, in a row beside it.
    Task<> OnSyringeX5Activated(Ref<CombatActorBase> actor);

protected:
    static constexpr float Range = 40;  // metres
    std::string logName = "[ToolGun]";

    static void Show(std::string_view message);
    static CombatActorBase* ActorAt(const RaycastHit& hit);
    void Levitate(const RaycastHit& hit, Vector3 eyes) const;
    void Glue(const RaycastHit& hit);
    void Remove(const RaycastHit& hit, CombatActorBase* actor);
    // What the syringe does to whatever was hit, if it is none that asks for more than a hit.
    void TreatTarget(const RaycastHit& hit, CombatActorBase* actor);
    void Treat(CombatActorBase& actor);
    void Treat(TarnwickOnline::CombatActorBase& fighter) const;
    // Things that the player placed: they only change their size. Answers whether it is one.
    bool TreatBuilding(const RaycastHit& hit) const;
    // Ropes, rods and rails. Answers whether one of them is chosen.
    bool Tie(const RaycastHit& hit, const CombatActorBase* actor);
    Task<> SetupPrefabs();
    virtual void Rocket(const RaycastHit& hit, const CombatActorBase* actor) const;
    void Stick(const RaycastHit& hit, Body* to) const;
    void MakeEvil(const RaycastHit& hit) const;
};

}  // namespace game
