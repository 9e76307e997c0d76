#pragma once

#include "core/Hit.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_ExplosionBase.h"

namespace game::TarnwickOnline {

// An explosion. Every device shows it and throws the things that it controls. The damage is done once: by the device of
// the player who caused it, or by the host for explosions that belong to the map.
class bl_ExplosionDamage : public bl_ExplosionBase {
public:
    enum class ExplosionType { Normal, Shake, Level };

    ExplosionType explosionType = ExplosionType::Normal;
    float explosionDamage = 50;  // damage at the centre; it falls to 0 at the edge
    float explosionRadius = 7;   // metres
    float explosionForce = 300;  // newton seconds: loose things fly off
    ShakerPresent shakerPresent;

    void InitExplosion(const BulletData& bulletData, const ZarvekPlayer* fromPlayer) override;
    void SetRadius(float radius) override { explosionRadius = radius; }

    void Start() override;  // an explosion of the map begins by itself

    static int CalculatePlayerDamage(float damage, float radius, float distance);

private:
    void Explode();
    void HurtPlayers();
    void HurtOthers();
    void ThrowLooseThings();
    void ThrowActors();
    bool Reaches(const Component& player) const;  // no wall protects the player
    bool Spares(const GameObject& player) const;

    BulletData cachedData;
    bool isPlayers = false;  // caused by a player, not by the map
    Shockwave wave;
};

}  // namespace game::TarnwickOnline
