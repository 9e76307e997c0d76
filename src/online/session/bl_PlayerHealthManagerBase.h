#pragma once

#include <algorithm>

#include "engine/base/Event.h"
#include "engine/base/Methods.h"
#include "engine/net/NetworkView.h"

namespace game::TarnwickOnline {

struct DamageData;

// The hit points of a player's avatar in a room.
class bl_PlayerHealthManagerBase : public NetworkComponent {
public:
    virtual void DoDamage(const DamageData& damageData, GameObject* sender) = 0;
    Event<> MyOnDied;

    // Only on the device of the player himself, while he lives. Without `replace` it is added.
    virtual void SetHealth(int amount, bool replace) = 0;
    // What another player gives: his own device adds it, a dose at most.
    void AddHealth(int amount) {
        if (View().IsMine() && amount > 0 && !IsDeath()) SetHealth(std::min(amount, mostGiven), false);
    }
    virtual int GetHealth() const = 0;
    virtual int GetMaxHealth() const = 0;
    virtual bool IsDeath() const = 0;

    static MethodTable Methods() {
        return Component::Methods().With({{"AddHealth", &bl_PlayerHealthManagerBase::AddHealth, Caller::Anybody}});
    }

private:
    static constexpr int mostGiven = 10;
};

}  // namespace game::TarnwickOnline
