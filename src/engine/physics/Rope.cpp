#include "engine/physics/Rope.h"

#include <algorithm>
#include <cmath>

#include "engine/math/MathHelpers.h"
#include "engine/physics/Native.h"
#include "engine/physics/Tie.h"

namespace engine {

using detail::ToBullet;

struct Rope::Native {
    explicit Native(PhysicsWorld& physics) : physics(physics) {}

    PhysicsWorld& physics;
    std::unique_ptr<detail::Tie> tie;
    // Metres that the ends still have to come together after something has held them apart. Negative: that the ends of
    // a rod still have to move apart.
    float stretch = 0;
};

Rope::Rope() = default;
Rope::Rope(const Rope& original) = default;
Rope::~Rope() = default;

void Rope::Tie(Transform& newFirst, Vector3 firstPoint, Transform& newSecond, Vector3 secondPoint) {
    first = newFirst;
    second = newSecond;
    firstOffset = newFirst.InverseTransformPoint(firstPoint);
    secondOffset = newSecond.InverseTransformPoint(secondPoint);
    length = Vector3::Distance(firstPoint, secondPoint);
}

void Rope::SetLength(float metres) { length = std::max(metres, 0.0f); }
bool Rope::PullsBodies() const { return native && native->tie; }

Vector3 Rope::FirstPoint() const { return first->TransformPoint(firstOffset); }
Vector3 Rope::SecondPoint() const { return second->TransformPoint(secondOffset); }

std::vector<Vector3> Rope::Course(int points) const {
    std::vector<Vector3> course;
    if (!IsTied() || points < 2) return course;
    const Vector3 from = FirstPoint(), to = SecondPoint();
    // A slack rope hangs in a parabola that is as long as the rope.
    const float span = Vector3::Distance(from, to);
    const float sag = stiff || span >= length ? 0 : std::sqrt(3.0f / 8 * (length - span) * std::max(span, length / 3));
    for (int i = 0; i < points; ++i) {
        const float t = float(i) / float(points - 1);
        course.push_back(from + (to - from) * t - Vector3(0, 4 * sag * t * (1 - t)));
    }
    return course;
}

void Rope::OnEnable() {
    native = std::make_unique<Native>(Physics());
    native->physics.native->ropes.push_back(this);
}

void Rope::OnDisable() {
    LetGo();
    std::erase(native->physics.native->ropes, this);
    native.reset();
}

void Rope::LetGo() {
    if (!native->tie) return;
    native->tie->getRigidBodyA().activate();
    native->tie->getRigidBodyB().activate();
    native->physics.native->dynamics.removeConstraint(native->tie.get());
    native->tie.reset();
}

void Rope::Forget(const btRigidBody& removed) {
    if (native->tie && (&native->tie->getRigidBodyA() == &removed || &native->tie->getRigidBodyB() == &removed))
        LetGo();
}

void Rope::Prepare() {
    if (!IsTied()) return LetGo();
    // Returns the body that an end pulls, and sets `place` to the point on it. An end that holds fast is a point of the
    // world.
    auto end = [](const Transform& object, Vector3 point, btTransform& place) -> btRigidBody& {
        for (const GameObject* up = &object.gameObject; up; up = up->Parent()) {
            Body* body = up->GetComponent<Body>();
            if (!body || !body->native) continue;
            if (body->IsKinematic()) break;
            const Pose seen = Inverse(body->transform.GetPose()) * Pose{point, {}};
            place = ToBullet(body->native->frameBack * Pose{seen.position, {}});
            return body->native->rigid;
        }
        place = ToBullet(Pose{point, {}});
        return btTypedConstraint::getFixedBody();
    };
    btTransform firstFrame, secondFrame;
    btRigidBody &firstBody = end(*first, FirstPoint(), firstFrame),
                &secondBody = end(*second, SecondPoint(), secondFrame);
    if (native->tie && (&native->tie->getRigidBodyA() != &firstBody || &native->tie->getRigidBodyB() != &secondBody))
        LetGo();
    if (&firstBody == &secondBody) return;  // two fixed points, or two of one body
    if (!native->tie) {
        native->tie = std::make_unique<detail::Tie>(firstBody, secondBody);
        native->physics.native->dynamics.addConstraint(native->tie.get());
        native->stretch = std::max(stiff ? -length : 0, Vector3::Distance(FirstPoint(), SecondPoint()) - length);
    }
    constexpr float pull = 2;  // metres a second; at once, it would fling them
    native->stretch = Math::MoveTowards(native->stretch, 0, pull * Time().PhysicsStep());
    detail::Tie& tie = *native->tie;
    detail::TieAxis& distance = tie.settings.distance;
    const float low = stiff ? length + std::min(native->stretch, 0.0f) : -1,
                high = length + std::max(native->stretch, 0.0f);
    const btVector3 moved = firstFrame.getOrigin() - tie.firstFrame.getOrigin(),
                    movedSecond = secondFrame.getOrigin() - tie.secondFrame.getOrigin();
    if (distance.low != low || distance.high != high || moved.length2() + movedSecond.length2() > 1e-6f) {
        firstBody.activate();
        secondBody.activate();
    }
    distance.low = low;
    distance.high = high;
    tie.firstFrame = firstFrame;
    tie.secondFrame = secondFrame;
}

}  // namespace engine
