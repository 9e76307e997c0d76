#pragma once

#include <functional>

#include "actors/ActorNavMeshAgent.h"
#include "core/IInteractable.h"
#include "engine/math/Vector.h"

namespace game::Logic::StealMode {

// A box that comes down the road in place of a figure. A player who stands in front of it may watch an ad to open it,
// which unlocks an item of the spawn menu.
class LuckyBox : public Component, public Common::IInteractable {
public:
    Ref<ActorNavMeshAgent> _actorNavMeshAgent;

    void Initialize(std::function<void()> onUnlocked) { _onUnlocked = std::move(onUnlocked); }
    void MoveTo(Vector3 position, std::function<void()> onReached);
    void Remove() { Destroy(gameObject); }

    void Interact() override;
    void FinishInteraction() override;

    void Update() override;

private:
    Vector3 _targetPosition;
    std::function<void()> _onReachedPoint, _onUnlocked;
};

}  // namespace game::Logic::StealMode
