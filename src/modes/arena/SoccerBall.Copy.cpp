#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsWorld.h"
#include "modes/arena/SoccerBall.h"
#include "player/LocalPlayer.h"

// The ball on devices that don't move it.
namespace game {

static Vector3 Decayed(Vector3 offset, float rate) {
    if (offset.SqrLength() < 0.0001f) return {};
    return rate > 0 ? offset * std::exp(-rate * Time().PhysicsStep()) : offset;
}

// Estimates the ball's present state from the last one received and its age.
SoccerBall::State SoccerBall::PredictedState() const {
    State state = _network;
    double age = std::isfinite(_lastReceivedNetworkTime) ? Realtime().ServerTime() - _lastReceivedNetworkTime : 0;
    age = std::max(age, 0.0);
    if (_maxRemoteExtrapolationSeconds > 0) age = std::min(age, double(_maxRemoteExtrapolationSeconds));
    const float ahead = float(age) * _remoteVelocityPredictionWeight;
    state.position += state.velocity * ahead;
    if (ahead > 0 && state.angularVelocity.SqrLength() > 0.0001f)
        state.rotation = Quaternion::AngleAxis(state.angularVelocity.Length() * ahead * RadiansToDegrees,
                                               state.angularVelocity.Normalized()) *
                         state.rotation;
    return state;
}

void SoccerBall::Follow() {
    _follows = true;
    body->SetKinematic(true);
    if (!_hasNetworkState) {  // a ball at rest is not streamed
        _network = {body->Position(), body->Rotation(), {}, {}};
        return FeelPlayer();
    }
    const float step = Time().PhysicsStep();
    const State seen = PredictedState();
    const Vector3 velocity = _network.velocity + _clientPredictionVelocityOffset;
    const Vector3 target = seen.position + _clientPredictionPositionOffset, place = body->Position();
    const float part = 1 - std::exp(-step * (0.35f * velocity.Length() + _remoteLerpSpeed));
    if (_remoteSnapDistance > 0 && Vector3::Distance(place, target) > _remoteSnapDistance) {
        _clientPredictionPositionOffset = _clientPredictionVelocityOffset = {};
        transform.SetPosition(target);
    } else {
        const Vector3 base = place + velocity * (step * _remoteVelocityPredictionWeight);
        body->MoveTo(Vector3::Lerp(base, target, part));
    }
    body->TurnTo(Quaternion::Slerp(body->Rotation(), seen.rotation, part));
    _clientPredictionPositionOffset = Decayed(_clientPredictionPositionOffset, _clientPredictionOffsetDecaySpeed);
    _clientPredictionVelocityOffset = Decayed(_clientPredictionVelocityOffset, _clientPredictionVelocityDecaySpeed);
    FeelPlayer();
    LookAround();
}

// --- Touching it ---

Vector3 SoccerBall::AskedKick() const { return Time().Now() < _askedKickUntil ? _askedKick : Vector3(); }

void SoccerBall::Ask(Vector3 change, Vector3 hitPoint, const NetworkView& by) {
    const double now = Time().Now();
    _nextClientInteractionRequestTime = now + _clientInteractionRequestInterval;
    _askedKick = AskedKick() + change;
    _askedKickUntil = now + 2 * AnswerTime() + 0.05;  // long enough if a message is lost and sent again
    View()->Call(&SoccerBall::RequestNetworkInteraction, Target(*AuthorityPlayer()), change, hitPoint, by.Id());
    if (_broadcastClientInteractionPrediction)
        View()->Call(&SoccerBall::PredictNetworkInteraction, Target::Others, change, hitPoint, by.Id());
    Predict(change, hitPoint);
}

void SoccerBall::PredictNetworkInteraction(Vector3 change, Vector3 hitPoint, int view, const CallInfo& info) {
    if (_broadcastClientInteractionPrediction && !IsHeld() && IsPlausible(hitPoint, view, info.sender))
        Predict(change, hitPoint);
}

void SoccerBall::Predict(Vector3 change, Vector3 hitPoint) {
    constexpr float nothing = 0.001f;
    if (!_useClientInteractionPrediction || IsAuthoritative() || change.SqrLength() <= 0.0001f) return;
    if (_maxNetworkInteractionVelocityChange > 0)
        change = Vector3::ClampLength(change, _maxNetworkInteractionVelocityChange);
    change *= _clientPredictionVelocityMultiplier;
    if (_clientPredictionMaxVelocityChange > 0)
        change = Vector3::ClampLength(change, _clientPredictionMaxVelocityChange);
    Vector3 way = Center() - hitPoint;
    if (way.SqrLength() < nothing) way = change;
    if (way.SqrLength() < nothing) way = Vector3::Up;
    const Vector3 apart = way.Normalized() * _clientPredictionSeparationDistance;
    _clientPredictionPositionOffset += apart + change * Time().PhysicsStep();
    _clientPredictionVelocityOffset += change;
    _hasNetworkState = true;
    if (_clientPredictionSeparationDistance > 0) transform.SetPosition(body->Position() + apart);
}

// Lets the whole body of this collider pass through the copy, which is moved by the network and can't be pushed: a car
// would stop at it like at a wall.
void SoccerBall::LetPass(Collider& collider) {
    const Body* other = collider.GetBody();
    if (!other || other->IsKinematic() || std::ranges::count(ignoredColliders, Ref<Collider>(collider))) return;
    for (Collider* part : other->GetComponentsInChildren<Collider>()) {
        if (part->GetBody() != other) continue;
        ignoredColliders.emplace_back(part);
        SetCollisionIgnored(part, true);
    }
}

// Looks for objects of this device near the ball and asks for their push. Checks the whole way since the last look, so
// that nothing fast is missed.
void SoccerBall::LookAround() {
    const double now = Time().Now();
    if (now < _nextClientInteractionRequestTime || now < _nextClientProximityCheckTime) return;
    _nextClientProximityCheckTime = now + _clientProximityCheckInterval;
    const Vector3 to = Center(), from = _previousClientProximityCheckPosition.value_or(to);
    _previousClientProximityCheckPosition = to;
    const float reach = _interactionRadius + _clientProximityCheckExtraRadius;
    constexpr size_t most = 64;
    for (Collider* found : Physics().OverlapCapsule(from, to, reach, QueryLayers, Triggers::Ignore, most)) {
        const NetworkView* view = ViewOf(found->gameObject);
        if (!view || view == View() || !view->IsMine() || !IsInteractive(*found)) continue;
        if (LocalPlayer::Is(*found)) continue;  // FeelPlayer asks for the player's kicks
        LetPass(*found);
        const Vector3 middle = found->GetBounds().center, way = to - from;
        const float along = way.SqrLength() > 0 ? Math::Clamp01(Vector3::Dot(middle - from, way) / way.SqrLength()) : 0;
        const Vector3 hitPoint = found->ClosestPoint(from + way * along);
        const Toucher toucher = DescribeToucher(*found, hitPoint);
        // No push for a ball that leaves a car, or will do so once the controller has answered.
        const Vector3 leaves = _network.velocity + AskedKick() - toucher.velocity;
        if (Vector3::Dot(leaves, Center() - toucher.center) > 0) continue;
        const Vector3 change = ChangeBy(toucher);
        if (change.SqrLength() > 0.0001f) return Ask(change, hitPoint, *view);
    }
}

}  // namespace game
