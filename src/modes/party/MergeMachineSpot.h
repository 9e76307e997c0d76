#pragma once

#include <functional>

#include "core/GameObjectType.h"
#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SpriteRenderer.h"

namespace game {

class CombatActorBase;
class ObjectShaker;

// A spot of the merge machine that waits for a certain character. A character that the player carries there stays as a
// lifeless figure, until the machine sucks it in.
class MergeMachineSpot : public Component {
public:
    Ref<SpriteRenderer> _objectIcon;  // picture of the character that is needed
    Ref<ObjectShaker> _shaker;
    Ref<ParticleSystem> _vacuumFx;
    float _vacuumEffectDuration = 1.2f;  // seconds

    game::GameObjectType NeededObjectType = game::GameObjectType::None;
    std::function<void(game::GameObjectType)> onSetObject;

    engine::GameObject* Held() const { return held.Get(); }
    void SetObject(engine::GameObject& object);
    void SetObjectType(game::GameObjectType type);
    void StartClearSpot(float vacuumOffset);  // offset in metres above the ground, where the figure disappears
    void ClearSpot();

    void OnTriggerEnter(Collider& other) override;
    // An actor may be in the spot already when the player grabs it.
    void OnTriggerStay(Collider& other) override { OnTriggerEnter(other); }
    void LateUpdate() override;

private:
    static void RemoveObjectLogic(engine::GameObject& object);
    void RedrawIcon();
    Routine VacuumEffectCoroutine(float offset);

    Ref<engine::GameObject> held;
    RoutineHandle _vacuumEffectCoroutine;
};

}  // namespace game
