#pragma once

#include "core/ActorTypes.h"
#include "core/GameObjectType.h"
#include "engine/math/Quaternion.h"

namespace game {

// Something that a tornado can carry away.
class ITornadoTarget {
public:
    virtual ~ITornadoTarget() = default;
    virtual bool ControlledByTornado() const = 0;
    virtual void SetControlledByTornado(bool value) = 0;
};

// An actor whose behaviour the player can choose. CustomizableBehaviour_Interact is called while the player looks at
// the actor from near, CustomizableBehaviour_FinishInteraction when the player looks away.
class ICustomizableBehaviourActor {
public:
    virtual ~ICustomizableBehaviourActor() = default;
    virtual ActorBehaviorType CurrentBehaviorType() const = 0;
    virtual void SetCurrentBehaviour(ActorBehaviorType type) = 0;
    virtual void CustomizableBehaviour_Interact() = 0;
    virtual void CustomizableBehaviour_FinishInteraction() = 0;
};

// A body that can be moved by plain objects, such as the states of locomotion.
class ITransformInterface {
public:
    virtual ~ITransformInterface() = default;
    virtual void SetPosition(Vector3 position) = 0;
    virtual void SetRotation(Quaternion rotation) = 0;
    virtual void SetParent(Transform* parent) = 0;
};

class IGameObjectType {
public:
    virtual ~IGameObjectType() = default;
    virtual game::GameObjectType GameObjectType() const = 0;
};

}  // namespace game
