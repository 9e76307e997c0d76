#pragma once

#include <optional>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/base/Static.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_PlayerHealthManagerBase.h"

namespace game::TarnwickOnline {

// Turns hits on a player into death, kills, scores and his respawn. Each device has a copy of it for each player. Who
// strikes him sends the hit by way of the server, so that all copies lose the same points in the same order.
class bl_PlayerHealthManager : public bl_PlayerHealthManagerBase {
public:
    // What hurts him again and again until it is cancelled.
    struct RepetingDamageInfo {
        int Damage = 0;
        float Rate = 1;                                              // seconds
        std::optional<game::TarnwickOnline::DamageData> DamageData;  // none: the map hurts him
    };

    static inline Static<Event<>> Died, OnDestroyed;  // the own player's

    int health = 100, maxHealth = 100;
    float StartRegenerateIn = 4;  // seconds after the last hit
    float RegenerationSpeed = 3;  // how often a second the others hear of it
    int RegenerateUpTo = 100;
    bool m_HealthRegeneration = true;
    ShakerPresent damageShakerPresent;
    std::vector<AudioClipRef> HitsSound, InjuredSounds;  // struck; fallen or burnt

    void KillInstant();
    bool Suicide();  // only the own player's; answers whether he could
    void DoRepetingDamage(const RepetingDamageInfo& info);
    void CancelRepetingDamage();

    void DoDamage(const DamageData& damageData, GameObject* sender) override;
    void DoFallDamage(int damage) override;
    void DoCustomDamage(int damage, DamageCause cause) override;
    void SetHealth(int amount, bool replace) override;
    int GetHealth() const override { return health; }
    int GetMaxHealth() const override { return maxHealth; }
    bool IsDeath() const override { return isDead; }

    static MethodTable Methods();

private:
    bool isDead = false;
};

}  // namespace game::TarnwickOnline
