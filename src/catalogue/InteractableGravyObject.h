#pragma once

#include <cmath>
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

// The component that makes an object movable by tools: props, vehicles, parts of buildings and characters have one. It
// knows whether somebody holds the object, lets it settle after a fall, and turns characters into ragdolls and back.
//
// In a room the device that controls the object does its physics; the copies on other devices follow that one.
class InteractableGravyObject : public Component, public Streamed, public ILevitationSyringeTarget, public IActorBody {
public:
    // --- The designer's values ---
    Ref<Body> rb;                            // the body that tools move: GORigidbody, unless a template sets another
    bool setRbKinematicOnCollision = false;  // becomes kinematic as soon as it has landed, like a fan
    bool isKinematicable = true;             // the player may freeze the object in mid-air
    bool fixKinematic = false;               // the object is frozen now
    Ref<Transform> cm;                       // marks the centre of mass
    bool setVelocityZero = false;            // the object loses all its speed when it lands
    Ref<Transform> rootBone;
    Ref<Tessiq::Flomerant::Scripts::Charachter::QelRagdoll> qelRagdoll;
    bool block = false;  // the gravity gun cannot grab the object
    Ref<Animator> animator;
    bool setUseGravityOnTHrow = true;  // false: stays in the air when it is released
    bool setConvex = false;     // the mesh collider is made convex while the object moves, as moving ones must be
    bool staticConvex = false;  // the mesh collider keeps its shape, whatever setConvex says
    bool automaticFreezeRotation = false;  // can only rotate while something is attached to it, see GetFreezeRotation
    float _pushForceMultiplier = 1;
    Ref<Transform> _modelCenter;      // middle of the model, for vehicles
    bool levelOutOnKinematic = true;  // the object turns upright when it settles
    // Not used by this class, but by some tools.
    bool blockTelekinesis = false;
    bool manikin = false;
    float offsetForX5 = 1;

    // --- Its components ---
    Ref<Body> GORigidbody;  // the body on this object
    Ref<Body> rootRb;       // the body of the root bone
    Ref<CombatActorBase> combatActor;
    Ref<BuildingComponent> buildingComponent;
    Ref<MeshCollider> meshCollider;
    Ref<Trundor::CarController> MyCarController;
    Ref<FlyController> MyFlyController;
    std::vector<Ref<InteractableGravyObject>> connectedObjects;  // grabbed and released together with this object
    bool isVehicle = false;
    float height = 0, size = 0;  // metres from the object's position to its top, and to its front
    float defaultmass = 1;       // kilograms

    // --- State ---
    bool holded = false;
    bool slung = false;           // was thrown and is still in the air
    bool LyingDown = false;       // only for characters without a ragdoll; those with one lie while it is active
    bool waitKinematic = false;   // has begun to settle, or has settled, since it was held last
    bool blockNormalize = false;  // must not settle now
    bool fanable = false;         // fans push the object
    bool IsLevitating = false;
    bool LevitationActive = false;  // ends only for vehicles, when somebody gets in
    Event<bool> OnHoldChanged, OnLyingDownChanged;

    // --- Ropes, rails and other things on it ---
    Ref<Rail> rail;
    std::vector<Ref<Rail>> AllRails;
    std::vector<Ref<MyRope>> ropes;
    std::vector<Ref<Balloon>> baloons;
    std::vector<Ref<Component>> stickyRockets;

    // --- Grabbing and releasing ---
    // Returns the body that the tool has to move from now on; null if the object cannot be grabbed.
    Body* Grab(bool fromGravyGun);
    void SetHolded(bool value);
    void Throw();
    void Push(Vector3 direction, float forceMultiplier);  // pushes the object; a character falls over
    void Deactivate();
    bool IsMine() const;  // this device controls the object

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
    bool IsGettingUp() const;  // also those with a ragdoll; rails and welds do not hold them meanwhile
    void SetLyingDownFalse() { SetLyingDown(false); }
    void SetFanable() { fanable = true; }

    Routine BlockNormalizeFor(int seconds);
    void TempDisableChildColliders();
    void EnableTempDisabledChildColliders();
    bool GetFreezeRotation() const;
    void UpdateCurrentHeight();
    void SetRbKinematic(bool on);
    void Freeze(bool on);   // fixes the object in its place until somebody grabs it; saved maps keep that
    bool IsFrozen() const;  // false also if something has knocked the object loose since
    bool IsJoined() const;  // a rail or weld holds it
    // Whether an object that stays where it lands may do so on this body; null: on still scenery. It would hold fast a
    // vehicle that it lies on or is joined to.
    bool MaySettleOn(const Body* ground) const;
    void SetRbGravity(bool on);
    void SetRbVelocity(Vector3 velocity);
    void AddForceToRigidbody(Vector3 force, ForceMode mode);
    void SetLevelOutOnKinematic(bool on) { levelOutOnKinematic = on; }

    // --- In a room (InteractableGravyObject.Network.cpp) ---
    Ref<Body> holdedBone;  // the limb by which the controller's gun holds a ragdoll; streamed by its name
    void Stream(NetworkStream& stream) override;
    // Call this when the controller changes: keeps the current pose, and ignores for so many seconds what other devices
    // stream.
    void ApplyOwnershipTransferSnapshotState(float guardDuration = 0.35f);
    void TransferOwnership(Player& player);
    // Makes this device the controller. `inHand`: the player has grabbed the object, instead of running into it.
    void TakeOver(bool inHand = true);
    // The same for an actor that this device's player has run over or hit with a thing, unless another device needs it.
    void TakeStruckActor();
    bool GivesWay() const;         // whether what runs into the object takes it along, instead of being stopped
    bool IsNeededAtOwner() const;  // for copies: the controller's player carries or pulls the object, or has hung it up

    // --- Rails, ropes, balloons, levitation (InteractableGravyObject.Attachments.cpp) ---
    void AddRail(Rail& rail);
    bool HasRail(const Rail& rail) const;
    void RemoveRail(Rail& rail);
    void LetWalkAgain();  // does nothing while a rope, rail or balloons still hold the actor
    // Returns all objects that hang on this one by ropes, rails, connectors and hitches, directly or through others.
    std::vector<InteractableGravyObject*> GetTiedObjects() const;
    // Drags along what is tied to this vehicle. Call it while the vehicle drives or flies: characters would hold it
    // like posts while they stand.
    void DragTiedObjects() const;
    // Takes control of what this object is about to hit. An object that is switched off, as a craft in flight, doesn't
    // do so by itself.
    void TakeWhatIsInTheWay() const;
    void Attach(bool fromCar);  // lets something carry the object, upright
    bool TakesBalloons() const override;
    void ConnectBalloon(Balloon& balloon) override;
    void DisconectBallon(Balloon& balloon) override;
    void RemoveAllBaloons();
    bool BalloonsActive() const override { return !baloons.empty(); }
    bool Floats() const;  // the balloons are as many as the object is metres high, so that they carry an actor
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
    void LetGo(InteractableGravyObject& of);  // releases `of`: this object, or another one on its rail
    void TumbleDown();
    void Land(Body* ground);
    void UpdatePush();
    void UpdateOwner();
    void LeaveSpawned();
    bool IsJustTaken() const;
    void FollowOwner();
    void GoOnFalling();
    void FollowHold(bool held);
    void FollowLimbs();
    Body* LimbToFollow() const;
    bool PushesOthers() const;
    Routine SetKinematic(Ref<Body> ground);
    Routine SetKinematicVorlim();
    Routine GetUpNonHumanoidAfterThrow(bool collidedWithGround, float delay);
    void LiftOff(Vector3 direction, bool corpseTakesOff);
    void BecomeSolidAgain();
    Routine LevitationRoutine();
    std::vector<Collider*> OwnColliders() const;

    Ref<Component> characterController;
    std::vector<Ref<Collider>> _colliders;  // the solid ones, found when first needed
    float ownMass = INFINITY;               // kilograms; while the object is held, it may weigh more
    bool activateAgentOnCollision = false;
    float contactTime = 0;  // seconds of contact while blockNormalize is set
    bool _waitPushedTimer = false;
    double _pushedTime = 0;
    std::vector<Ref<Collider>> _disabledChildColliders;
    float _disabledChildCollidersTime = 0;
    bool _enableCollidersDelayed = false;
    RoutineHandle setKinematicRoutine, _getUpNonHumanoidAfterThrowRoutine, _levitationCoroutine;
    Tween rise;  // turns a character without a ragdoll upright

    mutable Ref<NetworkView> view;  // the result of ViewOf, kept since IsMine asks every frame
    // Moves the object on other devices instead of this class. Only vehicles have one.
    Ref<VehicleRemoteTransformInterpolator> vehicleMotion;
    Vector3 _netPosition, _netScale;
    Quaternion _netRotation;
    double _ignoreRemoteTransformUntil = 0;
    std::optional<bool> heldByOwner;  // `holded` as the controller has streamed it while its stream was ignored
    bool fallsWhenOwned = false;      // the body is only kinematic because another device controls the object
    bool stillAtOwner = false;        // the body is kinematic on the controller, too
    bool tiedAtOwner = false;         // ropes or rails are tied to the object on the controller; they exist only there
    double neededUntil = 0;           // real time until which a vehicle that is driven on this device needs the object
    bool neededAtOwner = false;       // the same on the controller
    std::string holdedBoneName;       // the limb whose position the controller streams
    Vector3 holdedBonePosition;       // zero: on the controller the character is on its feet
    // Seconds for which the character has been lying here but not on the controller, or the reverse.
    float liesOtherwise = 0;
};

}  // namespace game
