#pragma once

#include <functional>
#include <string>

#include "actors/ActorAnimator.h"
#include "actors/ActorInterfaces.h"
#include "actors/ActorNavMeshAgent.h"
#include "actors/behaviour/Locomotion.h"
#include "core/IInteractable.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/ui/Text.h"
#include "modes/party/steal/BrainrotsConfig.h"
#include "modes/party/steal/MaterialTransparency.h"
#include "modes/party/steal/Participants.h"

namespace game::Logic::StealMode {

class StealMode_Spot;

enum class BrainrotState { None, Walking, AtSpot, Idle, Grabbed, Stolen };

// A figure that earns money for whoever has it. It walks down the road until somebody buys it, then into his base, and
// stands on a spot there until its owner sells it or somebody carries it off.
class Brainrot : public Component, public IBotTarget, public ITransformInterface, public Common::IInteractable {
public:
    // --- Designer's values ---
    std::string NameDisplayed;
    Ref<Text> _infoLabel;
    Ref<ActorAnimator> _actorAnimator;
    Ref<ActorNavMeshAgent> _actorNavMeshAgent;
    Ref<MaterialTransparency> _transparency;
    Ref<Collider> _collider;
    Ref<Body> _rigidbody;

    // --- State ---
    int Price = 0;
    float Income = 0;  // a second
    BrainrotRarity Rarity = BrainrotRarity::None;
    int OwnerId = 0;  // id of the owner; changes only when a thief has brought it home
    bool Owned = false;
    BrainrotState State = BrainrotState::None;
    Ref<StealMode_Spot> Spot;  // the spot where it stands or, while it is carried, stood

    void Initialize(const BrainrotData& data);
    void MoveTo(Vector3 position, std::function<void()> onReached);
    // It belongs to somebody who has paid for it, and walks to his base. Answers false, and stays for sale, when he has
    // no room.
    bool Purchase(int ownerId);
    void SetToSpot(StealMode_Spot* spot);
    void SetToSpotInstant(StealMode_Spot& spot, int ownerId);
    void ChangeOwnerAndSpotInstant(StealMode_Spot& spot, int ownerId);
    void OnGrabbed(bool stolen, bool setTransparent);
    void Release();  // out of somebody's hands
    void Remove();

    void EnableCollider();
    void DisableCollider();
    void EnablePhysics();
    void DisablePhysics();
    void SetState(BrainrotState state) { State = state; }
    std::string GetRarityColor() const;

    void SetPosition(Vector3 position) override { transform.SetPosition(position); }
    void SetRotation(Quaternion rotation) override { transform.SetRotation(rotation); }
    void SetParent(engine::Transform* parent) override { transform.SetParent(parent); }
    engine::Transform& TargetTransform() override { return transform; }
    float Size() const override { return 1.5f; }
    bool IsStunned() const override { return false; }
    void OnHit(Vector3) override {}
    void Interact() override {}
    void FinishInteraction() override {}

    void Update() override;

private:
    void WriteLabel();

    Locomotion _locomotion;
    std::function<void()> _onReachedPoint;
    Vector3 _targetPosition;
    bool _movingToPoint = false;
};

// Whoever walks down the road has arrived this near to the point, seen from above.
inline bool HasArrived(Vector3 place, Vector3 target) { return (target - place).WithY(0).Length() <= 0.3f; }

}  // namespace game::Logic::StealMode
