#pragma once

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Event.h"
#include "online/session/DamageData.h"
#include "online/session/bl_RealtimeHelper.h"

namespace game::TarnwickOnline {

// The hit points of a player's avatar in a room.
class bl_PlayerHealthManagerBase : public bl_RealtimeHelper {
public:
    // On every device, when he dies.
    Event<int> OnDied;  // the id of the own avatar's view
    Event<> MyOnDied;
    Event<Player&> OnKilled;   // the own player has killed him
    bool damageEnable = true;  // off: only other teams hurt him, and nobody at the end of a round

    // --- Whoever strikes him says so on his own device, and all devices hear of it ---
    virtual void DoDamage(const DamageData& damageData, GameObject* sender) = 0;
    virtual void DoFallDamage(int damage) = 0;
    virtual void DoCustomDamage(int damage, DamageCause cause) = 0;

    // Only on the device of the player himself, while he lives. Without `replace` it is added.
    virtual void SetHealth(int amount, bool replace) = 0;
    // What another player gives, a dose at most. All have to be told of each.
    void AddHealth(int amount) {
        if (!View().IsMine() || amount <= 0 || IsDeath() || Time().RealNow() < nextDose) return;
        nextDose = Time().RealNow() + 0.1;
        SetHealth(std::min(amount, mostGiven), false);
    }

    virtual int GetHealth() const = 0;
    virtual int GetMaxHealth() const = 0;
    virtual bool IsDeath() const = 0;
    // He has died of a hit that this device told the others of.
    virtual bool WasKilledFromHere() const { return IsDeath(); }

    static MethodTable Methods() {
        return Component::Methods().With({{"AddHealth", &bl_PlayerHealthManagerBase::AddHealth, Caller::Anybody}});
    }

private:
    static constexpr int mostGiven = 10;
    double nextDose = 0;  // real time
};

}  // namespace game::TarnwickOnline
