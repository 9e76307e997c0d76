#pragma once

#include <string>

#include "core/ActorTypes.h"
#include "core/GameObjectType.h"
#include "core/Singleton.h"

namespace game {

class CombatActorBase;

// The panel on which the player chooses an actor's behaviour: for one that is about to be spawned, or for one in front
// of the player.
class ActorBehaviorUI : public NewestSingleton<ActorBehaviorUI> {
public:
    virtual void ShowOpenActorBehaviorButton(CombatActorBase& actor) = 0;
    virtual void HideOpenActorBehaviorButton(CombatActorBase& actor) = 0;
    virtual void HideActorBehaviorSettings(CombatActorBase& actor) = 0;

    virtual void ShowActorBehaviorSettings(GameObjectType type, const std::string& bundleId) = 0;
    virtual void HideActorBehaviorSettings() = 0;
    virtual ActorBehaviorType GetSelectedBehaviorType(GameObjectType type) const = 0;
};

}  // namespace game
