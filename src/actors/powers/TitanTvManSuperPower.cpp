#include "actors/powers/TitanTvManSuperPower.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "actors/Moves.h"
#include "actors/powers/AngleAndRadiusHandler.h"
#include "actors/powers/TitanSound.h"
#include "core/Authority.h"
#include "core/Layers.h"
#include "engine/anim/Tween.h"
#include "engine/audio/AudioSource.h"
#include "engine/physics/Collider.h"
#include "player/Character.h"
#include "player/LocalPlayer.h"
#include "player/ViewController.h"

namespace game {

MethodTable TitanTvManSuperPower::Methods() {
    return SuperPowerBase::Methods().With({{"SoundSync", &TitanTvManSuperPower::SoundSync, Caller::OwnerOrHost}});
}

void TitanTvManSuperPower::Wake() {
    if (attackSound && attackSound->clip && syncAttackTimeWithSoundLenght) attackTime = attackSound->clip->Length();
    SuperPowerBase::Wake();
    AngleAndRadiusHandler = GetComponent<game::AngleAndRadiusHandler>();
}

float TitanTvManSuperPower::AttackRadius() const {
    return AngleAndRadiusHandler->attackRadius * (CombatActor ? CombatActor->transform.LocalScale().y : 1);
}

void TitanTvManSuperPower::SwitchActive(bool activate, Transform* target) {
    SuperPowerBase::SwitchActive(activate, target);
    Tell(&TitanTvManSuperPower::SoundSync, {activate, identificator}, Target::All.LatestOnly());
    if (!activate) return;
    PlayPose();
    attackingRoutine.Stop();
    attackingRoutine = StartRoutine(Attacking());
}

void TitanTvManSuperPower::ShowSwitched(bool on) {
    if (additionalAnimator) additionalAnimator->SetTrigger(on ? "attack" : "idle");
}

void TitanTvManSuperPower::SoundSync(bool activate, int id) {
    if (id != identificator || !attackSound) return;
    Tweens::Value(*attackSound, &AudioSource::volume, activate ? 1.0f : 0.0f, 0.3f);
    attackSound->PlayOneShot(attackSound->clip);
}

void TitanTvManSuperPower::Attack() { AttackAsPlayer(transform.Position()); }

std::vector<Vector3> TitanTvManSuperPower::AttackAsPlayer(Vector3 point) {
    auto reached = Reached(point, AttackRadius());
    RemoveCollidersNotInAngle(reached, AngleAndRadiusHandler->attacklAngle);
    std::vector<Vector3> places;
    for (const Collider* each : reached) places.push_back(each->transform.Position());
    BeginDamagePass();
    for (Collider* each : reached) MakeDamageAsPlayer(each->transform);
    return places;
}

// Friends are hurt too, but not the player or actor that screams, nor the player whom the actor follows.
void TitanTvManSuperPower::MakeDamageAsPlayer(Transform& item) {
    const Hit hit{.amount = damage, .countsForPlayer = false, .from = "SupePower", .by = *this};
    const int layer = item.Layer();
    if (layer == Layer::Character || layer == Layer::Local) {
        if (CombatActor && CombatActor->CurrentBehaviorType() == ActorBehaviorType::GangMember) return;
        auto* player = PlayerBody::Above(item);
        if (!player || (!_useOnCurrentPlayer && player == LocalPlayer::Instance() &&
                        IsShared(player->TargetTransform().gameObject)))
            return;
        if (IsFirstHit(*player)) player->TakeHit(hit);
        return;
    }
    auto* actor = item.GetComponentInParent<CombatActorBase>();
    // The power of a player spares the actor that the player rides.
    if (!_useOnCurrentPlayer && actor && ViewController::PlayerOrVehicle().IsChildOf(actor->transform)) return;
    if (actor && actor != CombatActor && actor->health && IsFirstHit(*actor->health)) actor->health->TakeHit(hit);
}

static const MoveMaker longScream("TitanTvManSuperPower", [](const MoveSite& site) {
    site.AddCone();
    auto& power = site.AddPower<TitanTvManSuperPower>();
    power.syncAttackTimeWithSoundLenght = site.row.time == 0;
    power.attackSound = site.Sound(site.row.sound);
    // Silent at first: a player who joins later receives the last call of SoundSync, and would hear the sound of an
    // attack that is over.
    power.attackSound->volume = 0;
    if (site.row.sound2.empty()) return;
    AudioSource& hum = site.Sound(site.row.sound2, true);
    hum.volume = 0;
    hum.gameObject.AddComponent<TitanSound>();
});

}  // namespace game
