#pragma once

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Event.h"
#include "online/session/DamageData.h"
#include "online/session/bl_RealtimeHelper.h"

namespace game::TarnwickOnline {

// The health of a player's avatar in a room.
class bl_PlayerHealthManagerBase : public bl_RealtimeHelper {
public:
    // The first two are raised on every device when the player dies.
    Event<int> OnDied;  // id of the view of this device's own avatar; 0 without one
    Event<> MyOnDied;
    Event<Player&> OnKilled;  // raised on the killer's device, with the player who was killed
    // Off once a round has ended: only other teams can hurt the player then, unless friendly fire is on.
    bool damageEnable = true;

    // --- The attacker's device calls these, and all devices are told ---
    virtual void DoDamage(const DamageData& damageData, GameObject* sender) = 0;
    virtual void DoFallDamage(int damage) = 0;
    virtual void DoCustomDamage(int damage, DamageCause cause) = 0;

    // Works only on the player's own device, while he lives. Without `replace` the amount is added.
    virtual void SetHealth(int amount, bool replace) = 0;
    // Health from another player, at most one dose. All devices must be told of each dose, so there is a pause between
    // them.
    void AddHealth(int amount) {
        if (!View().IsMine() || amount <= 0 || IsDeath() || Time().RealNow() < nextDose) return;
        nextDose = Time().RealNow() + 0.1;
        SetHealth(std::min(amount, mostGiven), false);
    }

    virtual int GetHealth() const = 0;
    virtual int GetMaxHealth() const = 0;
    virtual bool IsDeath() const = 0;
    // The player has died of a hit by an actor that this device moves.
    virtual bool WasKilledByActorFromHere() const { return IsDeath(); }

    static MethodTable Methods() {
        return Component::Methods().With({{"AddHealth", &bl_PlayerHealthManagerBase::AddHealth, Caller::Anybody}});
    }

private:
    static constexpr int mostGiven = 10;
    double nextDose = 0;  // real time
};

}  // namespace game::TarnwickOnline
