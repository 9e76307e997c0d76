#include "actors/powers/WatchmanDoomSuperPower.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "actors/Moves.h"
#include "core/Layers.h"
#include "engine/audio/AudioSource.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"

namespace game {

MethodTable WatchmanDoomSuperPower::Methods() {
    return SuperPowerBase::Methods().With({{"PlayHitGroudSound", &WatchmanDoomSuperPower::PlayHitGroudSound},
                                           {"ShowSlam", &WatchmanDoomSuperPower::ShowSlam, Caller::OwnerOrHost}});
}

void WatchmanDoomSuperPower::SwitchActive(bool activate, Transform* target) {
    _currentAttack = 0;
    SuperPowerBase::SwitchActive(activate, target);
    Transform* foe = CombatActor ? CombatActor->currentTarget.Get() : nullptr;
    _currentTarget = foe ? &foe->gameObject : nullptr;
    if (!activate) return;
    isAble = false;
    PlayPose();
}

void WatchmanDoomSuperPower::ShowSwitched(bool on) {
    if (_hitGroundFx) _hitGroundFx->SetActive(on);
    if (!on) return;
    CallLater(&WatchmanDoomSuperPower::PlayHitGroudSound, 0.5f);
    for (size_t i = 0; i < _hitFxs.size(); ++i) {
        if (!_hitFxs[i] || _hitFxHolders.empty()) continue;
        Transform& effect = _hitFxs[i]->GetTransform();
        effect.gameObject.SetActive(false);
        const bool own = i < _hitFxHolders.size();
        effect.SetParent(_hitFxHolders[own ? i : 0].Get(), !own);
        if (!own) continue;
        effect.SetLocalPosition({});
        effect.SetLocalScale(Vector3::One);
    }
}

void WatchmanDoomSuperPower::PlayHitGroudSound() {
    if (_hitGroundSound && active) _hitGroundSound->PlayOneShot(_hitGroundSound->clip);
}

void WatchmanDoomSuperPower::Attack() {
    BeginDamagePass();
    const uint32_t layers = _currentTarget ? Layer::Mask(_currentTarget->Layer()) : attackLayers;
    auto reached = Physics().OverlapBox(_attackPoint->Position(), Vector3(1, 1.5f, 1) * _attackRadius * Growth(),
                                        transform.Rotation(), layers, Triggers::Ignore);
    std::erase_if(reached, [this](const Collider* each) {
        return CombatActor && each->transform.IsChildOf(CombatActor->transform);
    });
    if (Collider* nearest = Nearest(reached)) MakeDamage(nearest->transform);
    Tell(&WatchmanDoomSuperPower::ShowSlam, {_currentAttack, identificator});
    if (++_currentAttack == _attacksCount) EndAttackIn(_finishAttackDelay);
}

void WatchmanDoomSuperPower::ShowSlam(int slam, int id) {
    if (id != identificator || slam < 0) return;
    if (slam < int(_hitSounds.size()) && _hitSounds[slam]) _hitSounds[slam]->PlayOneShot(_hitSounds[slam]->clip);
    if (slam >= int(_hitFxs.size()) || !_hitFxs[slam]) return;
    _hitFxs[slam]->GetTransform().SetParent(&transform);
    _hitFxs[slam]->SetActive(false);
    _hitFxs[slam]->SetActive(true);
}

static const MoveMaker groundSlams("WatchmanDoomSuperPower", [](const MoveSite& site) {
    auto& power = site.AddPower<WatchmanDoomSuperPower>();
    Transform& front = site.object.AddChild("AttackPoint").GetTransform();
    const float reach = (site.row.reach > 0 ? site.row.reach : 1.5f) * site.size;
    front.SetLocalPosition({0, -0.3f * site.size, reach});
    power._attackPoint = front;
    power._attackRadius = reach;
    for (int slam = 0; slam < power._attacksCount; ++slam) {
        Transform& holder = site.actor.transform.AddChild(
            "Holder", Vector3(0.5f * float(slam - 1) * site.size, 0.05f, (0.8f + 0.5f * float(slam)) * site.size));
        power._hitFxHolders.emplace_back(holder);
        power._hitFxs.emplace_back(site.Effect(site.row.strike, holder));
        power._hitSounds.emplace_back(site.Sound(site.row.sound));
    }
    power._hitGroundFx = site.Effect("tremor", site.PointAt("feet"));
    if (!site.row.sound2.empty()) power._hitGroundSound = site.Sound(site.row.sound2);
});

}  // namespace game
