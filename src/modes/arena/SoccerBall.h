#pragma once

#include <map>
#include <vector>

#include "core/FixedViews.h"
#include "core/Hit.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeListener.h"
#include "modes/arena/RollingBall.h"
#include "online/session/Allowance.h"

namespace game {

class LocalPlayer;

// The ball of a soccer match. In a room one device moves it: the host's, until it passes the ball on because its player
// is away. The other devices follow its stream. When a player or object of another device touches the ball, that device
// asks the controller for the change, and moves its own copy a little ahead so that a kick is felt at once.
class SoccerBall : public RollingBall, public Hittable, public Streamed, public RealtimeListener {
public:
    int _sceneRealtimeViewId = FixedView::SoccerBall;  // id of the network view, if the scene gives it none

    // --- Following the controller. Rates are in parts a second. ---
    float _remoteLerpSpeed = 28;
    float _remoteSnapDistance = 4;  // metres; a copy that is farther off jumps to its place; 0: it never jumps
    float _maxRemoteExtrapolationSeconds = 0.35f;
    float _remoteVelocityPredictionWeight = 0.65f;
    float _networkResetIgnoreSeconds = 0.25f;
    int _targetRealtimeSerializationRate = 30, _targetRealtimeSendRate = 45;  // times a second, at least

    // --- Asking the controller for a change ---
    float _clientInteractionRequestInterval = 0.04f, _masterInteractionRequestInterval = 0.025f;
    float _clientProximityCheckInterval = 0.04f, _clientProximityCheckExtraRadius = 1.5f;
    float _maxNetworkInteractionDistance = 12;    // metres from the ball to the touch and to the toucher; 0: no limit
    float _networkContactSeparationDistance = 0;  // metres by which a touch moves the ball at once
    bool _broadcastClientInteractionPrediction = false;
    bool _useClientInteractionPrediction = true;
    float _clientPredictionVelocityMultiplier = 0.35f, _clientPredictionMaxVelocityChange = 2;
    float _clientPredictionSeparationDistance = 0;
    float _clientPredictionOffsetDecaySpeed = 18, _clientPredictionVelocityDecaySpeed = 22;

    // --- Other pushes ---
    bool _useLocalPlayerProximityPush = true;
    float _localPlayerPushExtraRadius = 0.2f;  // metres
    float _externalImpulseMultiplier = 0.35f;
    float _explosionForceMultiplier = 0.24f;
    float _minimumExplosionVelocityChange = 3, _maxExternalVelocityChange = 16;
    float _resetPhysicsHoldSeconds = 0.15f;

    bool CanScore() const;
    static bool IsNetworked();
    bool IsAuthoritative() const;  // this device moves the ball
    Player* AuthorityPlayer() const;

    void ResetBall(Vector3 position, Quaternion rotation, float scoreLockSeconds);  // on all devices
    void LockScoring(float seconds);
    bool IsInsideExplosionRadius(Vector3 origin, float radius) const;
    void ApplyExplosionForce(Vector3 origin, float radius, float force, float upwardModifier);
    void ApplyExternalImpulse(Vector3 direction, float strength, float upwardVelocityChange, bool respectMaxSpeed);
    void SetCollisionIgnored(Collider* collider, bool ignored);
    void SetCollisionsIgnored(const std::vector<Ref<Collider>>& colliders, bool ignored);
    // Passes the ball to another device, because the local player is about to be away.
    void TransferOwnershipFromLocalUnavailablePlayer() { TryTransferOwnershipFromUnavailableAuthority(true); }

    Kind HitKind() const override { return Kind::Ball; }
    void TakeHit(const Hit& hit) override;  // reacts only to blasts; other pushes come from physical contacts

    void Stream(NetworkStream& stream) override;

    void Wake() override;
    void PhysicsStep() override;
    void OnCollisionEnter(const Collision& collision) override { Touch(collision); }
    void OnCollisionStay(const Collision& collision) override { Touch(collision); }

    void OnJoinedRoom() override;
    void OnHostSwitched(Player&) override { TryTransferOwnershipFromUnavailableAuthority(false); }
    void OnPlayerProperties(Player&, const ValueTable& changed) override;
    void OnOwnershipPassed(NetworkView& passed, int previousOwner) override;

    static MethodTable Methods();

private:
    struct State {
        Vector3 position;
        Quaternion rotation;
        Vector3 velocity, angularVelocity;
    };

    NetworkView* View() const { return ViewOf(gameObject); }
    Vector3 Velocity() const override;
    bool IsHeld() const;
    void RaiseRates() const;
    void Touch(const Collision& collision);
    float ExplosionDistance(Vector3 origin) const;
    void TryTransferOwnershipFromUnavailableAuthority(bool force);

    // --- On the device that moves the ball (SoccerBall.cpp) ---
    void TakeOver();
    void RequestNetworkInteraction(Vector3 change, Vector3 hitPoint, int view, const CallInfo& info);
    void AskForExplosion(Vector3 origin, float radius, float force, float upwardModifier, const CallInfo& info);
    bool IsPlausible(Vector3 hitPoint, int view, int sender) const;
    bool IsInTurn(int sender);  // false if this player's last request was too short ago

    // --- On the other devices (SoccerBall.Copy.cpp) ---
    void Follow();
    State PredictedState() const;
    Vector3 AskedKick() const;  // change of velocity that this device has asked for and may not have seen yet
    void Ask(Vector3 change, Vector3 hitPoint, const NetworkView& by);
    void Predict(Vector3 change, Vector3 hitPoint);
    void PredictNetworkInteraction(Vector3 change, Vector3 hitPoint, int view, const CallInfo& info);
    void LookAround();
    void LetPass(Collider& collider);

    // --- Pushes by the local player (SoccerBall.Player.cpp) ---
    void FeelPlayer();
    void AskForKick(Toucher player, float reach, const NetworkView& view);
    float AnswerTime() const;  // seconds until this device sees what the controller has done at its request
    Vector3 VelocityOf(LocalPlayer& player, CharacterController* legs);

    State _network;
    double _lastReceivedNetworkTime = -INFINITY;  // server time
    bool _hasNetworkState = false;
    bool _follows = false;  // another device has moved the ball until now
    Vector3 _clientPredictionPositionOffset, _clientPredictionVelocityOffset;
    Vector3 _askedKick;
    double _askedKickUntil = 0;  // game time from which _askedKick no longer counts

    double _scoreLockedUntil = 0, _physicsResetLockedUntil = 0, _networkResetIgnoredUntil = 0;
    Pose _resetHold;
    double _nextClientInteractionRequestTime = 0, _nextClientProximityCheckTime = 0;
    std::optional<Vector3> _previousClientProximityCheckPosition, _lastLocalPlayerPushPosition;
    std::map<int, double> _nextNetworkInteractionAllowedByActor;
    Allowance blasts{2, 4};                       // for each player: enough for a launcher and a few barrels
    std::vector<Ref<Collider>> ignoredColliders;  // vehicles and bodies that pass through this copy
};

}  // namespace game
