#include "modes/arena/SoccerBall.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/TransferOwnershipManager.h"

namespace game {

namespace {
constexpr float negligible = 0.0001f;  // squared length of a change
}

MethodTable SoccerBall::Methods() {
    return Component::Methods().With(
        {{"RequestNetworkInteraction", &SoccerBall::RequestNetworkInteraction, Caller::Anybody},
         {"PredictNetworkInteraction", &SoccerBall::PredictNetworkInteraction, Caller::Anybody},
         {"RPC_ApplyExplosionForce", &SoccerBall::AskForExplosion, Caller::Anybody}});
}

void SoccerBall::Wake() {
    RollingBall::Wake();
    _network = {transform.Position(), transform.Rotation(), {}, {}};
    RaiseRates();
    NetworkView* view = GetComponent<NetworkView>();
    if (!view) return;
    if (!view->Id() && _sceneRealtimeViewId > 0) view->SetId(_sceneRealtimeViewId);
    if (std::ranges::find(view->observed, static_cast<Streamed*>(this)) == view->observed.end())
        view->observed.emplace_back(static_cast<Streamed*>(this));
}

void SoccerBall::RaiseRates() const {
    RealtimeClient& client = Realtime();
    client.streamRate = std::max({client.streamRate, _targetRealtimeSerializationRate, 1});
    client.sendRate = std::max({client.sendRate, _targetRealtimeSendRate, client.streamRate});
}

// --- The device that moves the ball ---

bool SoccerBall::IsNetworked() { return Realtime().InRoom(); }

bool SoccerBall::IsAuthoritative() const {
    const NetworkView* view = View();
    return !IsNetworked() || !view || view->IsMine();
}

Player* SoccerBall::AuthorityPlayer() const {
    const Room* room = Realtime().CurrentRoom();
    const NetworkView* view = View();
    if (!room) return nullptr;
    Player* controller = view ? room->Find(view->Controller()) : nullptr;
    return controller ? controller : &room->Host();
}

void SoccerBall::OnJoinedRoom() {
    RaiseRates();
    TryTransferOwnershipFromUnavailableAuthority(false);
}

void SoccerBall::OnPlayerProperties(Player&, const ValueTable& changed) {
    if (changed.Has("IsWatchingAd") || changed.Has("IsSuspended")) TryTransferOwnershipFromUnavailableAuthority(false);
}

void SoccerBall::OnOwnershipPassed(NetworkView& passed, int) {
    if (&passed != View()) return;
    _hasNetworkState = false;
    _clientPredictionPositionOffset = _clientPredictionVelocityOffset = _askedKick = {};
    _nextClientInteractionRequestTime = 0;
    if (auto* manager = TransferOwnershipManager::Instance(); manager && passed.IsMine())
        manager->RegisterTrackedView(&passed);
    TryTransferOwnershipFromUnavailableAuthority(false);
}

void SoccerBall::TryTransferOwnershipFromUnavailableAuthority(bool force) {
    if (!IsNetworked() || !View() || !View()->IsMine()) return;
    const Player& me = Realtime().Me();
    if (!force && TransferOwnershipManager::IsPlayerAvailableForOwnership(&me)) return;
    if (const Player* next = TransferOwnershipManager::FindFallbackPlayer(me.Number())) View()->PassTo(*next);
}

// --- Moving the ball ---

Vector3 SoccerBall::Velocity() const { return _follows ? _network.velocity : RollingBall::Velocity(); }

bool SoccerBall::IsHeld() const { return Time().Now() < _physicsResetLockedUntil; }

void SoccerBall::PhysicsStep() {
    if (IsHeld()) {
        transform.SetPose(_resetHold.position, _resetHold.rotation);
        body->SetVelocity({});
        body->SetAngularVelocity({});
        _network = {_resetHold.position, _resetHold.rotation, {}, {}};
        return;
    }
    if (!IsAuthoritative()) return Follow();
    if (_follows) TakeOver();
    FeelPlayer();
    Roll();
    CapSpeed();
}

// Continues with the velocity that the ball had on the previous device.
void SoccerBall::TakeOver() {
    _follows = _hasNetworkState = false;
    body->SetKinematic(false);
    body->SetVelocity(_network.velocity);
    body->SetAngularVelocity(_network.angularVelocity);
    for (const auto& collider : std::exchange(ignoredColliders, {})) SetCollisionIgnored(collider.Get(), false);
}

void SoccerBall::Stream(NetworkStream& stream) {
    State state{body->Position(), body->Rotation(), body->Velocity(), body->AngularVelocity()};
    stream.Sync(state.position);
    stream.Sync(state.rotation);
    stream.Sync(state.velocity);
    stream.Sync(state.angularVelocity);
    if (stream.IsWriting() || stream.SentTime() <= _lastReceivedNetworkTime) return;
    _lastReceivedNetworkTime = stream.SentTime();
    // States that were sent before the sender heard of the reset are replaced by the reset position.
    const bool isOld = Time().Now() < _networkResetIgnoredUntil;
    _network = isOld ? State{_resetHold.position, _resetHold.rotation, {}, {}} : state;
    _hasNetworkState = !isOld;
}

void SoccerBall::Touch(const Collision& collision) {
    if (IsHeld() || !collision.collider || IsBuildingPreview(*collision.collider)) return;
    const NetworkView* other = ViewOf(collision.collider->gameObject);
    if (IsAuthoritative()) {
        WatchGround(collision);
        // Touches by objects of other devices are reported by those devices.
        if (!IsNetworked() || !other || (other != View() && (!other->Owner() || other->IsMine())))
            AnswerContact(collision);
    } else if (other && other->IsMine() && Time().Now() >= _nextClientInteractionRequestTime) {
        const Vector3 hitPoint = collision.contacts.empty() ? Center() : collision.contacts.front().point;
        if (const Vector3 change = ChangeBy(collision); change.SqrLength() > negligible) Ask(change, hitPoint, *other);
    }
}

// --- Requests of other devices ---

bool SoccerBall::IsPlausible(Vector3 hitPoint, int id, int sender) const {
    const NetworkView* view = Realtime().FindView(id);
    if (!view || view->Controller() != sender) return false;
    if (_maxNetworkInteractionDistance <= 0) return true;
    const float moves =
        std::max(_network.velocity.Length(), body->Velocity().Length()) * _maxRemoteExtrapolationSeconds;
    const float farthest = _maxNetworkInteractionDistance + _clientProximityCheckExtraRadius + moves;
    // The hit point is only the sender's claim: the object that touches the ball must really be near it, with at least
    // one of its colliders.
    if (Vector3::Distance(hitPoint, Center()) > farthest) return false;
    if (Vector3::Distance(view->transform.Position(), Center()) <= farthest) return true;
    return std::ranges::any_of(view->GetComponentsInChildren<Collider>(), [&](const Collider* part) {
        return Vector3::Distance(part->ClosestPoint(Center()), Center()) <= farthest;
    });
}

bool SoccerBall::IsInTurn(int sender) {
    double& next = _nextNetworkInteractionAllowedByActor[sender];
    if (Time().Now() < next) return false;
    next = Time().Now() + _masterInteractionRequestInterval;
    return true;
}

void SoccerBall::RequestNetworkInteraction(Vector3 change, Vector3 hitPoint, int view, const CallInfo& info) {
    if (!IsAuthoritative() || IsHeld() || change.SqrLength() <= negligible ||
        !IsPlausible(hitPoint, view, info.sender) || !IsInTurn(info.sender))
        return;
    if (_maxNetworkInteractionVelocityChange > 0)
        change = Vector3::ClampLength(change, _maxNetworkInteractionVelocityChange);
    if (_networkContactSeparationDistance > 0)
        transform.SetPosition(body->Position() + change.Normalized() * _networkContactSeparationDistance);
    Apply(change);
}

// --- Blasts and impulses ---

float SoccerBall::ExplosionDistance(Vector3 origin) const {
    float nearest = INFINITY;
    for (const auto* collider : GetComponentsInChildren<Collider>())
        if (collider->Enabled() && !collider->IsTrigger())
            nearest = std::min(nearest, Vector3::Distance(origin, collider->ClosestPoint(origin)));
    return nearest < INFINITY ? nearest : Vector3::Distance(origin, Center());
}

bool SoccerBall::IsInsideExplosionRadius(Vector3 origin, float radius) const {
    return radius > 0 && ExplosionDistance(origin) <= radius;
}

// Each device has its own copy of a bomb; only the blast on the device that counts the hit moves the ball.
void SoccerBall::TakeHit(const Hit& hit) {
    const Shockwave* blast = hit.blast;
    if (blast && hit.CountsHere(gameObject) && IsInsideExplosionRadius(blast->center, blast->radius))
        ApplyExplosionForce(blast->center, blast->radius, blast->force, blast->lift);
}

// Requests are limited, since this device can't check whether there was a blast.
void SoccerBall::AskForExplosion(Vector3 origin, float radius, float force, float upwardModifier,
                                 const CallInfo& info) {
    if (IsAuthoritative() && IsInsideExplosionRadius(origin, radius) && blasts.Take(info.sender))
        ApplyExplosionForce(origin, radius, force, upwardModifier);
}

void SoccerBall::ApplyExplosionForce(Vector3 origin, float radius, float force, float upwardModifier) {
    if (!IsAuthoritative()) {
        View()->Call(&SoccerBall::AskForExplosion, Target(*AuthorityPlayer()), origin, radius, force, upwardModifier);
        return;
    }
    if (force <= 0 || IsHeld() || !IsInsideExplosionRadius(origin, radius)) return;
    const float falloff = 1 - Math::Clamp01(ExplosionDistance(origin) / radius);
    if (falloff <= 0) return;
    const float strength =
        std::min(std::max(falloff * _explosionForceMultiplier * force, _minimumExplosionVelocityChange),
                 _maxExternalVelocityChange);
    const Vector3 way = Center() - origin;
    const Vector3 away = way.Length() < 0.001f ? Vector3::Up : way.Normalized();
    Apply((away + Vector3::Up * upwardModifier).Normalized() * strength);
}

void SoccerBall::ApplyExternalImpulse(Vector3 direction, float strength, float upwardVelocityChange,
                                      bool respectMaxSpeed) {
    if (!IsAuthoritative() || IsHeld() || strength <= 0 || direction.SqrLength() < 0.001f) return;
    const float along = std::min(_externalImpulseMultiplier * strength, _maxExternalVelocityChange);
    const float up = Math::Clamp(upwardVelocityChange, 0, _maxExternalVelocityChange);
    const Vector3 velocity = body->Velocity() + direction.Normalized() * along + Vector3::Up * up;
    body->SetVelocity(velocity);
    if (respectMaxSpeed) CapSpeed();
}

void SoccerBall::SetCollisionIgnored(Collider* collider, bool ignored) {
    if (!collider) return;
    for (Collider* own : GetComponentsInChildren<Collider>(true))
        if (own != collider) Physics().IgnoreCollision(*own, *collider, ignored);
}

void SoccerBall::SetCollisionsIgnored(const std::vector<Ref<Collider>>& colliders, bool ignored) {
    for (const auto& collider : colliders) SetCollisionIgnored(collider.Get(), ignored);
}

// --- Back to the centre ---

bool SoccerBall::CanScore() const { return Time().Now() >= _scoreLockedUntil; }

void SoccerBall::LockScoring(float seconds) { _scoreLockedUntil = Time().Now() + seconds; }

void SoccerBall::ResetBall(Vector3 position, Quaternion rotation, float scoreLockSeconds) {
    const double now = Time().Now();
    _resetHold = {position, rotation};
    _network = {position, rotation, {}, {}};
    transform.SetPose(position, rotation);
    body->SetVelocity({});
    body->SetAngularVelocity({});
    _physicsResetLockedUntil = now + _resetPhysicsHoldSeconds;
    _networkResetIgnoredUntil = now + std::max(_resetPhysicsHoldSeconds, _networkResetIgnoreSeconds);
    LockScoring(scoreLockSeconds);
    ResetContacts(_physicsResetLockedUntil);
    _hasNetworkState = false;
    _lastReceivedNetworkTime = -INFINITY;
    _clientPredictionPositionOffset = _clientPredictionVelocityOffset = _askedKick = {};
    _previousClientProximityCheckPosition = _lastLocalPlayerPushPosition = {};
    _nextNetworkInteractionAllowedByActor.clear();
    _nextClientInteractionRequestTime = _nextClientProximityCheckTime = 0;
    body->Sleep();
}

}  // namespace game
