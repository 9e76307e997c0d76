#pragma once

#include <cstdint>

#include "core/Hit.h"
#include "online/session/BulletData.h"

namespace game {
class CombatActorBase;
}

// What the bullets and blasts of players in a room have in common. All devices show them, but only that of the one who
// shot does harm.
namespace game::TarnwickOnline {

uint32_t HittableLayers();  // what the own player's shots meet; never himself

// Whose they are: the own player, or once he has died what stands for him on this device. What he fired before still
// counts here.
Component& Shooter();
TeamType TeamOfShooter();
// A hit by him, with the gun of this shot.
Hit HitOf(const BulletData& shot, float amount, Vector3 point);
// Spares actors of his team. A blast may be given.
void HurtActor(Hittable& actor, const Hit& hit, Shockwave* blast = nullptr);
// The own player has killed it, with whatever it was. A gunman or a drone has no body.
void CountKillOf(const game::CombatActorBase* body);

}  // namespace game::TarnwickOnline
