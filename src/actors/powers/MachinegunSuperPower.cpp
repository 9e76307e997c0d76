#include "actors/powers/MachinegunSuperPower.h"

#include "actors/ActorGun.h"
#include "actors/CombatActorBase.h"
#include "actors/Moves.h"
#include "actors/SimpleWeapon.h"
#include "core/Authority.h"
#include "core/CustomGameplayTools.h"
#include "engine/anim/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/render/Model.h"
#include "engine/render/Renderer.h"
#include "weapons/Pool.h"

namespace game {

MethodTable MachinegunSuperPower::Methods() {
    return SuperPowerBase::Methods().With({{"RotateParts", &MachinegunSuperPower::RotateParts, Caller::OwnerOrHost}});
}

void MachinegunSuperPower::SwitchActive(bool activate, Transform* target) {
    targetOfPower = target;
    if (activate) {
        const bool near = target && CombatActor &&
                          Vector3::Distance(CombatActor->transform.Position(), target->Position()) < minDistForAttack;
        if (near) return Rest();  // the attack is tried again after the pause
        isAble = true;
    }
    SuperPowerBase::SwitchActive(activate, target);
    if (activate) {
        targetActor = target ? target->GetComponentInParent<CombatActorBase>() : nullptr;
        if (!idleOnAttack)
            PlayPose();
        else if (CombatActor)
            CombatActor->SetIdle(false);
    }
    Tell(&MachinegunSuperPower::RotateParts, {activate, identificator}, Target::All.LatestOnly());
}

void MachinegunSuperPower::RotateParts(bool activate, int id) {
    if (id != identificator) return;
    const bool fires = activate && isAble && DecidesFor(gameObject);
    for (const RotatablePart& part : rotatableParts) {
        if (!part.rotatablePivot) continue;
        const float angle = activate ? part.activeAngle : part.defaultAngle;
        Tweens::RotateLocal(*part.rotatablePivot, Quaternion::Euler(angle, 0, 0), 0.5f)
            .Ease(Ease::Linear)
            .BindTo(*this)
            .OnComplete([this, fires] {
                if (fires && active) attackingRoutine = StartRoutine(Attacking());
            });
    }
}

void MachinegunSuperPower::OnAttack() {
    SuperPowerBase::OnAttack();
    TurnToTarget();
}

Vector3 MachinegunSuperPower::AimPoint() const {
    if (targetActor && targetActor->meshRenderer) return targetActor->meshRenderer->GetBounds().center;
    return targetOfPower->Position() + Vector3::Up;
}

void MachinegunSuperPower::Attack() {
    if (!targetOfPower || weapons.empty()) return EndAttack();
    const int index = fires++ % int(weapons.size());
    const Ref<SimpleWeapon>& weapon = weapons[index];
    if (!weapon) return;
    if (IsShared(gameObject)) {
        CustomGameplayTools::InvokeActionForAllGameTypes(&SimpleWeapon::FireSync, weapon.Get(), {AimPoint(), index},
                                                         Target::All);
        CustomGameplayTools::InvokeActionForAllGameTypes(&SimpleWeapon::SetDamageForLastProjectile, weapon.Get(),
                                                         {int(damage)}, Target::All);
    } else {
        weapon->FireAndSetDamage(AimPoint(), int(damage));
    }
    if (fireSound) fireSound->PlayOneShot(fireSound->clip);
}

// Adds two guns that fold down to fire, on a person's shoulders or at the sides of a creature.
static const MoveMaker machineGuns("MachinegunSuperPower", [](const MoveSite& site) {
    auto& power = site.AddPower<MachinegunSuperPower>();
    power.minDistForAttack = site.row.reach * site.size;
    Transform& back = site.PointAt("chest");
    for (const float side : {-1.0f, 1.0f}) {
        GameObject& pivot = GameObject::Create("Gun", &back);
        const float out = site.actor.hasHumanoidSkeleton ? 0.34f * site.size : site.actor.girth * 0.8f;
        pivot.GetTransform().SetLocalPosition({side * out, 0.22f * site.size, -0.15f * site.size});
        pivot.GetTransform().SetLocalEulerAngles({-80, 0, 0});
        site.Looks(pivot.GetTransform(), "weapons/machine-gun", 0.8f);
        power.rotatableParts.push_back({pivot.GetTransform(), 0, -80});
        GameObject& muzzle = pivot.AddChild("Muzzle", {0, 0, 0.6f * site.size});
        ActorGun gun;
        gun.layer = ShotLayerOf(site.actor);
        if (!site.row.sound.empty()) gun.sound = site.row.sound.c_str();
        auto& weapon = gun.AddTo(muzzle);
        weapon._id = int(power.weapons.size());
        weapon.pool->autoFillUp = false;
        power.weapons.emplace_back(weapon);
    }
});

}  // namespace game
