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

// A place of the merge machine that waits for somebody. Whoever is carried there stays as a figure, until the machine
// sucks him in.
class MergeMachineSpot : public Component {
public:
    Ref<SpriteRenderer> _objectIcon;  // shows whom it wants
    Ref<ObjectShaker> _shaker;
    Ref<ParticleSystem> _vacuumFx;
    float _vacuumEffectDuration = 1.2f;  // seconds

    game::GameObjectType NeededObjectType = game::GameObjectType::None;
    std::function<void(game::GameObjectType)> onSetObject;

    engine::GameObject* Held() const { return held.Get(); }
    void SetObject(engine::GameObject& object);
    void SetObjectType(game::GameObjectType type);
    void StartClearSpot(float vacuumOffset);  // metres above the ground where he disappears
    void ClearSpot();

    void OnTriggerEnter(Collider& other) override;
    // The player may grab an actor that is already in here.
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
