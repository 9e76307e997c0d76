#pragma once

#include "core/Hit.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_ExplosionBase.h"

namespace game::TarnwickOnline {

// A blast. All devices show it, and each throws what it moves; it does its harm once: on the device of the player whose
// it is, or on the host's for one that belongs to the map.
class bl_ExplosionDamage : public bl_ExplosionBase {
public:
    enum class ExplosionType { Normal, Shake, Level };

    ExplosionType explosionType = ExplosionType::Normal;
    float explosionDamage = 50;  // in its middle; at its edge none is left
    float explosionRadius = 7;   // metres
    float explosionForce = 300;  // newton seconds: loose things fly off
    ShakerPresent shakerPresent;

    void InitExplosion(const BulletData& bulletData, const ZarvekPlayer* fromPlayer) override;
    void SetRadius(float radius) override { explosionRadius = radius; }

    void Start() override;  // the map's begins by itself

    static int CalculatePlayerDamage(float damage, float radius, float distance);

private:
    void Explode();
    void HurtPlayers();
    void HurtOthers();
    void ThrowLooseThings();
    bool Reaches(const Component& player) const;  // no wall protects him
    bool Spares(const GameObject& player) const;

    BulletData cachedData;
    bool isPlayers = false;  // not the map's
    Shockwave wave;
};

}  // namespace game::TarnwickOnline
