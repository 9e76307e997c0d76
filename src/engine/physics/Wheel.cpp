#include "engine/physics/Wheel.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <span>
#include <utility>

#include "engine/physics/FeltLayers.h"
#include "engine/physics/Native.h"

namespace engine {

using detail::FromBullet;
using detail::ToBullet;

// A body on its wheels during one physics step. It works out the substeps by itself, and then hands the resulting
// speeds to the simulation.
class Wheel::Vehicle {
public:
    Vehicle(Body& body, std::span<Wheel* const> wheels) : body(body), rigid(body.native->rigid) {
        for (Wheel* wheel : wheels) stands.emplace_back(*wheel);
    }

    // Whether a vehicle can skip this step, as neither its wheels nor the ground have moved since they last looked.
    // Something that comes under a sleeping car may lift it, so such a car looks again every few steps; one that is
    // held or lies in a heap can't be lifted. Streets are full of sleeping cars.
    static bool MaySkip(std::span<Wheel* const> wheels, const Body& body) {
        constexpr int pause = 5;  // steps
        const bool looks = !body.IsInHeap() && (body.native->physics.native->steps + body.Id()) % pause == 0;
        if (!body.IsKinematic() && (looks || !body.IsSleeping())) return false;
        return std::ranges::all_of(wheels, [&](Wheel* wheel) { return StandsAsBefore(*wheel, body); });
    }

    void Run(float seconds) {
        LookAround();
        const uint32_t now = Surroundings(), before = std::exchange(stands.front().state.surroundings, now);
        const auto standsAsBefore = [this](const Stand& stand) { return StandsAsBefore(stand.wheel, body); };
        if (!rigid.isActive() && now == before && std::ranges::all_of(stands, standsAsBefore)) return;
        bool wakes = false;
        for (Stand& stand : stands) {
            const bool grounded = stand.state.grounded;
            const float compression = stand.state.compression;
            FindGround(stand);
            constexpr float moves = 0.1f;  // metres a second at which a truck or a train wakes the car on it
            wakes |= stand.wheel.motorTorque != 0 || grounded != stand.state.grounded ||
                     std::abs(compression - stand.state.compression) > 0.01f ||
                     std::hypot(stand.ground.x(), stand.ground.z()) > moves;
            // A sleeping vehicle compares with how it came to rest: a floor that rises slowly must wake it too.
            if (!rigid.isActive() && !wakes) stand.state.compression = compression;
        }
        if (body.IsKinematic() || (!rigid.isActive() && !wakes)) return;
        if (wakes) rigid.activate();

        velocity = rigid.getLinearVelocity();
        turning = rigid.getAngularVelocity();
        const btVector3 fall = (body.UsesGravity() ? rigid.getGravity() : btVector3(0, 0, 0)) * rigid.getLinearFactor();
        ShareWeight(fall.length() * body.Mass());
        const Wheel& first = stands[0].wheel;
        const int parts =
            std::max(1, velocity.length() < first.substepSpeed ? first.substepsBelow : first.substepsAbove);
        const float part = seconds / float(parts);
        for (int i = 0; i < parts; ++i) {
            velocity += fall * part;
            for (Stand& stand : stands) Support(stand, part);
            // The wheels share the force that holds the vehicle. A few rounds settle how much each of them takes.
            constexpr float settled = 0.0002f;  // part of the load
            float change = 1;
            for (int round = 0; round < 4 && change > settled; ++round) {
                change = 0;
                for (Stand& stand : stands) change = std::max(change, Roll(stand));
            }
            for (Stand& stand : stands) {
                stand.state.spin = stand.newSpin;
                stand.state.angle = std::remainder(stand.state.angle + stand.newSpin * part, 2 * Pi);
                NoteSlip(stand, part);
            }
        }
        // The simulation adds gravity itself.
        rigid.setLinearVelocity(velocity - fall * seconds);
        rigid.setAngularVelocity(turning);
    }

private:
    // Whether neither the vehicle nor the ground under the wheel has moved since the wheel last looked.
    static bool StandsAsBefore(Wheel& wheel, const Body& body) {
        const State& state = *wheel.state;
        const Collider* ground = state.hit.collider.Get();
        return wheel.motorTorque == 0 && state.body == body.transform.Version() &&
               (state.grounded ? ground && ground->native && ground->transform.Version() == state.ground
                               : !body.IsKinematic());
    }

    // A direction in which the ground pushes the body, at the point where a wheel stands.
    struct Axis {
        btVector3 direction, lever;
        btVector3 moves, turns;  // change of speed and turning by an impulse of 1
        float mass = 1;          // the body's inertia at that point, in kilograms

        float Speed(const Vehicle& vehicle) const {
            return vehicle.velocity.dot(direction) + vehicle.turning.dot(lever);
        }
        void Push(Vehicle& vehicle, float impulse) const {
            vehicle.velocity += moves * impulse;
            vehicle.turning += turns * impulse;
        }
    };

    struct Stand {
        explicit Stand(Wheel& wheel)
            : wheel(wheel),
              state(*wheel.state),
              inertia(std::max(wheel.mass, 0.1f) * wheel.radius * wheel.radius / 2) {}

        Wheel& wheel;
        State& state;
        Axis normal, forward, side;
        const float inertia;        // of the turning wheel
        float rolling = 0;          // the inertia of body and wheel together, in the direction of rolling
        float weight = 0;           // newtons that the wheel carries at rest
        float lift = 0;             // metres a second at which a platform under it rises
        btVector3 ground{0, 0, 0};  // velocity of what carries the wheel: the bed of a truck, a lift
        // Impulses during one substep:
        float load = 0, alongUsed = 0, asideUsed = 0;
        float mostAlong = 0, mostAside = 0;  // the most that the tyre can hold in each direction
        float brake = 0, turned = 0;  // `turned`: radians a second at which the wheel would turn without the ground
        float newSpin = 0;
        bool slides = false;
    };

    // Gathers what the wheels may stand on: one search around the vehicle costs less than one along each ray.
    void LookAround() {
        Bounds region;
        uint32_t layers = 0;
        for (const Stand& stand : stands) {
            const Wheel& wheel = stand.wheel;
            const Vector3 top = wheel.transform.TransformPoint(wheel.center), up = wheel.transform.Up();
            const float reach = wheel.radius + wheel.suspensionDistance;
            Bounds rays(top + up * wheel.radius, {});
            rays.Encapsulate(top - up * reach);
            rays.extents += Vector3::One * wheel.radius;
            &stand == &stands.front() ? void(region = rays) : region.Encapsulate(rays);
            layers |= body.native->physics.layerMatrix[wheel.Layer()];
        }
        PhysicsWorld::Native& physics = *body.native->physics.native;
        const Body* last = nullptr;  // the parts of a body come one after the other
        bool carries = true;
        const auto note = [&](Collider& other) {
            const Collider::Native& own = *other.native;
            if (own.body != last) {
                last = own.body;
                carries = !last || (last != &body && !physics.PassEachOther(*body.native, *last->native));
            }
            if (carries && !own.character) near.push_back({&other, own.solid.RoughBounds(own.Frame())});
        };
        // In a heap, hardly any of the other bodies carries the vehicle. A vehicle that is held needs the ground only
        // for the looks of its wheels.
        physics.VisitWithin(region, layers & ~*feltLayers, false, note, body.IsInHeap(),
                            body.IsKinematic() ? 16 : INT_MAX);
    }

    // Returns a number that changes when anything near the wheels comes, goes or moves.
    uint32_t Surroundings() const {
        uint32_t sum = 0;
        for (const auto& [other, bounds] : near)
            sum += (uint32_t(other->native->stay) + 1) * (other->transform.Version() * 2 + 1);
        return sum;
    }

    RaycastHit Feel(const Ray& ray, float length, uint32_t layers) const {
        Bounds way(ray.origin, {});
        way.Encapsulate(ray.At(length));
        RaycastHit nearest;
        for (const auto& [other, bounds] : near) {
            if (!(layers >> other->Layer() & 1) || !bounds.Intersects(way)) continue;
            RaycastHit hit;
            if (!PhysicsWorld::Native::Meets(*other, ray, 0, nearest ? nearest.distance : length, hit)) continue;
            const bool ties = nearest && hit.distance == nearest.distance;
            if (!ties || other->Id() < nearest.collider->Id()) nearest = hit;
        }
        return nearest;
    }

    void FindGround(Stand& stand) {
        Wheel& wheel = stand.wheel;
        State& state = stand.state;
        const Vector3 top = wheel.transform.TransformPoint(wheel.center), up = wheel.transform.Up();
        const Vector3 heading = Quaternion::AngleAxis(wheel.steerAngle, up) * wheel.transform.Forward();
        const float reach = wheel.radius + wheel.suspensionDistance;
        const uint32_t layers = body.native->physics.layerMatrix[wheel.Layer()];
        RaycastHit ground;
        float deepest = 0;
        // Looks for ground below a point of the wheel that is `ahead` of its middle, as a part of the radius. The wheel
        // is round, so it touches a kerb before its middle is over it, and climbs it step by step. Anything higher than
        // the wheel's middle is a wall.
        const auto feel = [&](float ahead, float above) {
            const Vector3 from = top + heading * (ahead * wheel.radius) + up * above;
            const float rim = wheel.radius * (1 - std::sqrt(1 - ahead * ahead));
            const float length = reach + above - rim;
            const RaycastHit hit = Feel({from, -up}, length, layers);
            const float depth = length - hit.distance;
            if (!hit || (ground && depth <= deepest)) return;
            const Body* other = hit.collider->native->body;
            const bool isVehicle = other && other->native->hasWheels;
            const bool isLoose = other && !other->IsKinematic() && !other->native->nested;  // a door isn't loose
            if ((isVehicle || isLoose) && hit.distance < above) return;  // the wheel is inside that body, not on it
            // Doesn't count for vehicles: two that were put into one another would lift each other ever higher.
            stand.lift = other && !isVehicle ? Vector3::Dot(other->VelocityAt(hit.point), hit.normal) : 0;
            ground = hit;
            deepest = depth;
        };
        // In the middle it looks from higher up, so that a wheel that was pressed into the ground still finds the
        // ground.
        feel(0, wheel.radius);
        feel(0.75f, 0);
        feel(-0.75f, 0);
        state.body = body.transform.Version();
        state.grounded = bool(ground);
        state.compression = deepest;
        const WheelHit last = std::exchange(state.hit, {});
        if (!state.grounded) return;
        // In a heap each vehicle stands on another, and would push it along. So would a fire truck on a small car or on
        // crates.
        constexpr float most = 4;  // times its own mass that a body can carry
        const Body* carrier = body.IsInHeap() ? nullptr : ground.collider->native->body;
        if (carrier && (carrier->IsKinematic() || carrier->Mass() * most > body.Mass()))
            stand.ground = ToBullet(carrier->VelocityAt(ground.point));
        state.hit.force = last.force;  // these stay, as a car at rest is not worked out anew
        state.hit.forwardSlip = last.forwardSlip;
        state.hit.sidewaysSlip = last.sidewaysSlip;
        state.hit.collider = ground.collider;
        state.hit.point = ground.point;
        state.hit.normal = ground.normal;
        state.ground = ground.collider->transform.Version();
        state.hit.forwardDirection = Vector3::ProjectOnPlane(heading, ground.normal).Normalized();
        state.hit.sidewaysDirection = Vector3::Cross(ground.normal, state.hit.forwardDirection);
        const btVector3 point = ToBullet(state.hit.point + up * wheel.forcePointDistance);
        stand.normal = MakeAxis(point, state.hit.normal);
        stand.forward = MakeAxis(point, state.hit.forwardDirection);
        stand.side = MakeAxis(point, state.hit.sidewaysDirection);
        stand.rolling = 1 / (1 / stand.forward.mass + wheel.radius * wheel.radius / stand.inertia);
    }

    Axis MakeAxis(const btVector3& point, Vector3 direction) const {
        Axis axis;
        axis.direction = ToBullet(direction);
        axis.lever = (point - rigid.getCenterOfMassPosition()).cross(axis.direction);
        const btVector3 turn = rigid.getInvInertiaTensorWorld() * axis.lever;
        axis.moves = axis.direction * rigid.getInvMass() * rigid.getLinearFactor();
        axis.turns = turn * rigid.getAngularFactor();
        axis.mass = 1 / (rigid.getInvMass() + turn.dot(axis.lever));
        return axis;
    }

    // Works out how the weight lies on the wheels when the springs rest, from the wheels' places around the centre of
    // mass.
    void ShareWeight(float weight) {
        btMatrix3x3 sum(1e-3f, 0, 0, 0, 1e-3f, 0, 0, 0, 1e-3f);
        const btMatrix3x3& axes = rigid.getWorldTransform().getBasis();
        auto place = [&](const Stand& stand) {
            const Vector3 top = stand.wheel.transform.TransformPoint(stand.wheel.center);
            const btVector3 arm = ToBullet(top) - rigid.getCenterOfMassPosition();
            return btVector3(1, arm.dot(axes.getColumn(0)), arm.dot(axes.getColumn(2)));
        };
        for (const Stand& stand : stands) {
            const btVector3 at = place(stand);
            for (int row = 0; row < 3; ++row) sum[row] += at * at[row];
        }
        const btVector3 share = sum.inverse() * btVector3(1, 0, 0);
        for (Stand& stand : stands) stand.weight = weight * std::max(0.0f, place(stand).dot(share));
    }

    void Support(Stand& stand, float seconds) {
        stand.load = stand.alongUsed = stand.asideUsed = 0;
        const Wheel& wheel = stand.wheel;
        stand.brake = std::max(wheel.brakeTorque, 0.0f) * seconds;
        stand.turned =
            stand.state.spin + (wheel.motorTorque - wheel.damping * stand.state.spin) * seconds / stand.inertia;
        if (!stand.state.grounded) return;
        const float sinking = -stand.normal.Speed(*this);
        const float compression = stand.state.compression += sinking * seconds;
        const float target = wheel.suspensionDistance * wheel.suspension.targetPosition;
        // Pressed in all the way, the wheel is as good as rigid.
        const float beyond = std::max(0.0f, compression - wheel.suspensionDistance);
        // A wheel that is pushed out faster than this gets no force. Otherwise a crate between the tracks, or another
        // car that it was put into, would throw the vehicle over the houses.
        constexpr float fastest = 3;  // metres a second
        if (beyond > 0 && -sinking - stand.lift > fastest) return;
        const float spring = wheel.suspension.spring * (beyond > 0 ? 10 : 1);
        const float force = stand.weight + wheel.suspension.spring * (compression - target + 9 * beyond);
        const float damper = wheel.suspension.damper;
        const float resistance = seconds * (seconds * spring + damper);
        const float impulse = (force * seconds + damper * sinking * seconds) / (1 + resistance / stand.normal.mass);
        if (compression < 0 || impulse <= 0) return;
        stand.load = impulse;
        stand.normal.Push(*this, impulse);
        stand.mostAlong = impulse * Grip(wheel.forwardFriction, stand.state.hit.forwardSlip);
        stand.mostAside = impulse * Grip(wheel.sidewaysFriction, stand.state.hit.sidewaysSlip);
    }

    // The most grip that a tyre has at this slip, as a part of its load.
    static float Grip(const WheelFriction& friction, float slip) {
        const float past =
            (std::abs(slip) - friction.extremumSlip) / std::max(friction.asymptoteSlip - friction.extremumSlip, 1e-4f);
        return friction.stiffness *
               std::lerp(friction.extremumValue, friction.asymptoteValue, std::clamp(past, 0.0f, 1.0f));
    }

    // Returns the impulse between wheel and ground in the direction of rolling, and sets how fast the wheel turns after
    // it.
    static float Traction(const Stand& stand, float speed, float& spin) {
        const float radius = stand.wheel.radius, inertia = stand.inertia, brake = stand.brake, turned = stand.turned;
        float impulse = 0;
        if (stand.load > 0) {
            // The wheel stands still, if the brake can hold that.
            impulse = -speed * stand.forward.mass;
            if (std::abs(impulse) <= stand.mostAlong && std::abs(impulse * radius - turned * inertia) <= brake) {
                spin = 0;
                return impulse;
            }
            // Otherwise it rolls against the brake.
            const float against = std::copysign(brake, speed + turned * radius);
            impulse = ((turned - against / inertia) * radius - speed) * stand.rolling;
            impulse = std::clamp(impulse, -stand.mostAlong, stand.mostAlong);
        }
        spin = turned - impulse * radius / inertia;
        if (brake > 0) spin = std::copysign(std::max(0.0f, std::abs(spin) - brake / inertia), spin);
        return impulse;
    }

    // Returns the speed of the tyre over the ground in one direction.
    float Speed(const Stand& stand, const Axis& axis) const {
        return axis.Speed(*this) - stand.ground.dot(axis.direction);
    }

    // Returns how much the ground's force changed, as a part of the load.
    float Roll(Stand& stand) {
        const float speed = stand.load > 0 ? Speed(stand, stand.forward) - stand.alongUsed / stand.forward.mass : 0;
        float along = Traction(stand, speed, stand.newSpin);
        if (stand.load <= 0) return 0;
        // A rolling tyre holds sideways only as far as it slips; almost at rest it holds firmly.
        const WheelFriction& friction = stand.wheel.sidewaysFriction;
        const float rolling = std::abs(speed) - 0.3f;
        const float give = rolling <= 0 ? 0
                                        : rolling * std::max(friction.extremumSlip, 0.01f) * stand.side.mass /
                                              std::max(stand.load * friction.extremumValue * friction.stiffness, 1e-6f);
        const float drift = Speed(stand, stand.side) - stand.asideUsed / stand.side.mass;
        float aside = -drift * stand.side.mass / (1 + give);
        // A tyre has one grip, which both directions share.
        const float partAlong = along / std::max(stand.mostAlong, 1e-6f),
                    partAside = aside / std::max(stand.mostAside, 1e-6f);
        const float square = partAlong * partAlong + partAside * partAside;
        stand.slides = square > 1;
        if (stand.slides) {
            const float used = std::sqrt(square);
            along /= used;
            aside /= used;
        }
        const float moreAlong = along - std::exchange(stand.alongUsed, along);
        const float moreAside = aside - std::exchange(stand.asideUsed, aside);
        stand.forward.Push(*this, moreAlong);
        stand.side.Push(*this, moreAside);
        return (std::abs(moreAlong) + std::abs(moreAside)) / stand.load;
    }

    void NoteSlip(Stand& stand, float part) {
        WheelHit& hit = stand.state.hit;
        hit.forwardSlip = hit.sidewaysSlip = 0;
        if (stand.load <= 0) return;
        hit.force = stand.load / part;
        const float speed = Speed(stand, stand.forward), drift = Speed(stand, stand.side);
        const float faster = stand.state.spin * stand.wheel.radius - speed;
        hit.forwardSlip = faster / std::max(std::abs(speed), 3.0f);
        hit.sidewaysSlip = std::atan(drift / std::max(std::abs(speed), 3.0f));
    }

    Body& body;
    btRigidBody& rigid;
    std::vector<Stand> stands;
    std::vector<std::pair<Collider*, Bounds>> near;
    btVector3 velocity, turning;
};

void Wheel::Drive(std::vector<Wheel*>& wheels, float seconds) {
    for (Wheel* wheel : wheels) {
        Ref<Body>& mount = wheel->state->mount;
        if (!mount) mount = Ref<Body>(wheel->GetComponentInParent<Body>(true));
        if (mount && mount->native) mount->native->hasWheels = true;
    }
    // Vehicles always drive in the same order, and the wheels of each lie side by side.
    const auto vehicle = [](const Wheel* wheel) {
        const Body* body = wheel->state->mount.Get();
        return body ? body->Id() : 0;
    };
    if (!std::ranges::is_sorted(wheels, {}, vehicle)) std::ranges::stable_sort(wheels, {}, vehicle);
    for (auto first = wheels.begin(); first != wheels.end();) {
        Body* body = (*first)->state->mount.Get();
        const auto last = std::find_if(first, wheels.end(), [=](Wheel* other) { return other->state->mount != body; });
        const std::span own(std::exchange(first, last), last);
        if (body && body->native && !Vehicle::MaySkip(own, *body)) Vehicle(*body, own).Run(seconds);
    }
}

float Wheel::Rpm() const { return state->spin * 60 / (2 * Pi); }

Pose Wheel::GetPose() const {
    const float out = suspensionDistance - std::clamp(state->compression, 0.0f, suspensionDistance);
    return {transform.TransformPoint(center) - transform.Up() * out,
            transform.Rotation() * Quaternion::AngleAxis(steerAngle, Vector3::Up) *
                Quaternion::AngleAxis(state->angle * RadiansToDegrees, Vector3::Right)};
}

void Wheel::SetSubsteps(float speed, int below, int above) {
    substepSpeed = speed;
    substepsBelow = below;
    substepsAbove = above;
}

void Wheel::OnEnable() { Physics().native->wheels.push_back(this); }

void Wheel::OnParentChanged() { state->mount = {}; }

void Wheel::OnDisable() {
    std::erase(Physics().native->wheels, this);
    *state = {};
}

}  // namespace engine
