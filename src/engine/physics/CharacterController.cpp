#include "engine/physics/CharacterController.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/FeltLayers.h"
#include "engine/physics/MovingFloor.h"
#include "engine/physics/Native.h"

namespace engine {

using detail::Gap;
using detail::Piece;
using detail::Solid;
using detail::ToBullet;

void CharacterController::SetCenter(Vector3 newCenter) {
    center = newCenter;
    ShapeChanged();
}

void CharacterController::SetRadius(float newRadius) {
    radius = newRadius;
    ShapeChanged();
}

void CharacterController::SetHeight(float newHeight) {
    height = newHeight;
    ShapeChanged();
}

void CharacterController::SetDetectsCollisions(bool on) {
    detectsCollisions = on;
    ShapeChanged();
}

Solid CharacterController::MakeSolid(const Place& place, bool) const {
    const Vector3& scale = place.scale;
    Solid solid;
    solid.kind = Solid::Kind::Capsule;
    solid.pose.position = place.pose.position + place.pose.rotation * Vector3::Scale(center, scale);
    solid.radius = std::abs(radius) * std::max(std::abs(scale.x), std::abs(scale.z));
    solid.length = std::max(0.0f, std::abs(height * scale.y) / 2 - solid.radius);
    return solid;
}

// --- Moving ---

// One move of a capsule: sweeps, slides and climbs among the colliders that were near when it began.
class CharacterController::Walk {
public:
    struct Hit {
        float distance;
        Vector3 point, normal;
        Collider* collider;
        Vector3 direction;  // of the sweep
        float length;
    };

    // Passes through `floor`.
    Walk(CharacterController& character, Vector3 way, const Body* floor = nullptr)
        : character(character),
          solid(character.native->solid),
          skin(std::max(character.skinWidth, 0.001f)),
          steepest(std::cos(std::clamp(character.slopeLimit, 0.0f, 89.9f) * DegreesToRadians)),
          parts(std::clamp(int(std::ceil(way.WithY(0).Length() / longestPart)), 1, mostParts)),
          position(solid.pose.position) {
        Bounds region = solid.GetBounds({});
        region.extents += Vector3(std::abs(way.x), std::abs(way.y), std::abs(way.z)) +
                          Vector3::One * (skin * 2 + character.stepOffset * float(parts));
        PhysicsWorld::Native& physics = *character.native->physics.native;
        physics.VisitWithin(region, ~*feltLayers, false, [&](Collider& other) {
            const CharacterController* walker = other.native->character;
            if (!physics.MayTouch(character, other) || other.transform.IsChildOf(character.transform) ||
                (walker && !walker->detectsCollisions) || (floor && other.native->body == floor))
                return;
            other.native->solid.VisitParts(other.native->Frame(), region, [&](const Solid& part, const Pose& frame) {
                near.push_back({&other, &part, frame});
            });
        });
        // Bodies first: a character who touches the ground and a barrel at once pushes the barrel.
        std::ranges::stable_partition(near, [](const Near& other) {
            const Body* body = other.collider->GetBody();
            return body && !body->IsKinematic();
        });
    }

    // Splits a long way into parts, each of which may climb one step of a stair.
    int Go(Vector3 way) {
        int touched = Touched::Nothing;
        for (int part = 0; part < parts; ++part) {
            const size_t known = hits.size();
            touched = (touched & ~Touched::Below) | GoOn(way / float(parts));
            const auto isKnown = [&, end = hits.begin() + long(known)](const Hit& hit) {
                return std::find_if(hits.begin(), end, [&](auto& each) { return each.collider == hit.collider; }) !=
                       end;
            };
            hits.erase(std::remove_if(hits.begin() + long(known), hits.end(), isKnown), hits.end());
        }
        return touched;
    }

    Vector3 Position() const { return position; }
    // Has only the first of several hits on one collider, unless they come from the same part of the way.
    const std::vector<Hit>& Hits() const { return hits; }
    // The body under the feet, such as the deck of a ship; null on the ground of a map.
    Body* Ground() const {
        const auto ground =
            std::ranges::find_if(hits, [](const Hit& hit) { return hit.normal.y > 0.5f && hit.collider->GetBody(); });
        return ground == hits.end() ? nullptr : ground->collider->GetBody();
    }

private:
    static constexpr float longestPart = 0.15f;  // metres
    static constexpr int mostParts = 16;

    int GoOn(Vector3 way) {
        int touched = Touched::Nothing;
        GetClear();
        if (way.y > 0 && !Advance({0, way.y, 0}, hits)) touched |= Touched::Above;
        const Vector3 aside = way.WithY(0);
        if (aside.SqrLength() > 0) {
            const Vector3 start = position;
            std::vector<Hit> plain;
            const bool blocked = Slide(aside, plain);
            if (blocked && way.y <= 0 && character.stepOffset > 0 && Climb(start, aside, position)) {
                // The capsule has climbed a step, so what it met on the way there is no obstacle.
            } else {
                hits.insert(hits.end(), plain.begin(), plain.end());
                if (blocked) touched |= Touched::Sides;
            }
        }
        if (way.y < 0 && !Advance({0, way.y, 0}, hits)) touched |= Touched::Below;
        return touched;
    }

    // Calls visit(collider, piece, core) for every convex piece around the capsule's way, which begins at `at`. `core`
    // is the shape of the capsule.
    template <class Visit> void VisitGaps(Vector3 at, Vector3 way, Visit visit) const {
        Solid capsule = solid;
        capsule.pose.position = Vector3::Zero;
        Bounds region = capsule.GetBounds({});
        region.Encapsulate(Bounds{region.center + way, region.extents});
        region.extents += Vector3::One * (skin * 2);
        btCapsuleShape core(solid.radius, solid.length * 2);
        for (const Near& other : near)
            other.solid->VisitPieces(other.frame, at, region,
                                     [&](const Piece& piece) { visit(*other.collider, piece, core); });
    }

    // Whether `other` is a character at about the same height, and not one that stands on the other's head.
    bool StandsInside(const Collider& other) const {
        const CharacterController* walker = other.native->character;
        if (!walker) return false;
        const Solid& its = walker->native->solid;
        return std::abs(its.pose.position.y - position.y) < its.length + solid.length;
    }
    // The direction in which a character leaves another one that stands in the same spot; otherwise they would climb
    // each other for ever. It differs between characters, also on different devices, and changes every frame: two that
    // chose the same direction would go on side by side.
    Vector3 WayAside() const {
        uint32_t mixed = uint32_t(character.Id()) + uint32_t(Time().Frame()) * 0x9E3779B9u;
        for (const uint32_t factor : {0x7FEB352Du, 0x846CA68Bu}) mixed = (mixed ^ mixed >> 16) * factor;
        return Quaternion::Euler(0, float((mixed ^ mixed >> 16) % 360), 0) * Vector3::Forward;
    }

    // Pushes the capsule out of what it overlaps, and keeps it at a distance from still things. Moving bodies may come
    // closer, as they must be able to touch it.
    void GetClear() {
        for (int i = 0; i < 4; ++i) {
            Vector3 out;
            float deepest = skin * 0.1f;
            VisitGaps(position, Vector3::Zero, [&](Collider& other, const Piece& piece, const btCapsuleShape& core) {
                const Body* body = other.GetBody();
                if (!character.detectsCollisions && (body || other.native->character)) return;
                const bool isLoose = body && !body->IsKinematic();
                const Piece own{&core, btTransform::getIdentity(), solid.radius + (isLoose ? 0 : skin)};
                Vector3 way;
                float depth;
                if (!Penetration(own, piece, way, depth) || depth <= deepest) return;
                if (StandsInside(other) && way.WithY(0).SqrLength() < 0.01f) way = WayAside();
                const bool isMovingFloor = isLoose && body->GetComponent<MovingFloor>();
                // Solids above the character would press it into the ground: a gondola that comes down on its head, a
                // car that has stopped there while the character detected no collisions, or a roof set down over it.
                if (way.y < -0.5f && (isMovingFloor || depth > solid.radius)) {
                    const Vector3 aside = way.WithY(0);
                    if (isLoose)
                        way = (position - body->transform.Position()).WithY(0).Normalized();
                    else if (aside.Length() > 0.1f)
                        way = aside.Normalized();
                }
                constexpr float gently = 1;  // metres a second, in each of the rounds
                if (isMovingFloor) depth = std::min(depth, gently * Time().Delta());
                deepest = depth;
                out = way * depth;
            });
            if (out.SqrLength() == 0) return;
            position += out;
        }
    }

    bool Sweep(Vector3 from, Vector3 way, Hit& first) const {
        const float length = way.Length();
        const Vector3 direction = way / length;
        first.distance = length;
        first.collider = nullptr;
        VisitGaps(from, way, [&](Collider& collider, const Piece& piece, const btCapsuleShape& core) {
            // The piece lies behind the plane through its closest point: up to there the way is free.
            float distance = 0;
            for (int i = 0; i < 24; ++i) {
                Gap gap;
                const Piece own{&core, ToBullet(Pose{direction * distance, {}}), solid.radius};
                if (!Measure(own, piece, gap)) return;  // deep inside: nothing could stop it
                const float closing = -Vector3::Dot(direction, gap.normal);
                if (closing < 0.01f) return;
                const float left = gap.distance - skin;
                if (left < skin * 0.01f) {
                    first = {std::max(distance, 0.0f), from + gap.pointB, gap.normal, &collider, direction, length};
                    return;
                }
                distance += left / closing;
                if (distance >= first.distance) return;
            }
        });
        return first.collider;
    }

    // Moves straight ahead until something is in the way. Returns whether it got the whole way.
    bool Advance(Vector3 way, std::vector<Hit>& found) {
        Hit hit;
        if (!Sweep(position, way, hit)) {
            position += way;
            return true;
        }
        position += hit.direction * hit.distance;
        found.push_back(hit);
        return false;
    }

    bool IsWalkable(Vector3 normal) const { return normal.y >= steepest; }

    // Moves horizontally, along what is in the way. Slopes lead it up and down without slowing it; walls turn it aside.
    // Returns whether a wall was in the way.
    bool Slide(Vector3 way, std::vector<Hit>& found) {
        bool blocked = false;
        Vector3 wall;
        for (int i = 0; i < 5 && way.SqrLength() > 1e-10f; ++i) {
            Hit hit;
            if (!Sweep(position, way, hit)) {
                position += way;
                break;
            }
            position += hit.direction * hit.distance;
            found.push_back(hit);
            way = hit.direction * (hit.length - hit.distance);
            if (IsWalkable(hit.normal)) {
                way.y = -(way.x * hit.normal.x + way.z * hit.normal.z) / hit.normal.y;
                continue;
            }
            blocked = true;
            const Vector3 normal = hit.normal.WithY(0).Normalized();
            if (normal.SqrLength() == 0) break;  // a ceiling that comes down
            way = Vector3::ProjectOnPlane(way, normal);
            if (wall.SqrLength() > 0 && Vector3::Dot(way, wall) < 0) {
                // In a corner it can only go along both walls, up or down a slope.
                way = Vector3::Project(way, Vector3::Cross(wall, normal));
            }
            wall = normal;
        }
        return blocked;
    }

    // Tries the way again from a step higher. That counts, and returns true, if it leads further than `plainEnd` and
    // ends on something to stand on.
    bool Climb(Vector3 start, Vector3 way, Vector3 plainEnd) {
        std::vector<Hit> unused;
        position = start;
        Advance({0, character.stepOffset + skin, 0}, unused);
        const float raised = position.y - start.y;
        Slide(way, unused);
        Hit ground;
        const Vector3 top = position, direction = way.Normalized();
        const bool lands = raised > 0 && Sweep(top, {0, -raised - skin, 0}, ground);
        const float gained = Vector3::Dot(top - plainEnd, direction);
        const float feet = start.y - solid.length - solid.radius - skin;
        if (lands && gained > 1e-4f && ground.point.y < feet + character.stepOffset + skin &&
            (IsWalkable(ground.normal) || IsWalkableBehind(ground.point, direction))) {
            position = top - Vector3(0, ground.distance);
            return true;
        }
        position = plainEnd;
        return false;
    }

    // The round foot first meets the edge of a step, so this looks at the surface just behind the edge.
    bool IsWalkableBehind(Vector3 edge, Vector3 direction) const {
        const Ray down{edge + direction * 0.02f + Vector3(0, 0.05f), Vector3::Down};
        float nearest = 0.1f;
        bool walkable = false;
        for (const Near& other : near) {
            float distance;
            Vector3 normal;
            if (!other.solid->Raycast(other.frame, down, nearest, distance, normal)) continue;
            nearest = distance;
            walkable = IsWalkable(normal);
        }
        return walkable;
    }

    CharacterController& character;
    const Solid& solid;
    float skin, steepest;
    int parts;
    Vector3 position;
    struct Near {
        Collider* collider;
        const Solid* solid;  // the collider's, or a part of it
        Pose frame;
    };
    std::vector<Near> near;
    std::vector<Hit> hits;
};

void CharacterController::OnDisable() {
    move->floor = {};
    Collider::OnDisable();
}

// Moves and turns the character as its floor has moved and turned since the last call.
void CharacterController::GoAlong() {
    const MovingFloor* floor = move->floor.Get();
    if (!floor) return;
    const Pose here = transform.GetPose();
    const Pose there = floor->Carry(here, std::exchange(move->floorPlace, floor->transform.GetPose()));
    const Vector3 way = there.position - here.position;
    if (way.SqrLength() < 1e-10f) return;  // rounding
    native->physics.SyncTransforms();
    const Vector3 start = native->solid.pose.position;
    Walk walk(*this, way, floor->GetComponent<Body>());
    walk.Go(way);
    transform.SetPose(here.position + walk.Position() - start, there.rotation);
}

// Looks for a moving floor under the feet. A character that jumps there stays with it while it is above it.
void CharacterController::FindFloor(const Body* ground) {
    constexpr float highest = 2;  // metres
    if (!IsGrounded() && move->floor) {
        const Ray down{native->solid.pose.position, Vector3::Down};
        const float reach = native->solid.length + native->solid.radius + highest;
        ground = native->physics.Raycast(down, reach, QueryLayers, Triggers::Ignore).body.Get();
    }
    move->floor = ground ? ground->GetComponent<MovingFloor>() : nullptr;
    if (move->floor) move->floorPlace = move->floor->transform.GetPose();
}

int CharacterController::Move(Vector3 way) {
    if (!native || !way.IsFinite()) return Touched::Nothing;
    GoAlong();
    PhysicsWorld& physics = native->physics;
    physics.SyncTransforms();
    const Vector3 start = native->solid.pose.position;
    Walk walk(*this, way);
    const bool stood = IsGrounded();
    move->touched = walk.Go(way);
    const Vector3 gone = walk.Position() - start;
    const float seconds = Time().Delta();
    move->velocity = seconds > 0 ? gone / seconds : Vector3::Zero;
    constexpr float catchingUp = 18, standing = 0.1f;  // a second, metres a second
    const Body* ground = walk.Ground();
    const bool isStill = !ground || ground->VelocityAt(walk.Position()).Length() < standing;
    if (stood && IsGrounded() && isStill) move->behind += gone.y;
    move->behind *= std::exp(-catchingUp * Time().RealDelta());  // also while the game runs in slow motion
    if (gone.SqrLength() > 0) transform.SetPosition(transform.Position() + gone);
    FindFloor(ground);

    if (gameObject.Hooks() & Bit(Hook::OnControllerHit)) {
        std::vector<ControllerHit> notices;
        for (const Walk::Hit& hit : walk.Hits()) {
            ControllerHit notice{*this, *hit.collider, {}, hit.point, hit.normal, hit.direction, hit.length};
            if (Body* body = hit.collider->native->body) notice.body = body;
            notices.push_back(std::move(notice));
        }
        const int touched = move->touched;
        const Ref<CharacterController> self(this);
        for (const ControllerHit& notice : notices) {
            if (!self || !notice.collider) continue;
            gameObject.Notify(Hook::OnControllerHit, [&](Component& component) { component.OnControllerHit(notice); });
        }
        return touched;
    }
    return move->touched;
}

bool CharacterController::SimpleMove(Vector3 speed) {
    const float seconds = Time().Delta();
    move->fallSpeed += Physics().Gravity().y * seconds;
    Move(speed.WithY(move->fallSpeed) * seconds);
    if (IsGrounded()) move->fallSpeed = 0;
    return IsGrounded();
}

}  // namespace engine
