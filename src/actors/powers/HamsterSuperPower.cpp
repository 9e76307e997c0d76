#include "actors/powers/HamsterSuperPower.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "actors/Moves.h"
#include "core/CustomGameplayTools.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"
#include "engine/physics/Collider.h"
#include "engine/render/ParticleSystem.h"
#include "weapons/MuzzleFlash.h"

namespace game {

MethodTable HamsterSuperPower::Methods() {
    return SuperPowerBase::Methods().With({{"ShowLightning", &HamsterSuperPower::ShowLightning, Caller::OwnerOrHost}});
}

void HamsterSuperPower::SwitchActive(bool activate, Transform* target) {
    SuperPowerBase::SwitchActive(activate, target);
    if (!activate) return;
    PlayPose();
    attackingRoutine.Stop();
    attackingRoutine = StartRoutine(Attacking());
}

void HamsterSuperPower::ShowSwitched(bool on) {
    if (cellPhone) cellPhone->SetActive(on);
}

void HamsterSuperPower::Attack() {
    std::vector<CombatActorBase*> victims;
    for (const Collider* each : Reached(transform.Position(), attackRadius)) {
        auto* actor = each->Layer() == Layer::Character ? nullptr : each->GetComponentInParent<CombatActorBase>();
        if (actor && !actor->manikin && !actor->dead && IsFoe(*actor)) victims.push_back(actor);
    }
    if (victims.empty()) return EndAttack();
    PerformLighningStrike(*victims[Random().Range(0, int(victims.size()))]);
}

void HamsterSuperPower::PerformLighningStrike(CombatActorBase& actor) {
    Tell(&HamsterSuperPower::ShowLightning, {actor.transform.Position(), identificator});
    actor.Die(true, false, true);
    // The device that controls the victim removes it.
    CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::DestroyMe, &actor, {}, Target::All);
}

void HamsterSuperPower::ShowLightning(Vector3 place, int id) {
    if (id != identificator) return;
    const auto emit = [](const Ref<MuzzleFlash>& flash, Vector3 at) {
        if (!flash) return;
        flash->transform.SetPosition(at);
        flash->transform.SetRotation({});
        flash->Emit();
    };
    emit(lightningFx, place);
    emit(coinsFx, place + Vector3::Up * 3);
}

static const MoveMaker lightningCall("HamsterSuperPower", [](const MoveSite& site) {
    auto& power = site.AddPower<HamsterSuperPower>();
    if (site.row.reach > 0) power.attackRadius = site.row.reach * site.size;
    const auto flash = [&](const char* effect, const char* sound) {
        GameObject& object = site.Plain(effect, site.object.GetTransform());
        for (auto* system : object.GetComponentsInChildren<ParticleSystem>(true)) system->playOnEnable = false;
        return Ref<MuzzleFlash>(
            object.AddComponent<MuzzleFlash>([&](MuzzleFlash& made) { made.emitSound = site.Sound(sound); }));
    };
    power.lightningFx = flash("lightning", "electric");
    power.coinsFx = flash("coins", "coin");
    GameObject& phone = site.Looks(site.PointAt(site.row.at), "effects/phone", 0.34f);
    phone.SetActive(false);
    power.cellPhone = phone;
});

}  // namespace game
