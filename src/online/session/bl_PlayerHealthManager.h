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

// Turns hits on a player into death, kills, scores and his respawn. Each device has one for each player. All changes of
// health reach the devices by way of the server, so that they agree on whose hit was the last one.
class bl_PlayerHealthManager : public bl_PlayerHealthManagerBase {
public:
    // Damage that is repeated until it is cancelled.
    struct RepetingDamageInfo {
        int Damage = 0;
        float Rate = 1;                                              // seconds from hit to hit
        std::optional<game::TarnwickOnline::DamageData> DamageData;  // none: the map hurts the player
    };

    static inline Static<Event<>> Died, OnDestroyed;  // both for this device's player

    int health = 100, maxHealth = 100;
    float StartRegenerateIn = 4;  // seconds after the last hit
    float RegenerationSpeed = 3;  // how often a second the others are told of regained health
    int RegenerateUpTo = 100;
    bool m_HealthRegeneration = true;
    ShakerPresent damageShakerPresent;
    std::vector<AudioClipRef> HitsSound, InjuredSounds;  // for hits; for falls and fire

    bool KillInstant(const std::string& by = {});  // returns whether the player could be hurt; all read the name `by`
    bool Suicide();                                // only for this device's player; returns whether he could die
    void DoRepetingDamage(const RepetingDamageInfo& info);
    void CancelRepetingDamage();

    void DoDamage(const DamageData& damageData, GameObject* sender) override;
    void DoFallDamage(int damage) override;
    void DoCustomDamage(int damage, DamageCause cause) override;
    void SetHealth(int amount, bool replace) override;
    int GetHealth() const override { return std::min(health + regained, maxHealth); }
    int GetMaxHealth() const override { return maxHealth; }
    bool IsDeath() const override { return isDead; }
    bool WasKilledByActorFromHere() const override;

    // Tells a newcomer the health of this player, as hits are not kept for players who join later.
    void TellNewcomer(const Player& newcomer);

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

    static MethodTable Methods();

private:
    // --- On the device that sees the hit ---
    void GetDamage(const DamageData& hit);
    bool Accepts(const DamageData& hit) const;
    void Send(const DamageData& hit);
    void MakeDamageRepeting();

    // --- On all devices ---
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
    void LeaveLife();  // only for this device's player
    static void DissolveFollowers();
    void AddKill(const DamageData& hit);  // called on the device of the player who has killed this one

    void OnRoundEnd() { damageEnable = false; }
    void OnPickUpHealth(int points);
    Player* Owner() const;

    static constexpr double protecTime = 3;  // seconds after the spawn in which nothing hurts the player

    bool isDead = false;
    double bornAt = 0;         // server time
    int changed = 0;           // sum of all changes of health since this copy was made
    int lastStriker = 0;       // number of the player whose device reported the last hit
    bool lastByActor = false;  // the last hit came from a monster or a bot
    bool lastWasMine = false;  // the last hit came from the player on this device
    float timeToRegenerate = 0;
    // Health that the player has regained by himself and that the others do not know yet; the part of it that was sent
    // already.
    int regained = 0, told = 0;
    float healing = 0;  // fraction of a point that the player has regained in addition
    double nextHealthSend = 0;
    std::optional<RepetingDamageInfo> repetingDamageInfo;
    Ref<bl_PlayerReferences> parts;
};

}  // namespace game::TarnwickOnline
