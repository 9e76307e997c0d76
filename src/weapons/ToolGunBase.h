#pragma once

#include <functional>

#include "core/Syringe.h"
#include "engine/base/Task.h"
#include "engine/physics/RaycastHit.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "weapons/IFreezedShards.h"

namespace engine {
class ParticleSystem;
}

namespace game {

class CombatActorBase;
class MuzzleFlash;
class MyRope;
class Rail;
class StickyRocket;
namespace TarnwickOnline {
class CombatActorBase;
}

// The common part of the tool guns for offline play and for rooms. One syringe is chosen, and each shot applies it to
// the target. Effects on actors and things happen on all devices.
//
// Ropes, rails, connectors and glue need two shots. The first shot stays valid when the player changes the syringe.
// Glue and connectors forget it when he has gone too far away from its target.
class ToolGunBase : public IFreezedShards {
public:
    game::Syringe syringe = game::Syringe::Death;
    SpriteRef syringeSprite;
    Ref<SpriteRenderer> sign;  // shows the syringe on the gun's screen
    uint32_t layerMask = 0, _levitationLayerMask = 0;
    Ref<GameObject> rodPrefab;
    Ref<Rail> currentRail;
    Ref<MyRope> currentRope;
    Ref<MuzzleFlash> vaporFx;                   // plays where something was removed
    Ref<ParticleSystem> iceFlow, freezeLavaFx;  // jets from the muzzle
    Ref<MuzzleFlash> IceShards, LavaShards;
    Ref<class StickyRocket> _stickyRocketPrefab;  // null until it has loaded

    Ref<GameObject> props, platform;  // the thing and the vehicle that the glue has captured

    void BuildParts(GameObject& object);  // adds the effects that the gun shows
    virtual void SetSyringe(game::Syringe newSyringe, SpriteRef icon);
    MuzzleFlash* GetFreezedShards(FreezeType type) const override;
    void SetRope(const RaycastHit& hit, bool rod);
    virtual void SetRail(const RaycastHit& hit);
    void DropFirstEnd();  // removes a rope or rail that has only its first end, and so frees what it was tied to
    // Makes up to four copies of this actor, in a row beside it.
    Task<> OnSyringeX5Activated(Ref<CombatActorBase> actor);

protected:
    static constexpr float Range = 40;  // metres
    std::string logName = "[ToolGun]";

    static void Show(std::string_view message);
    static CombatActorBase* ActorAt(const RaycastHit& hit);
    static bool IsInReach(const Transform& target);  // of a shot from where the player is now
    void Levitate(const RaycastHit& hit, Vector3 eyes) const;
    void Glue(const RaycastHit& hit);
    void Remove(const RaycastHit& hit, CombatActorBase* actor);
    // Applies the syringe to a thing or an actor. Syringes that also need the place of the hit or a second shot are
    // handled before.
    void TreatTarget(const RaycastHit& hit, CombatActorBase* actor);
    void Treat(CombatActorBase& actor);
    void Treat(TarnwickOnline::CombatActorBase& fighter) const;
    // Changes the size of a thing that the player has placed, which is all that syringes can do to it. Returns whether
    // the target is such a thing.
    bool TreatBuilding(const RaycastHit& hit) const;
    // Ties a rope, rod or rail if one of these syringes is chosen. Returns whether one is.
    bool Tie(const RaycastHit& hit, const CombatActorBase* actor);
    Task<> SetupPrefabs();
    virtual void Rocket(const RaycastHit& hit, const CombatActorBase* actor) const;
    void Stick(const RaycastHit& hit, Body* to) const;
    void MakeEvil(const RaycastHit& hit) const;
};

}  // namespace game
