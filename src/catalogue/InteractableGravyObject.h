#pragma once

#include <optional>
#include <string>
#include <vector>

#include "catalogue/IActorBody.h"
#include "engine/anim/Tween.h"
#include "engine/base/Component.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"
#include "engine/math/Quaternion.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collision.h"
#include "engine/physics/MeshCollider.h"

namespace game {

class Balloon;
class BuildingComponent;
class CombatActorBase;
class FlyController;
class MyRope;
class Rail;
class VehicleRemoteTransformInterpolator;
namespace Tessiq::Flomerant::Scripts::Charachter {
class QelRagdoll;
}
namespace Trundor {
class CarController;
}

// Everything that tools can move: props, vehicles, building parts and characters. It knows whether it is held, falls
// and settles like the thing that it is, and turns characters into ragdolls and back.
//
// In a room its owner's device does the physics, and the copies of the others follow.
class InteractableGravyObject : public Component, public Streamed, public ILevitationSyringeTarget, public IActorBody {
public:
    // --- The designer's values ---
    Ref<Body> rb;                            // what the tools move; at first the object's own body
    bool setRbKinematicOnCollision = false;  // comes to rest for good once it has landed
    bool isKinematicable = true;             // the player may freeze it in the air
    bool fixKinematic = false;               // it is frozen
    Ref<Transform> cm;                       // marks the centre of mass
    bool setVelocityZero = false;            // stops dead where it lands
    Ref<Transform> rootBone;
    Ref<Tessiq::Flomerant::Scripts::Charachter::QelRagdoll> qelRagdoll;
    bool block = false;  // cannot be grabbed
    Ref<Animator> animator;
    bool setUseGravityOnTHrow = true;      // false: it stops in the air when it is let go
    bool setConvex = false;                // its mesh is convex while it moves, as moving meshes must be
    bool staticConvex = false;             // that mesh is left as it is
    bool automaticFreezeRotation = false;  // it only turns while it hangs on something, see GetFreezeRotation
    float _pushForceMultiplier = 1;
    Ref<Transform> _modelCenter;      // of a vehicle
    bool levelOutOnKinematic = true;  // stands up straight when it settles
    // Only other tools read these.
    bool blockTelekinesis = false;
    bool manikin = false;
    float offsetForX5 = 1;

    // --- What it is made of ---
    Ref<Body> GORigidbody;  // its own body
    Ref<Body> rootRb;       // of the root bone
    Ref<CombatActorBase> combatActor;
    Ref<BuildingComponent> buildingComponent;
    Ref<MeshCollider> meshCollider;
    Ref<Trundor::CarController> MyCarController;
    Ref<FlyController> MyFlyController;
    std::vector<Ref<InteractableGravyObject>> connectedObjects;  // are grabbed and let go with it
    bool isVehicle = false;
    float height = 0, size = 0;  // metres from its place to its top, and to its front
    float defaultmass = 1;       // kilograms

    // --- How it is ---
    bool holded = false;
    bool slung = false;           // thrown, and still flying
    bool LyingDown = false;       // a character without a ragdoll; the others ask theirs
    bool waitKinematic = false;   // it settles, or has settled, since it was held last
    bool blockNormalize = false;  // does not settle
    bool fanable = false;         // fans push it
    bool IsLevitating = false;
    bool LevitationActive = false;  // once set it stays
    Event<bool> OnHoldChanged, OnLyingDownChanged;

    // --- What hangs on it ---
    Ref<Rail> rail;
    std::vector<Ref<Rail>> AllRails;
    Ref<InteractableGravyObject> secondIgo;  // at the other end of a rope or rail
    std::vector<Ref<MyRope>> ropes;
    std::vector<Ref<Balloon>> baloons;
    std::vector<Ref<Component>> carControllers, stickyRockets;

    // --- Taking and letting go ---
    // Answers the body that is moved from now on, or null when it cannot be taken.
    Body* Grab(bool fromGravyGun);
    void SetHolded(bool value);
    void Throw();
    void Push(Vector3 direction, float forceMultiplier);  // knocks a character over
    void Deactivate();
    bool IsMine() const;  // this device does its physics

    // --- Ragdolls ---
    bool HasRagdoll() const;
    void ActivatRagdoll() override;
    void ActivatRagdollFromBomb();
    void CalmDawnRagdoll();
    void GettingUp();
    void TryRestoreActorAfterRagdoll();

    // --- Characters without a ragdoll ---
    void StartGetUpNonHumanoidAfterThrowCoroutine(bool collidedWithGround, float delay);
    void StopGetUpNonHumanoidAfterThrowCoroutine();
    void TryToGetUpNonHumanoid(bool useGravity, bool clearLyingAtOnce);
    void SetLyingDown(bool value);
    void SetLyingDownFalse() { SetLyingDown(false); }
    void SetFanable() { fanable = true; }

    Routine BlockNormalizeFor(int seconds);
    void TempDisableChildColliders();
    void EnableTempDisabledChildColliders();
    bool GetFreezeRotation() const;
    void UpdateCurrentHeight();
    void SetRbKinematic(bool on);
    void Freeze(bool on);  // where it is, until somebody takes it in hand; saved maps know it
    void SetRbGravity(bool on);
    void SetRbVelocity(Vector3 velocity);
    void AddForceToRigidbody(Vector3 force, ForceMode mode);
    void SetLevelOutOnKinematic(bool on) { levelOutOnKinematic = on; }

    // --- In a room (InteractableGravyObject.Network.cpp) ---
    Ref<Body> holdedBone;  // that the owner's gun holds; the others find it by its name
    void Stream(NetworkStream& stream) override;
    // The object's pose counts from now on; what other devices say of it does not for this many seconds.
    void ApplyOwnershipTransferSnapshotState(float guardDuration);
    void TransferOwnership(Player& player);
    // Whoever takes it in his hands, or runs into it, does its physics.
    void TakeOver(bool inHand = true);

    // --- Rails, ropes, balloons, levitation (InteractableGravyObject.Attachments.cpp) ---
    void AddRail(Rail& rail);
    bool HasRail(const Rail& rail) const;
    void RemoveRail(Rail& rail);
    void ClearAllRails() { AllRails.clear(); }
    // All objects that hang together with this one by other ropes.
    std::vector<InteractableGravyObject*> GetRopedObjects(const MyRope& rope) const;
    void Attach(bool fromCar);  // is carried, upright
    bool TakesBalloons() const override;
    void ConnectBalloon(Balloon& balloon) override;
    void DisconectBallon(Balloon& balloon) override;
    void RemoveAllBaloons();
    bool BalloonsActive() const override { return !baloons.empty(); }
    void ApplyLevitation(Vector3 direction) override;
    void ActivateRagdollLevitation(Vector3 direction);
    void TeleportTo(const Transform& target, Vector3 direction) override;
    void ChangeScale(bool increase);
    void Rotating(Vector3 direction, float speed);
    void RoviroEnableObject();

    void Wake() override;
    void Start() override;
    void Update() override;
    void OnCollisionEnter(const Collision& collision) override;
    void OnCollisionStay(const Collision& collision) override;
    void OnParentChanged() override { view = {}; }
    void OnDisable() override;
    void OnDestroy() override;

    static MethodTable Methods();

private:
    static constexpr float _pushedStabilizeTime = 3;  // real seconds
    static constexpr float _disabledChildCollidersTimer = 3.2f;

    bool IsVorlim() const;
    bool IsDead() const;
    void BecomeHeld(bool fromGravyGun);
    void LetGo(InteractableGravyObject& of);  // itself, or one that hangs on its rail
    void TumbleDown();
    void Land();
    void UpdatePush();
    void UpdateOwner();
    void LeaveSpawned();
    bool IsJustTaken() const;
    void FollowOwner();
    void FollowHold(bool held);
    void FollowLimbs();
    Body* LimbToFollow() const;
    bool PushesOthers() const;
    void TakeWhatIsInTheWay() const;
    Routine SetKinematic();
    Routine SetKinematicVorlim();
    Routine GetUpNonHumanoidAfterThrow(bool collidedWithGround, float delay);
    void LiftOff(Vector3 direction, bool corpseTakesOff);
    void BecomeSolidAgain();
    Routine LevitationRoutine();
    std::vector<Collider*> OwnColliders() const;

    Ref<Component> characterController;
    std::vector<Ref<Collider>> _colliders;  // solid ones, found when they are first needed
    Vector3 _defaultCenterOfMass;
    bool activateAgentOnCollision = false;
    float contactTime = 0;  // seconds of contact with blockNormalize
    bool _waitPushedTimer = false;
    double _pushedTime = 0;
    std::vector<Ref<Collider>> _disabledChildColliders;
    float _disabledChildCollidersTime = 0;
    bool _enableCollidersDelayed = false;
    RoutineHandle setKinematicRoutine, _getUpNonHumanoidAfterThrowRoutine, _levitationCoroutine;

    mutable Ref<NetworkView> view;                          // that speaks for it, found when it is needed
    Ref<VehicleRemoteTransformInterpolator> vehicleMotion;  // places the copies of what drives or flies
    Vector3 _netPosition, _netScale;
    Quaternion _netRotation;
    double _ignoreRemoteTransformUntil = 0;
    std::optional<bool> heldByOwner;  // what he said meanwhile
    bool fallsWhenOwned = false;      // the copy is only kinematic because it follows another device
    bool stillAtOwner = false;        // there it is kinematic, too
    std::string holdedBoneName;       // the limb that its owner tells of
    Vector3 holdedBonePosition;       // zero: the figure stands there
    float liesOtherwise = 0;          // seconds that the copy has lain while the figure stands, or the reverse
};

}  // namespace game
