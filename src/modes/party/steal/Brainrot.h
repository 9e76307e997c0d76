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

// A figure that earns money for its owner. It walks down the road until somebody buys it, then walks into the buyer's
// base and stands on a spot there, until its owner sells it or a thief takes it away.
class Brainrot : public Component, public IBotTarget, public ITransformInterface, public Common::IInteractable {
public:
    // --- Set in the template ---
    std::string NameDisplayed;
    Ref<Text> _infoLabel;
    Ref<ActorAnimator> _actorAnimator;
    Ref<ActorNavMeshAgent> _actorNavMeshAgent;
    Ref<MaterialTransparency> _transparency;
    Ref<Collider> _collider;
    Ref<Body> _rigidbody;

    // --- State ---
    int Price = 0;
    float Income = 0;  // money a second
    BrainrotRarity Rarity = BrainrotRarity::None;
    int OwnerId = 0;  // 0 is the player; changes only when a thief has brought the figure home
    bool Owned = false;
    BrainrotState State = BrainrotState::None;
    Ref<StealMode_Spot> Spot;  // the spot where the figure stands, or stood before it was carried away

    void Initialize(const BrainrotData& data);
    void MoveTo(Vector3 position, std::function<void()> onReached);
    // Makes the figure belong to this buyer and walk to his base. The caller takes the money. Returns false, and
    // changes nothing, if the base has no free spot.
    bool Purchase(int ownerId);
    void SetToSpot(StealMode_Spot* spot);
    void SetToSpotInstant(StealMode_Spot& spot, int ownerId);
    void ChangeOwnerAndSpotInstant(StealMode_Spot& spot, int ownerId);
    void OnGrabbed(bool stolen, bool setTransparent);
    void Release();  // frees the figure from the hands that carry it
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
    void Interact() override;
    void FinishInteraction() override {}

    void Update() override;

private:
    void WriteLabel();

    Locomotion _locomotion;
    std::function<void()> _onReachedPoint;
    Vector3 _targetPosition;
    bool _movingToPoint = false;
};

// True within 0.3 m of the target, without regard to height.
inline bool HasArrived(Vector3 place, Vector3 target) { return (target - place).WithY(0).Length() <= 0.3f; }

}  // namespace game::Logic::StealMode
