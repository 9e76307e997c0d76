#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/base/Static.h"
#include "online/session/bl_EventHandler.h"
#include "online/session/bl_PlayerHealthManagerBase.h"

namespace game::TarnwickOnline {

class bl_PlayerReferences;

// Turns hits on a player into death, kills, scores and his respawn. Each device has a copy of it for each player. What
// changes his health reaches all copies by way of the server, so that they agree on whose hit was the last one.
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

    bool KillInstant(const std::string& by = {});  // answers whether he could be hurt; all read who it was
    bool Suicide();                                // only the own player's; answers whether he could
    void DoRepetingDamage(const RepetingDamageInfo& info);
    void CancelRepetingDamage();

    void DoDamage(const DamageData& damageData, GameObject* sender) override;
    void DoFallDamage(int damage) override;
    void DoCustomDamage(int damage, DamageCause cause) override;
    void SetHealth(int amount, bool replace) override;
    int GetHealth() const override { return std::min(health + regained, maxHealth); }
    int GetMaxHealth() const override { return maxHealth; }
    bool IsDeath() const override { return isDead; }
    bool WasKilledFromHere() const override;

    // Hits are not kept for who joins: the player himself says how he is.
    void TellNewcomer(const Player& newcomer);

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

    static MethodTable Methods();

private:
    // --- The device that sees the hit ---
    void GetDamage(const DamageData& hit);
    bool Accepts(const DamageData& hit) const;
    void Send(const DamageData& hit);
    void MakeDamageRepeting();

    // --- All devices ---
    void SyncDamage(int damage, const std::string& from, DamageCause cause, Vector3 direction, bool isHeadShot,
                    int gunID, Player* sender, const CallInfo& info);
    void PickUpHealth(int newHealth);
    void RegainHealth(int points);
    void RpcSyncHealth(int newHealth);
    void Change(int points);
    bool CanTakeDamage(double when) const { return when >= bornAt + protecTime; }
    bool IsSpared(DamageCause cause, const CallInfo& info) const;
    bool IsOnOwnPlot() const;
    void Feel(const DamageData& hit);
    void ShowHit(const DamageData& hit);

    void Die(const DamageData& hit);
    void ShowDeathOfMate() const;
    void FallDown(const DamageData& hit);
    void TellOfOwnDeath(const DamageData& hit) const;
    void LeaveLife();  // the own player
    static void DissolveFollowers();
    void AddKill(const DamageData& hit);  // the own player has killed this one

    void OnRoundEnd() { damageEnable = false; }
    void OnPickUpHealth(int points);
    Player* Owner() const;

    static constexpr double protecTime = 3;  // seconds, from his spawn

    bool isDead = false;
    double bornAt = 0;         // server time
    int changed = 0;           // points, since this copy was made
    int lastStriker = 0;       // the player whose device told of the last hit
    bool lastWasMine = false;  // the last hit came from the player on this device
    float timeToRegenerate = 0;
    // What he has regained by himself and the others don't know yet; what of it is on its way.
    int regained = 0, told = 0;
    float healing = 0;  // the part of a point that he has regained besides
    double nextHealthSend = 0;
    std::optional<RepetingDamageInfo> repetingDamageInfo;
    Ref<bl_PlayerReferences> parts;
};

}  // namespace game::TarnwickOnline
