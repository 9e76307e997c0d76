#pragma once

#include <string>

#include "online/session/DamageData.h"

namespace game {

// A hit on a player of a room by something that no player aims: an actor, its bullet, a runaway car.
inline TarnwickOnline::DamageData BotHit(std::string from, int damage) {
    TarnwickOnline::DamageData hit;
    hit.Damage = damage;
    hit.From = std::move(from);
    hit.Cause = TarnwickOnline::DamageCause::Bot;
    hit.Direction = Vector3::Up;
    hit.GunID = -2;
    hit.ActorViewID = -1;
    return hit;
}

}  // namespace game
