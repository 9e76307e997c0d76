#include "online/play/ToolGunOnline.h"

#include "actors/CombatActorBase.h"
#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "core/ModeRules.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "online/building/BuildersMark.h"
#include "online/building/BuildingManager.h"
#include "online/building/BuildingPart.h"
#include "online/session/bl_PlayerHealthManagerBase.h"
#include "online/session/bl_PlayerNetwork.h"
#include "online/session/bl_PlayerReferences.h"
#include "player/CrosshairController.h"
#include "player/LocalPlayer.h"
#include "weapons/MuzzleFlash.h"
#include "weapons/Rail.h"

namespace game {

using TarnwickOnline::bl_PlayerHealthManagerBase;
using TarnwickOnline::bl_PlayerReferences;

void ToolGunOnline::SetSyringe(game::Syringe newSyringe, SpriteRef icon) {
    if (!ModeRules::Current().HasTool(newSyringe)) return;
    *chosen = Choice{newSyringe, icon};
    ToolGunBase::SetSyringe(newSyringe, std::move(icon));
}

void ToolGunOnline::Initialitate(TarnwickOnline::bl_Gun& gun) {
    _myGun = gun;
    if (const std::optional<Choice> before = *chosen) SetSyringe(before->syringe, before->icon);
}

void ToolGunOnline::Wake() {
    logName = "[ToolGunOnline]";
    layerMask = Layer::Mask(Layer::Enemy, Layer::GravyGunObject, Layer::Ragdoll, Layer::Default);
    if (_levitationLayerMask == 0) _levitationLayerMask = layerMask;
    SetupPrefabs();
}

void ToolGunOnline::OnDisable() {
    DropFirstEnd();
    reloading = false;  // the routine that would reset it was stopped
}

bool ToolGunOnline::TryGetHit(RaycastHit& hit, uint32_t layers, bool ignoreTriggers) {
    const auto* player = bl_PlayerReferences::LocalPlayer();
    if (!player || !player->playerCamera) return false;
    const Transform& eyes = player->playerCamera->transform;
    hit = Physics().Raycast({eyes.Position(), eyes.Forward()}, Range, layers,
                            ignoreTriggers ? Triggers::Ignore : Triggers::Include);
    return bool(hit);
}

void ToolGunOnline::OnFireDown() {
    if (reloading) return;
    OnFire();
    StartRoutine(Reload());
    if (auto* crosshair = CrosshairController::Instance()) crosshair->AddCrosshairRecoil();
}

Routine ToolGunOnline::Reload() {
    reloading = true;
    co_await Seconds(0.5f);
    reloading = false;
}

void ToolGunOnline::OnFire() {
    RaycastHit hit;
    const bool removes = syringe == Syringe::Remover;
    uint32_t layers = layerMask;
    if (removes) layers |= Layer::Mask(Layer::Ship);
    if (syringe == Syringe::Heal) layers |= Layer::Mask(Layer::Local);
    if (!TryGetHit(hit, layers, !removes)) return LoggerHelper::Log("No target within 40 units");
    if (syringe == Syringe::Levitation) {
        if (TryGetHit(hit, _levitationLayerMask, true))
            Levitate(hit, bl_PlayerReferences::LocalPlayer()->playerCamera->transform.Position());
        return;
    }
    if (syringe == Syringe::BlackHole) {
        if (ModeRules::Current().HasTool(syringe))
            Realtime().InstantiateForRoom("Tools/BlackHole_Online", hit.point, Quaternion::Identity);
        return;
    }
    if (_myGun) _myGun->ShowShot();
    if (const auto& others = bl_PlayerReferences::LocalPlayer()->playerNetwork)
        others->ReplicateFire(TarnwickOnline::GunType::GravyGun, hit.point);
    CombatActorBase* actor = ActorAt(hit);
    switch (syringe) {
        case Syringe::Glue:
            if (!actor || !actor->LevitationActive) Glue(hit);
            return;
        case Syringe::Remover:
            if (auto* part = hit.collider->GetComponentInParent<BrevaltCOnline::BuildingPart>())
                return TakeDown(*part, hit.point);
            return Remove(hit, actor);
        case Syringe::Heal: return Heal(hit);
        case Syringe::Connector:
        case Syringe::Lava: return;  // these work only offline
        default: return TreatTarget(hit, actor);
    }
}

// Takes down a part of the construction kit for all, if this player may.
void ToolGunOnline::TakeDown(BrevaltCOnline::BuildingPart& part, Vector3 point) const {
    const std::string secret = BrevaltCOnline::BuildersMark::SecretOf(part.buildersMark);
    if (!ModeRules::Current().TryToRemove(part.gameObject) || !part.MayDemolish(Realtime().Me(), secret)) return;
    if (vaporFx) vaporFx->EmitAt(point);
    BrevaltCOnline::BuildingManager::Instance()->DestroyBuildingPart(&part);
}

void ToolGunOnline::SetRail(const RaycastHit& hit) {
    const Ref<Rail> pending = currentRail;
    ToolGunBase::SetRail(hit);
    if (!pending || currentRail != pending) return;
    pending->Remove();
    currentRail = {};
}

// Heals the player who fires, and also the player whom he hits.
void ToolGunOnline::Heal(const RaycastHit& hit) const {
    constexpr int dose = 10;
    if (auto* player = LocalPlayer::Instance()) player->Heal(dose);
    constexpr uint32_t bodies = Layer::Mask(Layer::Character, Layer::Local, Layer::Ragdoll);
    if (!(bodies >> hit.collider->gameObject.Layer() & 1)) return;
    if (auto* health = hit.collider->GetComponentInParent<bl_PlayerHealthManagerBase>(true))
        health->View().Call(&bl_PlayerHealthManagerBase::AddHealth, Target::All, dose);
}

}  // namespace game
