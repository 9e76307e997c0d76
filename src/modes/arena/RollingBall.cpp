#include "modes/arena/RollingBall.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Clock.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"

namespace game {

namespace {

constexpr float nothing = 0.001f;  // vectors whose squared length is below this have no usable direction

Vector3 Level(Vector3 v) { return v.WithY(0); }

// Part of the velocity that points this way, 0 to 1.
float Alignment(Vector3 way, Vector3 velocity) {
    return velocity.SqrLength() > nothing ? Math::Clamp01(Vector3::Dot(way, velocity.Normalized())) : 0;
}

bool IsGroundContact(const Collision& collision) {
    return std::ranges::any_of(collision.contacts, [](const ContactPoint& each) { return each.normal.y > 0.55f; });
}

}  // namespace

void RollingBall::Wake() {
    body = GetComponent<Body>();
    body->SetMass(_mass);
    body->SetDrag(_drag);
    body->SetAngularDrag(_angularDrag);
    body->SetMaxAngularSpeed(_maxAngularSpeed);
    body->SetInterpolated(true);
    body->SetContinuous(true);
    auto material = std::make_shared<PhysicsMaterial>();
    material->name = "Soccer Ball Runtime Physics";
    material->bounciness = _bounciness;
    material->dynamicFriction = _dynamicFriction;
    material->staticFriction = _staticFriction;
    material->frictionCombine = PhysicsMaterial::Combine::Maximum;
    material->bounceCombine = PhysicsMaterial::Combine::Minimum;
    std::optional<Bounds> whole;
    for (Collider* collider : GetComponentsInChildren<Collider>()) {
        if (collider->IsTrigger()) continue;
        collider->SetMaterial(material);
        if (!whole) whole = collider->GetBounds();
        whole->Encapsulate(collider->GetBounds());
    }
    if (whole) _interactionRadius = std::max({whole->extents.x, whole->extents.y, whole->extents.z, 0.1f});
}

bool RollingBall::WasJustPushed() const { return Time().Now() - _lastInflatablePushTime <= _postPushInertiaSeconds; }

bool RollingBall::IsGrounded() const { return Time().Now() <= _groundedUntil; }

void RollingBall::WasPushed() {
    _lastInflatablePushTime = Time().Now();
    _rampAssistRequiresRearm = false;
    body->WakeUp();
    CapSpeed();
}

void RollingBall::CapSpeed() { body->SetVelocity(Vector3::ClampLength(body->Velocity(), _maxSpeed)); }

void RollingBall::Apply(Vector3 change) {
    body->SetVelocity(body->Velocity() + change);
    WasPushed();
}

void RollingBall::ResetContacts(double mayHopFrom) {
    _groundedUntil = _lastGroundContactTime = _lastInflatablePushTime = -INFINITY;
    _rampContactUntil = _rampAssistUntil = -INFINITY;
    _groundSurface = {};
    _groundNormal = Vector3::Up;
    _groundRollingResistanceMultiplier = _defaultFloorRollingResistanceMultiplier;
    _groundSlopeGravityMultiplier = 1;
    _rampAssistRequiresRearm = false;
    _nextHopAllowedTime = _nextJumpContactHopAllowedTime = mayHopFrom;
    _lastColliderPositions.clear();
}

// --- Pushes ---

// Factor by which the toucher's mass strengthens a push: 1 if it is as heavy as the ball, nearly 2 for a car.
float RollingBall::MassFactor(float mass) const {
    const float ratio = Math::Clamp(std::max(mass, 0.01f) / std::max(_mass, 0.01f), 0.5f, 4);
    return 1 + Math::Clamp01(_pushMassInfluence) * (ratio - 1);
}

float RollingBall::HeightOfHit(Vector3 hitPoint) const {
    return Math::Clamp((hitPoint.y - Center().y) / std::max(_interactionRadius, 0.01f), -1, 1);
}

std::optional<RollingBall::Aim> RollingBall::AimOfPush(const Toucher& toucher) const {
    const Vector3 own = Level(toucher.velocity), contact = Level(toucher.contactVelocity);
    Vector3 way = Level(Center() - toucher.center);
    if (way.SqrLength() < nothing) way = Level(Center() - toucher.hitPoint);
    if (way.SqrLength() < nothing) way = own;
    if (way.SqrLength() < nothing) return {};
    way = way.Normalized();
    constexpr float away = 0.01f;
    const float ownPart = Alignment(way, own), contactPart = Alignment(way, contact);
    const float part = std::max(ownPart, contactPart);
    if (part <= away) return {};
    float speed = ownPart > away ? own.Length() : 0;
    if (contactPart > away) speed = std::max(speed, contact.Length());
    if (speed < _minimumInflatablePushSpeed) return {};
    const float step = Time().PhysicsStep(), mass = MassFactor(toucher.mass);
    const float surface = toucher.surface ? toucher.surface->ContactPushMultiplier() : 1;
    float target = (0.45f + 0.55f * part) * mass * surface *
                   std::max(_minimumInflatablePushSpeed, speed * _inflatablePushMultiplier);
    if (_inflatableSeparationDistance > 0)
        target += std::min(_inflatableSeparationDistance / std::max(step, 0.001f), 0.12f * _maxSpeed);
    target = std::min(target, _maxSpeed);
    const float change =
        std::min(_maxInflatablePushVelocityChange, surface * std::max(mass, 0.1f) * _continuousPushAcceleration * step);
    if (target <= 0.001f || change <= 0.001f) return {};
    return Aim{way * target, change};
}

Vector3 RollingBall::PushBy(const Toucher& toucher) const {
    if (!_useContactPushAssist) return {};
    if (_useInflatablePush) {
        const auto aim = AimOfPush(toucher);
        return aim ? Vector3::ClampLength(aim->velocity - Level(Velocity()), aim->change) : Vector3();
    }
    const Vector3 contact = Level(toucher.contactVelocity);
    const float speed = contact.Length();
    if (speed < _minimumPushSpeed) return {};
    Vector3 way = Level(Center() - toucher.hitPoint);
    if (way.SqrLength() < nothing) way = contact;
    way = way.Normalized();
    const float straight = std::abs(Vector3::Dot(way, contact.Normalized()));
    const float surface = toucher.surface ? toucher.surface->ContactPushMultiplier() : 1;
    const float strength = surface * (1 + Math::Clamp01(_pushAngleInfluence) * (straight - 1)) *
                           MassFactor(toucher.mass) * speed * _pushAssistMultiplier;
    return way * std::min(_maxPushVelocityChange, strength);
}

// --- Hops ---

Vector3 RollingBall::JumpHopBy(const Toucher& toucher) {
    const double now = Time().Now();
    if (!_useJumpContactHop || now < _nextJumpContactHopAllowedTime) return {};
    const float along = Level(toucher.velocity).Length();
    const float rise = toucher.velocity.y - std::max(Velocity().y, 0.0f);
    // A player who flies fast into the upper part of the ball takes it along, even if he is already coming down.
    const bool lifts = toucher.airborne && HeightOfHit(toucher.hitPoint) >= _aerialContactMinNormalizedHitHeight &&
                       along >= _minimumJumpContactHorizontalSpeed;
    if (!lifts && rise < _minimumJumpContactVerticalSpeed) return {};
    const float surface = toucher.surface ? toucher.surface->ContactHopMultiplier() : 1;
    const float strength =
        surface * (_jumpContactHopVelocityChange + std::max(rise, 0.0f) * _jumpContactHopSpeedMultiplier +
                   along * _jumpContactHorizontalSpeedMultiplier + (lifts ? _aerialContactLiftVelocityChange : 0));
    _nextJumpContactHopAllowedTime = now + _jumpContactHopCooldownSeconds;
    _nextHopAllowedTime = now + _hopCooldownSeconds;
    return Vector3::Up * std::min(strength, _maxJumpContactHopVelocityChange);
}

Vector3 RollingBall::HopBy(const Toucher& toucher, bool isGround) {
    if (!_useContactHop) return {};
    if (const Vector3 hop = JumpHopBy(toucher); hop.Length() > 0.01f) return hop;
    const double now = Time().Now();
    if (isGround || now < _nextHopAllowedTime) return {};
    const float along = Level(toucher.contactVelocity).Length();
    if (std::max(along, std::abs(toucher.contactVelocity.y)) < _minimumHopContactSpeed) return {};
    _nextHopAllowedTime = now + _hopCooldownSeconds;
    if (!toucher.airborne && HeightOfHit(toucher.hitPoint) > _groundContactMaxNormalizedHitHeight) return {};
    const float surface = toucher.surface ? toucher.surface->ContactHopMultiplier() : 1;
    const float strength =
        (toucher.airborne ? 1 : _groundContactHopMultiplier) * surface *
        (_contactHopVelocityChange + along * _contactHopSpeedMultiplier + toucher.mass * _contactHopMassMultiplier);
    return Vector3::Up *
           std::min(strength, toucher.airborne ? _maxContactHopVelocityChange : _maxGroundContactHopVelocityChange);
}

Vector3 RollingBall::BounceOff(const Toucher& toucher) const {
    if (_networkContactBounceMultiplier <= 0 && _networkContactSeparationVelocity <= 0) return {};
    const Vector3 against = Velocity() - toucher.velocity;
    Vector3 way = Center() - toucher.hitPoint;
    if (way.SqrLength() < nothing) way = -against;
    if (way.SqrLength() < nothing) return {};
    way = way.Normalized();
    const float speed = -Vector3::Dot(way, against);
    if (speed < _minimumNetworkBounceSpeed) return {};
    return way * (_networkContactSeparationVelocity + speed * _networkContactBounceMultiplier);
}

static Vector3 Capped(Vector3 change, float most) { return most > 0 ? Vector3::ClampLength(change, most) : change; }

Vector3 RollingBall::ChangeBy(const Toucher& toucher) {
    return Capped(PushBy(toucher) + JumpHopBy(toucher) + BounceOff(toucher), _maxNetworkInteractionVelocityChange);
}

Vector3 RollingBall::ChangeBy(const Collision& collision) {
    const Toucher toucher = DescribeToucher(collision);
    Vector3 change = BounceOff(toucher);
    if (collision.body || IsInteractive(*collision.collider))
        change += PushBy(toucher) + HopBy(toucher, IsGroundContact(collision));
    return Capped(change, _maxNetworkInteractionVelocityChange);
}

// --- Contacts ---

void RollingBall::AnswerContact(const Collision& collision) {
    BounceOffWall(collision, collision.collider->GetComponentInParent<SoccerSurface>());
    if (!collision.body && !IsInteractive(*collision.collider)) return;
    const Toucher toucher = DescribeToucher(collision);
    if (const Vector3 push = PushBy(toucher); push.Length() > 0.01f) Apply(push);
    if (const Vector3 hop = HopBy(toucher, IsGroundContact(collision)); hop.Length() > 0.01f) {
        body->SetVelocity(body->Velocity() + hop);
        _rampAssistRequiresRearm = false;
    }
}

// Computes the bounce from the velocity before the contact, since the physics has already stopped the ball.
void RollingBall::BounceOffWall(const Collision& collision, const SoccerSurface* surface) {
    if (collision.contacts.empty()) return;
    const bool isWall = surface ? surface->_surfaceType == SoccerSurface::SurfaceType::Wall
                                : !collision.body && !IsInteractive(*collision.collider) && !IsGroundContact(collision);
    if (!isWall) return;
    const Vector3 normal = collision.contacts.front().normal;
    const Vector3 came = -collision.relativeVelocity;
    const float into = Vector3::Dot(normal, came);
    if (into >= -0.05f) return;
    const float bounciness = surface ? surface->Bounciness() : _defaultWallBounciness;
    const float damping = surface ? surface->DynamicFriction() : _defaultWallTangentialDamping;
    body->SetVelocity((came - normal * into) * (1 - Math::Clamp01(damping)) - normal * (into * bounciness));
    CapSpeed();
}

void RollingBall::WatchGround(const Collision& collision) {
    const auto ground =
        std::ranges::find_if(collision.contacts, [](const ContactPoint& each) { return each.normal.y > 0.45f; });
    if (ground == collision.contacts.end()) return;
    const auto* surface = collision.collider->GetComponentInParent<SoccerSurface>();
    _lastGroundContactTime = Time().Now();
    _groundedUntil = _lastGroundContactTime + _groundedGraceSeconds;
    _groundNormal = ground->normal.Normalized();
    _groundSurface = surface ? Ref<SoccerSurface>(const_cast<SoccerSurface&>(*surface)) : Ref<SoccerSurface>();
    _groundRollingResistanceMultiplier =
        surface ? surface->RollingResistanceMultiplier() : _defaultFloorRollingResistanceMultiplier;
    _groundSlopeGravityMultiplier = surface ? surface->SlopeGravityMultiplier() : 1;
    WatchRamp();
}

// --- Rolling out ---

void RollingBall::Roll() {
    if (body->IsSleeping()) return;
    const float step = Time().PhysicsStep();
    const bool grounded = IsGrounded(), pushed = WasJustPushed();
    float resistance = grounded ? _rollingResistance * _groundRollingResistanceMultiplier : _airResistance;
    if (pushed) resistance *= grounded ? _postPushRollingResistanceMultiplier : _postPushAirResistanceMultiplier;
    const Vector3 normal = grounded && _groundNormal.SqrLength() > nothing ? _groundNormal : Vector3::Up;
    const SoccerSurface* surface = grounded ? _groundSurface.Get() : nullptr;

    Vector3 velocity = body->Velocity();
    if (const float pull = SlopeGravityOn(surface, normal, velocity); grounded && pull < 1)
        velocity -= Vector3::ProjectOnPlane(Physics().Gravity(), normal) * ((1 - pull) * step);
    const Vector3 across = normal * Vector3::Dot(velocity, normal);
    Vector3 along = Vector3::MoveTowards(velocity - across, Vector3::Zero, resistance * step);
    if (IsRamp(surface) && Time().Now() <= _rampContactUntil)
        along = AssistOnRamp(*surface, normal, along);
    else
        _rampAssistRequiresRearm = false;
    const bool settles = grounded && !pushed;
    if (settles && along.Length() <= _stopSpeed) along = {};
    body->SetVelocity(across + along);

    float turning = _angularRollingResistance * (grounded ? 1 : 0.2f);
    if (pushed) turning *= _postPushAngularResistanceMultiplier;
    Vector3 spin = Vector3::MoveTowards(body->AngularVelocity(), Vector3::Zero, turning * step);
    if (settles && along == Vector3::Zero && spin.Length() <= _stopSpeed) spin = {};
    body->SetAngularVelocity(spin);
    const bool touches = Time().Now() - _lastGroundContactTime <= 2 * step;
    if (!settles || !touches || body->Velocity().Length() > _stopSpeed || spin.Length() > _stopSpeed) {
        restsSince = Time().Now();
        return;
    }
    body->SetVelocity({});
    body->SetAngularVelocity({});
    constexpr double awhile = 0.3;  // seconds; after a hard landing the ground still has to push the ball up
    if (Time().Now() > restsSince + awhile) body->Sleep();
}

}  // namespace game
