#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/CharacterController.h"
#include "modes/arena/SoccerBall.h"
#include "player/LocalPlayer.h"

// Pushes the ball when the local player runs into it. The ball is solid for the player's body, which would only stop at
// it.
namespace game {

namespace {

// Remembers how fast the player would walk if the ball were not in the way.
class FeetAtBall : public Component {
public:
    Vector3 Wish() const { return Time().Now() - at < 0.1 ? wish : Vector3(); }

    void OnControllerHit(const ControllerHit& hit) override {
        if (!hit.body || !hit.body->GetComponent<SoccerBall>() || Time().Delta() <= 0) return;
        wish = hit.moveDirection * (hit.moveLength / Time().Delta());
        at = Time().Now();
    }

private:
    Vector3 wish;
    double at = -1;
};

}  // namespace

Vector3 SoccerBall::VelocityOf(LocalPlayer& player, CharacterController* legs) {
    Vector3 fastest = player.Velocity();
    const auto consider = [&](Vector3 velocity) {
        if (velocity.SqrLength() > fastest.SqrLength()) fastest = velocity;
    };
    const Vector3 place = player.TargetTransform().Position();
    if (_lastLocalPlayerPushPosition) consider((place - *_lastLocalPlayerPushPosition) / Time().PhysicsStep());
    _lastLocalPlayerPushPosition = place;
    if (!legs) return fastest;
    consider(legs->Velocity());
    auto* feet = legs->GetComponent<FeetAtBall>();
    consider((feet ? *feet : legs->gameObject.AddComponent<FeetAtBall>()).Wish());
    return fastest;
}

void SoccerBall::FeelPlayer() {
    LocalPlayer* player = _useLocalPlayerProximityPush && _useContactPushAssist ? LocalPlayer::Instance() : nullptr;
    if (!player || !player->TargetTransform().gameObject.ActiveInHierarchy()) {
        _lastLocalPlayerPushPosition = {};
        return;
    }
    Transform& place = player->TargetTransform();
    const NetworkView* view = ViewOf(place.gameObject);
    if (IsNetworked() && (!view || !view->IsMine())) return;

    auto* legs = place.gameObject.GetComponentInChildren<CharacterController>();
    Vector3 middle = place.Position() + Vector3::Up;
    float radius = 0.45f, halfHeight = 1;
    if (legs && legs->Enabled()) {
        const Bounds bounds = legs->GetBounds();
        middle = bounds.center;
        radius = std::max({legs->Radius(), bounds.extents.x, bounds.extents.z, 0.1f});
        halfHeight = std::max({bounds.extents.y, legs->Height() / 2, 0.5f});
    }
    Toucher toucher;
    toucher.velocity = VelocityOf(*player, legs);
    if (std::abs(middle.y - Center().y) > halfHeight + _interactionRadius + 0.15f) return;
    Vector3 way = (Center() - middle).WithY(0);
    if (way.Length() > radius + _interactionRadius + _localPlayerPushExtraRadius) return;
    if (way.SqrLength() < 0.001f) way = place.Forward().WithY(0);
    if (way.SqrLength() < 0.001f) return;
    way = way.Normalized();
    toucher.hitPoint = Center() - way * _interactionRadius;
    toucher.contactVelocity = toucher.velocity - Velocity();
    toucher.center = middle;
    toucher.mass = std::max(_mass, 1.0f);
    toucher.airborne = legs ? !legs->IsGrounded() : toucher.velocity.y >= _minimumJumpContactVerticalSpeed;

    if (!IsAuthoritative() && Time().Now() < _nextClientInteractionRequestTime) return;
    const Vector3 change = ChangeBy(toucher);
    if (change.SqrLength() <= 0.0001f) return;
    IsAuthoritative() ? Apply(change) : Ask(change, toucher.hitPoint, *view);
}

}  // namespace game
