#pragma once

#include "engine/base/Component.h"
#include "engine/base/Event.h"

namespace game::TarnwickOnline {

struct DamageData;

// The hit points of a player's avatar in a room.
class bl_PlayerHealthManagerBase : public Component {
public:
    virtual void DoDamage(const DamageData& damageData, GameObject* sender) = 0;
    Event<> MyOnDied;

    // Only on the device of the player himself, while he lives. Without `replace` it is added.
    virtual void SetHealth(int amount, bool replace) = 0;
    virtual int GetHealth() const = 0;
    virtual int GetMaxHealth() const = 0;
    virtual bool IsDeath() const = 0;
};

}  // namespace game::TarnwickOnline
