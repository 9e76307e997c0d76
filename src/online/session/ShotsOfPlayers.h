#pragma once

#include <cstdint>

#include "core/Hit.h"
#include "online/session/BulletData.h"

namespace game {
class CombatActorBase;
}

// Common rules for bullets and explosions of players in a room. All devices show them, but only the shooter's device
// does harm.
namespace game::TarnwickOnline {

uint32_t HittableLayers();  // layers that the shots of this device's player can hit; never the player himself

// The component that counts as shooter: this device's player, or after his death a stand-in on this device, so that his
// earlier shots still count.
Component& Shooter();
TeamType TeamOfShooter();
// A hit by this device's player, with the gun of this shot.
Hit HitOf(const BulletData& shot, float amount, Vector3 point);
// Whether the striker is a player of the actor's own team, or that player's gun. False outside team battles.
bool IsTeamMate(const Component* striker, const game::CombatActorBase& actor);
// Hurts an actor, but in team fights none of the player's own team. Hits by an explosion pass their `blast`.
void HurtActor(Hittable& actor, const Hit& hit, Shockwave* blast = nullptr);
// Counts a kill by this device's player, with whatever weapon. `body` is null for a gunman or a drone.
void CountKillOf(const game::CombatActorBase* body);

}  // namespace game::TarnwickOnline
