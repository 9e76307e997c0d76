#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/base/Clock.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/CharacterController.h"
#include "modes/arena/SoccerBall.h"
#include "online/session/PropertiesKeys.h"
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
        if (!IsNetworked()) velocity *= Time().Scale();  // slow motion slows the player only in a room
        if (velocity.SqrLength() > fastest.SqrLength()) fastest = velocity;
    };
    const Vector3 place = player.TargetTransform().Position();
    // Every few steps this speed is too high, because the player moves in frames and not in physics steps. A guest's
    // kick depends on the highest speed, so it must not count there.
    if (_lastLocalPlayerPushPosition && (IsAuthoritative() || !legs))
        consider((place - *_lastLocalPlayerPushPosition) / Time().PhysicsStep());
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
    const float reach = radius + _interactionRadius + _localPlayerPushExtraRadius;
    if (IsAuthoritative() && way.Length() > reach) return;
    if (way.SqrLength() < 0.001f) way = place.Forward().WithY(0);
    if (way.SqrLength() < 0.001f) return;
    way = way.Normalized();
    toucher.hitPoint = Center() - way * _interactionRadius;
    toucher.contactVelocity = toucher.velocity - Velocity();
    toucher.center = middle;
    toucher.mass = std::max(_mass, 1.0f);
    toucher.airborne = legs ? !legs->IsGrounded() : toucher.velocity.y >= _minimumJumpContactVerticalSpeed;

    if (!IsAuthoritative()) return AskForKick(toucher, reach, *view);
    if (const Vector3 change = ChangeBy(toucher); change.SqrLength() > 0.0001f) Apply(change);
}

float SoccerBall::AnswerTime() const {
    const double trips =
        double(Realtime().RoundTripTime()) + AuthorityPlayer()->Get<int>(TarnwickOnline::PropertiesKeys::PlayerPing);
    return float(std::clamp(trips / 1000, 0.0, 1.0));
}

// The controller pushes the ball in each physics step until the ball has left its player's foot. On other devices the
// ball stays at the foot until the controller has answered, so a request for each step would make the kick harder the
// slower the line is. This works out the whole kick instead, and asks for the part that was not asked for yet: more
// speed if the player still speeds up, or a hop if he jumps.
void SoccerBall::AskForKick(Toucher player, float reach, const NetworkView& view) {
    const double now = Time().Now();
    if (now < _nextClientInteractionRequestTime) return;
    const float step = Time().PhysicsStep(), answer = AnswerTime();
    const Vector3 seen = _network.velocity;
    const auto isInReach = [&] { return Vector3::Distance(Center().WithY(0), player.center.WithY(0)) <= reach; };
    const auto run = [&] {
        player.contactVelocity = player.velocity - _network.velocity;
        player.center += player.contactVelocity * step;
    };
    // The copy stops a player who kicks it until the answer comes, so that he runs farther behind the ball than on a
    // quick line. If he jumps after it within a second, he reaches it as if he had not been stopped.
    const float stopped = player.airborne && now < _askedKickUntil + 1 ? answer : 0;
    for (float time = 0; time < stopped && !isInReach(); time += step) player.center += player.velocity * step;
    // Asks a little early, so that the ball flies when the player touches it. A player can't stop within this time.
    const float early = std::min(answer, 0.08f);
    for (float time = 0; !isInReach(); time += step) {
        if (time >= early) return;
        run();
    }
    constexpr int mostSteps = 50;
    for (int i = 0; i < mostSteps && isInReach(); ++i) {
        _network.velocity += ChangeBy(player);
        run();
    }
    const Vector3 kick = std::exchange(_network.velocity, seen) - seen;

    const Vector3 asked = AskedKick(), way = kick.WithY(0).Normalized();
    const float faster = Vector3::Dot(kick, way) - std::max(Vector3::Dot(asked, way), 0.0f);
    const bool brakes = Vector3::Dot(way, Center() - player.hitPoint) <= 0;  // the ball already leaves the player fast
    const float higher = kick.y - std::max(asked.y, seen.y);
    const Vector3 lacking = way * (brakes ? 0 : std::max(faster, 0.0f)) + Vector3::Up * std::max(higher, 0.0f);
    constexpr float leastChange = 0.2f;
    if (lacking.Length() < leastChange) return;
    Ask(lacking, player.hitPoint, view);
}

}  // namespace game
