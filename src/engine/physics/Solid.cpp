/*
 * Answers geometric questions about collision solids: whether two overlap and how deeply, where a
 * ray or a moving ball first meets one, and which of its points is closest. A query joins the
 * caller's frame with the solid's own pose, works in local coordinates, and turns the result back.
 * Hulls, surfaces and joined solids refer to data prepared beforehand from meshes or parts, to
 * which a solid's size is applied as a scale at each query. Pair tests go from cheap bounds to
 * exact answers: VisitPairs breaks both solids into convex pieces, Measure finds the gap between
 * two of them, and Penetration takes over when their cores already touch. Joined solids pass each
 * query on to their parts.
 */
#include "engine/physics/Solid.h"

#include <BulletCollision/CollisionShapes/btScaledBvhTriangleMeshShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>
#include <LinearMath/btConvexHullComputer.h>

#include <algorithm>
#include <cmath>
#include <optional>

namespace engine::detail {

namespace {

// Metres by which convex hulls reach beyond their points in the simulation, which steadies their contacts.
constexpr float hullMargin = 0.005f;
// A sphere that starts on a surface touches it, also when rounding put it a little into it.
constexpr float startSlack = 1e-4f;

// Also copes with triangles of which two corners are the same, as at the tips of round things.
Vector3 ClosestOnTriangle(Vector3 p, Vector3 a, Vector3 b, Vector3 c) {
    // The dots d1 to d6 tell which region around the triangle holds p: a corner, an edge or the
    // inside. The corners and edges must be ruled out before the weights at the end can be used.
    const Vector3 ab = b - a, ac = c - a, ap = p - a;
    const float d1 = Vector3::Dot(ab, ap), d2 = Vector3::Dot(ac, ap);
    if (d1 <= 0 && d2 <= 0) return a;
    const Vector3 bp = p - b;
    const float d3 = Vector3::Dot(ab, bp), d4 = Vector3::Dot(ac, bp);
    if (d3 >= 0 && d4 <= d3) return b;
    // With a at the origin, b = (2, 0, 0), c = (0, 2, 0) and p = (1, -1, 0), d1 is 2, d3 is -2 and
    // vc is -8: p lies beyond edge ab, and 2 / 4 of the way along it gives (1, 0, 0).
    const float vc = d1 * d4 - d3 * d2;
    // d1 - d3 is the squared length of ab, so d1 > d3 keeps two equal corners from dividing 0 by
    // 0.
    if (vc <= 0 && d1 >= 0 && d3 <= 0 && d1 > d3) return a + ab * (d1 / (d1 - d3));
    const Vector3 cp = p - c;
    const float d5 = Vector3::Dot(ab, cp), d6 = Vector3::Dot(ac, cp);
    if (d6 >= 0 && d5 <= d6) return c;
    const float vb = d5 * d2 - d1 * d6;
    if (vb <= 0 && d2 >= 0 && d6 <= 0) return a + ac * (d2 / (d2 - d6));
    const float va = d3 * d6 - d5 * d4;
    if (va <= 0 && d4 - d3 >= 0 && d5 - d6 >= 0) return b + (c - b) * ((d4 - d3) / (d4 - d3 + (d5 - d6)));
    // The three weights add up to the squared length of ab x ac. That is 0 for a triangle without
    // area, for which a has to do.
    const float sum = va + vb + vc;
    return sum == 0 ? a : a + ab * (vb / sum) + ac * (vc / sum);
}

// Cuts the ray with the pairs of opposite sides in turn: it is inside from the last entry to the
// first exit. With half = 1, a start at x = -3 and direction +x, enter is 2, exit is 4 and the
// normal is -x. Both can be negative, for a start inside or a box behind, and this still returns
// true, so callers must check them.
bool RayBox(Vector3 from, Vector3 direction, Vector3 half, float& enter, float& exit, Vector3& normal) {
    enter = -INFINITY;
    exit = INFINITY;
    int side = 0;
    for (int axis = 0; axis < 3; ++axis) {
        // A ray parallel to these two sides doesn't cross them: it misses if it runs outside them,
        // and otherwise this axis sets no limit. Dividing by the direction would give infinity or
        // NaN.
        if (std::abs(direction[axis]) < 1e-12f) {
            if (std::abs(from[axis]) > half[axis]) return false;
            continue;
        }
        const float reach = direction[axis] > 0 ? half[axis] : -half[axis];
        const float in = (-reach - from[axis]) / direction[axis], out = (reach - from[axis]) / direction[axis];
        if (in > enter) {
            enter = in;
            side = axis;
        }
        exit = std::min(exit, out);
    }
    normal = {};
    // The side entered last is the one that is hit, and its normal points against the ray.
    normal[side] = direction[side] > 0 ? -1.0f : 1.0f;
    return enter <= exit;
}

// Finds where a ray enters a ball around the origin. Returns false when it misses or starts inside.
bool RaySphere(Vector3 from, Vector3 direction, float radius, float& enter) {
    // The direction must have length 1, or this isn't the distance to the point nearest to the
    // center. From (0, 0, -5) along +z with radius 2, nearest is 5, inside is 4 and enter is 3.
    const float nearest = -Vector3::Dot(from, direction);
    const Vector3 off = from + direction * nearest;
    const float inside = radius * radius - off.SqrLength();
    if (inside < 0) return false;
    enter = nearest - std::sqrt(inside);
    // Negative when the ray starts inside the ball, and also when the ball lies behind it.
    return enter >= 0;
}

// The capsule stands along y, and length is half of its straight part, so the centers of its round
// ends are at -length and +length. Tries the straight side first and then the two ends. A start
// inside counts as a miss.
bool RayCapsule(Vector3 from, Vector3 direction, float radius, float length, float& enter, Vector3& normal) {
    const Vector3 onAxis{0, std::clamp(from.y, -length, length), 0};
    if ((from - onAxis).SqrLength() < radius * radius) return false;
    enter = INFINITY;
    const float across = direction.x * direction.x + direction.z * direction.z;
    // The squared share of the direction that runs across the axis. Near 0 the ray is parallel to
    // the side, so only the ends can be hit.
    if (across > 1e-12f) {
        const float nearest = -(from.x * direction.x + from.z * direction.z) / across;
        const Vector3 off = from + direction * nearest;
        const float inside = radius * radius - off.x * off.x - off.z * off.z;
        // The ends are no wider than the endless cylinder, so a ray that misses it misses them
        // too.
        if (inside < 0) return false;
        const float side = nearest - std::sqrt(inside / across);
        const Vector3 point = from + direction * side;
        // A crossing beyond the straight part, or behind the start, isn't on the capsule's side,
        // but the ray may still meet an end.
        if (side >= 0 && std::abs(point.y) <= length) {
            enter = side;
            normal = Vector3(point.x, 0, point.z) / radius;
            return true;
        }
    }
    // A ray can meet both ends, and the nearer one wins.
    for (float end : {-length, length}) {
        const Vector3 center{0, end, 0};
        float distance;
        if (!RaySphere(from - center, direction, radius, distance) || distance >= enter) continue;
        enter = distance;
        normal = (from + direction * distance - center) / radius;
    }
    return enter < INFINITY;
}

float Divided(float value, float by) { return std::abs(by) < 1e-9f ? std::copysign(value * 1e9f, by) : value / by; }
Vector3 Divided(Vector3 v, Vector3 by) { return {Divided(v.x, by.x), Divided(v.y, by.y), Divided(v.z, by.z)}; }

// The outermost points in evenly spread directions: a hull of many points keeps its looks with few. Eight around each
// side keep it level, or a tyre would lie askew on the three corners that are left of its bottom.
std::vector<btVector3> Thinned(const btAlignedObjectArray<btVector3>& points) {
    // One flag for each point, so a point that is outermost in several directions is still kept
    // once. There must be at least one point.
    std::vector<bool> kept(points.size());
    const auto keep = [&](const btVector3& direction) {
        btScalar reach;
        kept[direction.maxDot(&points[0], points.size(), reach)] = true;
    };
    constexpr int spread = 64, around = 8;
    for (int i = 0; i < spread; ++i) {
        // The heights go in even steps from 0.992 to -0.992, while each step turns on by the same
        // angle. The directions thus wind around the sphere, and as no height reaches 1, the root
        // stays above 0.
        const float height = 1 - 2 * (i + 0.5f) / spread, turn = float(i) * 2.3999632f;
        const float wide = std::sqrt(1 - height * height);
        keep({std::cos(turn) * wide, height, std::sin(turn) * wide});
    }
    for (int side = 0; side < 6 * around; ++side) {
        constexpr float tilt = 0.18f;  // ten degrees: also what bulges a little gets a level side
        const float turn = float(side) * 2 * Pi / around;
        // Eight directions in a row share a side: side 29 gives 29 / 8 = 3, hence axis 3 / 2 = 1
        // and, as 3 is odd, the positive end: the top.
        const int axis = side / around / 2;
        btVector3 direction(0, 0, 0);
        direction[axis] = side / around % 2 ? 1 : -1;
        direction[(axis + 1) % 3] = tilt * std::cos(turn);
        direction[(axis + 2) % 3] = tilt * std::sin(turn);
        keep(direction);
    }
    std::vector<btVector3> chosen;
    // Keeps the points in their first order. The 64 + 48 directions can leave up to 112 of them,
    // so the result may exceed the 64 at which Hull::Around starts thinning.
    for (int i = 0; i < points.size(); ++i)
        if (kept[i]) chosen.push_back(points[i]);
    return chosen;
}

}  // namespace

// The three axes after a rotation. Quicker than the quaternion for turning more than one vector.
struct Axes {
    // Holds where the unit vectors x, y and z end up, so a vector is turned by adding up its
    // shares of the three. Needs a quaternion of length 1. A quarter turn about y gives x = (0, 0,
    // -1).
    explicit Axes(Quaternion q)
        : x(1 - 2 * (q.y * q.y + q.z * q.z), 2 * (q.x * q.y + q.w * q.z), 2 * (q.x * q.z - q.w * q.y)),
          y(2 * (q.x * q.y - q.w * q.z), 1 - 2 * (q.x * q.x + q.z * q.z), 2 * (q.y * q.z + q.w * q.x)),
          z(2 * (q.x * q.z + q.w * q.y), 2 * (q.y * q.z - q.w * q.x), 1 - 2 * (q.x * q.x + q.y * q.y)) {}

    Vector3 x, y, z;
};

// The upright box around a turned one. Each new extent adds up what the three old ones reach along
// that axis, regardless of sign: extents (1, 2, 3) turned a quarter about y become (3, 2, 1). The
// box can be larger than what it holds, and turning it again can make it grow again.
Bounds Turned(const Bounds& bounds, const Pose& pose) {
    const Axes to(pose.rotation);
    const Vector3 c = bounds.center, e = bounds.extents;
    return {pose.position + to.x * c.x + to.y * c.y + to.z * c.z,
            {std::abs(to.x.x) * e.x + std::abs(to.y.x) * e.y + std::abs(to.z.x) * e.z,
             std::abs(to.x.y) * e.x + std::abs(to.y.y) * e.y + std::abs(to.z.y) * e.z,
             std::abs(to.x.z) * e.x + std::abs(to.y.z) * e.y + std::abs(to.z.z) * e.z}};
}

// Calls visit(pieceA, pieceB) for the convex parts that are near each other, until it returns true.
template <class Visit>
static void VisitPairs(const Solid& a, const Pose& frameA, const Solid& b, const Pose& frameB, bool whole,
                       Visit visit) {
    // Solids whose bounds are apart end here, before either is broken into pieces.
    const Bounds boundsA = a.RoughBounds(frameA), boundsB = b.RoughBounds(frameB);
    if (!boundsA.Intersects(boundsB)) return;
    const Vector3 low = Vector3::Max(boundsA.Min(), boundsB.Min()), high = Vector3::Min(boundsA.Max(), boundsB.Max());
    // The middle of the stretch that both bounds share. The region is relative to this point, and
    // both solids must get the same one so that their pieces can be compared. When the bounds
    // share x from 10 to 12, origin.x is 11 and the region reaches 1.1 to each side.
    const Vector3 origin = (low + high) * 0.5f;
    const Bounds region{Vector3::Zero, (high - low) * 0.5f + Vector3::One * 0.1f};
    bool done = false;
    a.VisitPieces(
        frameA, origin, region,
        [&](const Piece& pieceA) {
            // VisitPieces isn't told to stop, so once a visit has returned true the remaining
            // pieces are passed over here.
            if (done) return;
            b.VisitPieces(
                frameB, origin, region, [&](const Piece& pieceB) { done = done || visit(pieceA, pieceB); }, whole);
        },
        whole);
}

// False for every kind but a surface, so false doesn't mean that something is near. The region
// comes in the coordinates that frame leads to, and is turned into the surface's own. As the
// turned box can be larger than the region, a triangle slightly outside it may count as near.
bool Solid::IsSurfaceAwayFrom(const Pose& frame, const Bounds& region) const {
    if (kind != Kind::Surface) return false;
    bool isNear = false;
    VisitTriangles(Turned(region, Inverse(frame * pose)), [&](Vector3, Vector3, Vector3) { isNear = true; });
    return !isNear;
}

// ClosestLocal returns false for a center inside the solid, which counts as meeting. A ball that
// merely touches doesn't: with its center at x = 2 and a box of half size 1, a reach of 1 gives 1
// < 1.
bool Solid::MeetsBall(const Pose& frame, Vector3 center, float reach) const {
    const Pose place = frame * pose;
    const Vector3 local = place.rotation.Inverse() * (center - place.position);
    Vector3 closest;
    return !ClosestLocal(local, closest) || (closest - local).SqrLength() < reach * reach;
}

// A quick test whether a hull reaches into a box: it does if one of its corners lies inside, and doesn't if all lie
// beyond one side. Returns nothing in the few cases that this can't decide.
static std::optional<bool> CornersReach(const Solid& box, const Pose& boxFrame, const Solid& hull,
                                        const Pose& hullFrame) {
    // Brings the hull into the box's own coordinates, where the box is upright around the origin
    // and a corner can be compared with its size directly.
    const Pose place = Inverse(boxFrame * box.pose) * (hullFrame * hull.pose);
    const Axes to(place.rotation);
    // Putting the hull's scale into the axes scales and turns each point in one go.
    const Vector3 x = to.x * hull.size.x, y = to.y * hull.size.y, z = to.z * hull.size.z;
    Vector3 low = Vector3::One * INFINITY, high = -low;
    for (const btVector3& point : hull.hull->points) {
        const Vector3 corner = place.position + x * point.x() + y * point.y() + z * point.z();
        if (std::abs(corner.x) < box.size.x && std::abs(corner.y) < box.size.y && std::abs(corner.z) < box.size.z)
            return true;
        low = Vector3::Min(low, corner);
        high = Vector3::Max(high, corner);
    }
    constexpr float touching = 1e-6f;  // metres
    for (int i = 0; i < 3; ++i)
        if (low[i] > box.size[i] + touching || high[i] < -box.size[i] - touching) return false;
    // Undecided, as when an edge of the hull passes through the box while its corners are all
    // outside. The caller then goes on to the exact test.
    return {};
}

// Two boxes are apart if they are so along a side of one of them, or across two sides. Boxes that touch overlap.
static bool BoxesOverlap(const Solid& a, const Pose& frameA, const Solid& b, const Pose& frameB) {
    constexpr float touching = 1e-6f;  // metres
    // The place of b as seen from a, so that a's sides are the plain axes and only b's have to be
    // turned.
    const Pose place = Inverse(frameA * a.pose) * (frameB * b.pose);
    const Axes to(place.rotation);
    const Vector3 sides[] = {to.x, to.y, to.z};
    // Compares the distance of the centers along the axis with what both boxes reach along it
    // together. The axis needn't have length 1, as both sides grow with it, which is why the
    // tolerance is multiplied by its length. For two boxes of half size 1 along x, a distance of 2
    // isn't apart and 2.1 is.
    const auto isApartAlong = [&](Vector3 axis) {
        const float length = axis.Length();
        if (length < 1e-3f) return false;  // the two sides are parallel
        float reach = std::abs(axis.x) * a.size.x + std::abs(axis.y) * a.size.y + std::abs(axis.z) * a.size.z;
        for (int i = 0; i < 3; ++i) reach += std::abs(Vector3::Dot(sides[i], axis)) * b.size[i];
        return std::abs(Vector3::Dot(place.position, axis)) > reach + touching * length;
    };
    constexpr Vector3 own[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    // The six side directions are cheaper than the nine cross products below, and one gap along
    // any of the fifteen is enough to end the search.
    if (std::ranges::any_of(own, isApartAlong) || std::ranges::any_of(sides, isApartAlong)) return false;
    for (const Vector3& side : own)
        for (const Vector3& other : sides)
            if (isApartAlong(Vector3::Cross(side, other))) return false;
    return true;
}

// Takes joined solids apart first, then tries the tests that suit the two kinds, and only compares
// piece by piece what is left. The order matters: the shortcuts below expect that neither solid is
// joined any more.
bool Overlap(const Solid& a, const Pose& frameA, const Solid& b, const Pose& frameB) {
    using enum Solid::Kind;
    if (b.kind == Joined) {
        bool overlap = false;
        b.VisitParts(frameB, a.RoughBounds(frameA), [&](const Solid& part, const Pose& frame) {
            // VisitParts goes on after a hit, but then the remaining parts cost no further test.
            overlap = overlap || Overlap(a, frameA, part, frame);
        });
        return overlap;
    }
    // Swaps the two, so that the branch above takes a apart. The answer doesn't depend on the
    // order.
    if (a.kind == Joined) return Overlap(b, frameB, a, frameA);
    const auto isPlain = [](const Solid& solid) {
        return solid.kind == Box || solid.kind == Sphere || solid.kind == Capsule;
    };
    // For a ball it is enough to know how far its center is from the other solid.
    if (a.kind == Sphere && isPlain(b)) return b.MeetsBall(frameB, (frameA * a.pose).position, a.radius);
    if (b.kind == Sphere && isPlain(a)) return a.MeetsBall(frameA, (frameB * b.pose).position, b.radius);
    if (a.kind == Box && b.kind == Box) return BoxesOverlap(a, frameA, b, frameB);
    // A hull whose middle lies within a ball overlaps it. That settles most of what a blast reaches.
    const auto holdsMiddle = [](const Solid& ball, const Pose& ballFrame, const Solid& other, const Pose& frame) {
        // The middle of a hull is its center of mass, which lies inside it as a hull is convex. A
        // middle outside the ball proves nothing, so the tests below still follow.
        const Vector3 way = (ballFrame * ball.pose).position - (frame * other.Middle()).position;
        return ball.kind == Sphere && other.kind == Hull && way.SqrLength() < ball.radius * ball.radius;
    };
    if (holdsMiddle(a, frameA, b, frameB) || holdsMiddle(b, frameB, a, frameA)) return true;
    if (!a.RoughBounds(frameA).Intersects(b.RoughBounds(frameB))) return false;
    if (a.kind == Box && b.kind == Hull)
        if (const auto reaches = CornersReach(a, frameA, b, frameB)) return *reaches;
    if (b.kind == Box && a.kind == Hull)
        if (const auto reaches = CornersReach(b, frameB, a, frameA)) return *reaches;
    bool overlap = false;
    VisitPairs(a, frameA, b, frameB, false, [&](const Piece& pieceA, const Piece& pieceB) {
        Gap gap;
        // Measure fails when the cores touch or overlap, which counts as overlapping. Otherwise
        // the rounding around the cores decides. Returning true ends the search.
        return overlap = !Measure(pieceA, pieceB, gap) || gap.distance < 0;
    });
    return overlap;
}

// Also finds the way out: moving a along way by depth takes the deepest pair of pieces apart. The
// ways of several pairs aren't combined, so others may still overlap after that move. The way is
// left unset when nothing overlaps.
bool Overlap(const Solid& a, const Pose& frameA, const Solid& b, const Pose& frameB, Vector3& way, float& depth) {
    depth = 0;
    VisitPairs(a, frameA, b, frameB, true, [&](const Piece& pieceA, const Piece& pieceB) {
        Vector3 out;
        float deep;
        if (Penetration(pieceA, pieceB, out, deep) && deep > depth) {
            depth = deep;
            way = out;
        }
        // Goes on through all pairs, since a later one may be deeper.
        return false;
    });
    return depth > 0;
}

// --- Meshes ---

std::shared_ptr<const Hull> Hull::Around(const Mesh& mesh) {
    // Without points there is nothing to enclose, and callers get null.
    if (mesh.vertices.empty()) return nullptr;
    Bounds bounds = mesh.GetBounds();
    std::vector<btVector3> points;
    for (Vector3 vertex : mesh.vertices) points.push_back(ToBullet(vertex));
    // Bullet's hulls need a volume: a flat mesh gets a little thickness.
    constexpr float thinnest = 0.005f;
    // Each thin axis doubles the points and moves the two sets apart. A flat square of 4 points
    // becomes 8, at 0.005 above and below it, and a single point becomes a small box after all
    // three axes.
    for (int axis = 0; axis < 3; ++axis) {
        if (bounds.extents[axis] >= thinnest) continue;
        // Taken before the loop, which makes the list longer.
        const size_t count = points.size();
        for (size_t i = 0; i < count; ++i) {
            points.push_back(points[i]);
            points[i][axis] -= thinnest;
            points.back()[axis] += thinnest;
        }
    }

    btConvexHullComputer computer;
    computer.compute(&points[0].x(), sizeof(btVector3), int(points.size()), 0, 0);
    // Thinned returns loose points without edges or faces, so the hull has to be computed once
    // more.
    if (computer.vertices.size() > 64) {
        points = Thinned(computer.vertices);
        computer.compute(&points[0].x(), sizeof(btVector3), int(points.size()), 0, 0);
    }
    if (computer.faces.size() < 4) {  // a slanted plane: the mesh's box is used in its place
        points.clear();
        for (int corner = 0; corner < 8; ++corner) {
            // Each bit of the number picks the side on one axis: corner 5 is binary 101, hence +x,
            // -y and +z.
            const Vector3 sign{corner & 1 ? 1.0f : -1.0f, corner & 2 ? 1.0f : -1.0f, corner & 4 ? 1.0f : -1.0f};
            const Vector3 half = Vector3::Max(bounds.extents, Vector3::One * thinnest);
            points.push_back(ToBullet(bounds.center + Vector3::Scale(sign, half)));
        }
        computer.compute(&points[0].x(), sizeof(btVector3), 8, 0, 0);
    }

    auto hull = std::make_shared<Hull>();
    for (int i = 0; i < computer.vertices.size(); ++i) hull->points.push_back(computer.vertices[i]);
    // Starts at a point of the hull, as bounds that start at the origin would take that in as
    // well.
    hull->bounds = {FromBullet(hull->points[0]), {}};
    for (const btVector3& point : hull->points) hull->bounds.Encapsulate(FromBullet(point));
    const Vector3 middle = bounds.center;
    // A point inside tells the outer side of each face. The middle isn't always one: it lies on the slope of a ramp.
    Vector3 inside;
    // The average of the corners of a convex hull lies within it. Like the sums below it is
    // relative to the middle, which keeps the numbers small for meshes far from their origin.
    for (const btVector3& point : hull->points) inside += (FromBullet(point) - middle) / float(hull->points.size());
    Vector3 weighted;
    for (int face = 0; face < computer.faces.size(); ++face) {
        const auto* first = &computer.edges[computer.faces[face]];
        const int a = first->getSourceVertex();
        Vector3 faceNormal;
        // Cuts the face into triangles that all start at corner a. A face a, 1, 2, 3 gives (a, 1,
        // 2) and (a, 2, 3), and the edge that leads back to a ends the loop.
        for (auto* edge = first->getNextEdgeOfFace(); edge->getTargetVertex() != a; edge = edge->getNextEdgeOfFace()) {
            int b = edge->getSourceVertex(), c = edge->getTargetVertex();
            const Vector3 pa = FromBullet(hull->points[a]) - middle, pb = FromBullet(hull->points[b]) - middle,
                          pc = FromBullet(hull->points[c]) - middle;
            Vector3 normal = Vector3::Cross(pb - pa, pc - pa);
            // The volume between this triangle and the middle. For a cube of half size 1 each of
            // the 12 triangles gives 4 / 6, together 8. If the middle is outside the hull some are
            // negative, and the sum is still right.
            float volume = Vector3::Dot(pa, normal) / 6;
            // Turns triangles that face the point inside, so that all are wound the same way with
            // their normals outwards.
            if (Vector3::Dot(pa - inside, normal) < 0) {
                std::swap(b, c);
                normal = -normal;
                volume = -volume;
            }
            hull->triangles.insert(hull->triangles.end(), {uint32_t(a), uint32_t(b), uint32_t(c)});
            hull->volume += volume;
            // The center of such a tetrahedron is a quarter of the sum of its corners, of which
            // the fourth is the middle itself and adds nothing.
            weighted += (pa + pb + pc) * (volume / 4);
            // These normals are as long as twice their triangles' area, so slivers hardly sway the
            // direction of the face.
            faceNormal += normal;
        }
        const float length = faceNormal.Length();
        // A face without area has no direction and so gets no plane.
        if (length == 0) continue;
        faceNormal /= length;
        // Planes are in the mesh's coordinates, without the solid's scale. Queries have to divide
        // their points by that scale before they compare.
        hull->planes.push_back({faceNormal, Vector3::Dot(faceNormal, FromBullet(hull->points[a]))});
    }
    hull->center = middle + (hull->volume > 0 ? weighted / hull->volume : Vector3::Zero);
    return hull;
}

// Copies the mesh's triangles and builds a search tree over them. Returns null when no usable
// triangle is left.
std::shared_ptr<const Surface> Surface::Of(const Mesh& mesh) {
    auto surface = std::make_shared<Surface>();
    surface->vertices = mesh.vertices;
    surface->triangles.reserve(mesh.triangles.size());
    for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
        const uint32_t* corner = &mesh.triangles[i];
        // Bullet reads the vertices through these numbers, so a triangle that points past the end
        // of the list is left out.
        if (std::max({corner[0], corner[1], corner[2]}) >= mesh.vertices.size()) continue;
        surface->triangles.insert(surface->triangles.end(), corner, corner + 3);
        const Vector3 &a = mesh.vertices[corner[0]], &b = mesh.vertices[corner[1]], &c = mesh.vertices[corner[2]];
        // Cleared by the first triangle kept that is upright or faces down, and not set again
        // after that.
        surface->facesUp &= Vector3::Cross(b - a, c - a).y > 0;
    }
    if (surface->triangles.empty()) return nullptr;
    btIndexedMesh part;
    part.m_numTriangles = int(surface->triangles.size() / 3);
    // Bullet keeps these pointers and doesn't copy the lists, so neither vertices nor triangles
    // may change or move from here on. The tree in turn refers to the view, which stays where it
    // is as the surface is already on the heap.
    part.m_triangleIndexBase = reinterpret_cast<const unsigned char*>(surface->triangles.data());
    part.m_triangleIndexStride = 3 * sizeof(int);
    part.m_numVertices = int(surface->vertices.size());
    part.m_vertexBase = reinterpret_cast<const unsigned char*>(surface->vertices.data());
    part.m_vertexStride = sizeof(Vector3);
    surface->view.addIndexedMesh(part);
    surface->tree = std::make_unique<btBvhTriangleMeshShape>(&surface->view, true);
    surface->bounds = mesh.GetBounds();
    return surface;
}

// Stores the bounds of each part next to it, in the joined solid's own coordinates, for the
// searches that skip far parts. Needs at least one solid: at(0) throws when the list is empty.
Joined::Joined(std::vector<Solid> solids) : bounds(solids.at(0).GetBounds({})) {
    for (Solid& solid : solids) {
        // Taken before the solid is moved into the list.
        const Bounds its = solid.GetBounds({});
        bounds.Encapsulate(its);
        parts.push_back({std::move(solid), its});
    }
}

// Builds the shape at the first call and returns the same one from then on. It belongs to this
// object and lasts as long.
btCollisionShape& Joined::SharedShape() const {
    if (!shape) {
        Solid whole;
        whole.kind = Solid::Kind::Joined;
        // A pointer without an owner: the temporary solid refers to this object without keeping it
        // alive or deleting it.
        whole.joined = {std::shared_ptr<void>(), this};
        shape = whole.MakeShape();
    }
    return *shape;
}

// --- Distances ---

bool Measure(const Piece& a, const Piece& b, Gap& gap) {
    // Each piece is a core with a rounding of its radius around it. The cores are measured, and
    // the radii are taken off afterwards.
    btGjkEpaSolver2::sResults result;
    const btVector3 guess = a.pose.getOrigin() - b.pose.getOrigin();
    if (!btGjkEpaSolver2::Distance(a.core, a.pose, b.core, b.pose, guess, result)) return false;
    const Vector3 onA = FromBullet(result.witnesses[0]), onB = FromBullet(result.witnesses[1]);
    const float apart = (onA - onB).Length();
    // Where the cores touch, the direction between them is lost. Like overlapping cores this
    // returns false, and callers take that as an overlap.
    if (apart < 1e-6f) return false;
    gap.normal = (onA - onB) / apart;
    // Negative when just the roundings overlap: cores 1.5 apart with radii of 1 each give -0.5.
    // The normal points from b to a.
    gap.distance = apart - a.radius - b.radius;
    gap.pointB = onB + gap.normal * b.radius;
    return true;
}

// Tries Measure first, which settles the shallow case where only the roundings overlap. Bullet's
// slower search for the depth runs just when the cores themselves meet. Moving a along way by
// depth takes the two apart.
bool Penetration(const Piece& a, const Piece& b, Vector3& way, float& depth) {
    Gap gap;
    if (Measure(a, b, gap)) {
        if (gap.distance >= 0) return false;
        way = gap.normal;
        depth = -gap.distance;
        return true;
    }
    btGjkEpaSolver2::sResults result;
    const btVector3 guess = a.pose.getOrigin() - b.pose.getOrigin();
    if (!btGjkEpaSolver2::Penetration(a.core, a.pose, b.core, b.pose, guess, result, false)) return false;
    const Vector3 out = FromBullet(result.witnesses[1] - result.witnesses[0]);
    const float length = out.Length();
    // When the two points coincide there is no direction between them, so up is used.
    way = length > 1e-6f ? out / length : Vector3::Up;
    // The cores have to part first, and then both roundings as well.
    depth = length + a.radius + b.radius;
    return true;
}

// --- Solids ---

Pose Solid::Middle() const { return kind == Kind::Hull ? pose * Pose{Vector3::Scale(hull->center, size), {}} : pose; }

// The shape's origin is the solid's Middle, so whoever places it must use that and not the plain
// pose, as the joined case does for its parts.
std::unique_ptr<btCollisionShape> Solid::MakeShape() const {
    switch (kind) {
        case Kind::Box: return std::make_unique<btBoxShape>(ToBullet(size));
        case Kind::Sphere: return std::make_unique<btSphereShape>(radius);
        // Bullet wants the whole distance between the centers of the round ends, while length is
        // half of it.
        case Kind::Capsule: return std::make_unique<btCapsuleShape>(radius, length * 2);
        case Kind::Hull: {
            auto shape = std::make_unique<btConvexHullShape>();
            // Moves the center of mass to the origin. Passing false puts off the update of the
            // bounds, which the call after the loop does once for all points.
            for (const btVector3& point : hull->points)
                shape->addPoint(ToBullet(Vector3::Scale(FromBullet(point) - hull->center, size)), false);
            shape->recalcLocalAabb();
            shape->setMargin(hullMargin);
            return shape;
        }
        // Refers to the surface's tree without owning it, so the surface must outlive this shape.
        case Kind::Surface: return std::make_unique<btScaledBvhTriangleMeshShape>(surface->tree.get(), ToBullet(size));
        case Kind::Joined: {
            // Bullet's compound doesn't delete its children, so this type holds them and they go
            // together with it.
            struct Shape : btCompoundShape {
                std::vector<std::unique_ptr<btCollisionShape>> own;
            };
            auto shape = std::make_unique<Shape>();
            for (const auto& part : joined->parts)
                shape->addChildShape(ToBullet(part.solid.Middle()),
                                     shape->own.emplace_back(part.solid.MakeShape()).get());
            return shape;
        }
        case Kind::Nothing: break;
    }
    // Callers get a shape for every kind, also for one without any extent.
    return std::make_unique<btEmptyShape>();
}

// Size holds half extents for a box, hence the factor 8, but a scale for hulls and surfaces. Such
// a scale may be negative, for a mirrored solid, and its sign is dropped.
float Solid::Volume() const {
    switch (kind) {
        case Kind::Box: return 8 * size.x * size.y * size.z;
        case Kind::Sphere: return 4 * Pi / 3 * radius * radius * radius;
        // A ball of this radius plus a cylinder that is 2 * length long.
        case Kind::Capsule: return Pi * radius * radius * (4 * radius / 3 + 2 * length);
        case Kind::Hull: return std::abs(size.x * size.y * size.z) * hull->volume;
        case Kind::Surface: {
            // An open surface encloses nothing, so the volume of its bounding box is used. For a
            // flat one that is 0.
            const Vector3 full = Vector3::Scale(surface->bounds.Size(), size);
            return std::abs(full.x * full.y * full.z);
        }
        case Kind::Joined: {
            float sum = 0;
            // Where parts overlap, the shared space counts more than once.
            for (const auto& part : joined->parts) sum += part.solid.Volume();
            return sum;
        }
        case Kind::Nothing: break;
    }
    return 0;
}

// Goes through all points of a hull for tight bounds, where RoughBounds is quicker. Surfaces and
// joined solids turn their stored box, which may come out too large.
Bounds Solid::GetBounds(const Pose& frame) const {
    const Pose place = frame * pose;
    switch (kind) {
        case Kind::Box: return Turned({Vector3::Zero, size}, place);
        case Kind::Sphere: return {place.position, Vector3::One * radius};
        case Kind::Capsule: {
            const Vector3 end = place.rotation * Vector3(0, length);
            return {place.position, Vector3(std::abs(end.x), std::abs(end.y), std::abs(end.z)) + Vector3::One * radius};
        }
        case Kind::Hull: {
            auto corner = [&](const btVector3& point) {
                return place.position + place.rotation * Vector3::Scale(FromBullet(point), size);
            };
            Bounds bounds{corner(hull->points[0]), {}};
            for (const btVector3& point : hull->points) bounds.Encapsulate(corner(point));
            return bounds;
        }
        case Kind::Surface: {
            // A negative scale swaps the ends: 1 to 3 scaled by -1 gives -1 and -3. Both are
            // therefore sorted again before they become a box.
            const Vector3 one = Vector3::Scale(surface->bounds.Min(), size),
                          other = Vector3::Scale(surface->bounds.Max(), size);
            return Turned(Bounds::FromMinMax(Vector3::Min(one, other), Vector3::Max(one, other)), place);
        }
        case Kind::Joined: return Turned(joined->bounds, place);
        case Kind::Nothing: break;
    }
    return {place.position, {}};
}

// Turns the hull's stored box and doesn't visit its points. The result encloses the hull but can
// be larger, so it can show that two solids are apart, not that they meet.
Bounds Solid::RoughBounds(const Pose& frame) const {
    if (kind != Kind::Hull) return GetBounds(frame);
    const Vector3 one = Vector3::Scale(hull->bounds.Min(), size), other = Vector3::Scale(hull->bounds.Max(), size);
    return Turned(Bounds::FromMinMax(Vector3::Min(one, other), Vector3::Max(one, other)), frame * pose);
}

// Point and result are in the solid's own coordinates, before its pose. Returns false when the
// point lies inside, and callers must not use closest then. A surface has no inside and so returns
// true, as does a solid of no kind, with the origin.
bool Solid::ClosestLocal(Vector3 point, Vector3& closest) const {
    switch (kind) {
        case Kind::Box: {
            closest = Vector3::Max(-size, Vector3::Min(size, point));
            // Limiting a coordinate that is within range returns that same number, so the exact
            // comparison tells whether the point was outside.
            return closest.x != point.x || closest.y != point.y || closest.z != point.z;
        }
        case Kind::Sphere:
        case Kind::Capsule: {
            // A ball is treated as a capsule, which holds as long as its length is 0. With radius
            // 1 and length 2, the point (0, 5, 0) has (0, 2, 0) nearest on the axis, is 3 away
            // from it and gets (0, 3, 0).
            const Vector3 onAxis{0, std::clamp(point.y, -length, length), 0};
            const float away = (point - onAxis).Length();
            if (away <= radius) return false;
            closest = onAxis + (point - onAxis) * (radius / away);
            return true;
        }
        case Kind::Hull: {
            // The planes don't know the scale, so the point is brought to them. The distances
            // below are measured with the scale, because an uneven one changes which point is
            // closest.
            const Vector3 unscaled = Divided(point, size);
            if (std::all_of(hull->planes.begin(), hull->planes.end(), [&](const Hull::Plane& plane) {
                    return Vector3::Dot(plane.normal, unscaled) <= plane.distance;
                }))
                return false;
            float nearest = INFINITY;
            auto corner = [&](size_t i) { return Vector3::Scale(FromBullet(hull->points[hull->triangles[i]]), size); };
            for (size_t i = 0; i < hull->triangles.size(); i += 3) {
                const Vector3 candidate = ClosestOnTriangle(point, corner(i), corner(i + 1), corner(i + 2));
                const float distance = (candidate - point).SqrLength();
                if (distance >= nearest) continue;
                nearest = distance;
                closest = candidate;
            }
            return true;
        }
        case Kind::Surface: {
            // Goes through every triangle without the tree, so the cost grows with the size of the
            // mesh.
            float nearest = INFINITY;
            for (size_t i = 0; i < surface->triangles.size(); i += 3) {
                auto corner = [&](size_t k) {
                    return Vector3::Scale(surface->vertices[surface->triangles[i + k]], size);
                };
                const Vector3 candidate = ClosestOnTriangle(point, corner(0), corner(1), corner(2));
                const float distance = (candidate - point).SqrLength();
                if (distance >= nearest) continue;
                nearest = distance;
                closest = candidate;
            }
            return true;
        }
        case Kind::Joined: {
            float nearest = INFINITY;
            for (const auto& [part, bounds] : joined->parts) {
                // The distance to a part's bounds is at most that to the part itself, so a part
                // whose bounds are no nearer than the best so far can be skipped.
                if ((bounds.ClosestPoint(point) - point).SqrLength() >= nearest) continue;
                const Vector3 candidate = part.ClosestPoint({}, point);
                const float distance = (candidate - point).SqrLength();
                // ClosestPoint returns the point itself when it is inside a part, which makes the
                // difference exactly 0. Inside one part is inside the whole.
                if (distance == 0) return false;
                if (distance >= nearest) continue;
                nearest = distance;
                closest = candidate;
            }
            return true;
        }
        case Kind::Nothing: break;
    }
    closest = {};
    return true;
}

// Returns the given point unchanged when it lies within the solid.
Vector3 Solid::ClosestPoint(const Pose& frame, Vector3 point) const {
    const Pose place = frame * pose;
    Vector3 closest;
    if (!ClosestLocal(place.rotation.Inverse() * (point - place.position), closest)) return point;
    return place.position + place.rotation * closest;
}

// Adds to both lists and keeps what they hold. The new corners count from first, so that several
// solids can share one list.
void Solid::AppendTriangles(const Pose& frame, std::vector<Vector3>& vertices, std::vector<uint32_t>& triangles) const {
    const Pose place = frame * pose;
    const uint32_t first = uint32_t(vertices.size());
    auto add = [&](Vector3 local) { vertices.push_back(place.position + place.rotation * local); };
    switch (kind) {
        case Kind::Nothing: break;
        case Kind::Box: {
            for (int corner = 0; corner < 8; ++corner)
                add({corner & 1 ? size.x : -size.x, corner & 2 ? size.y : -size.y, corner & 4 ? size.z : -size.z});
            // Two triangles for each side, wound so that their normals point outwards: 0, 2, 1
            // faces -z.
            for (uint32_t corner : {0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 1, 4, 1, 5, 4,
                                    2, 6, 3, 3, 6, 7, 0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5})
                triangles.push_back(first + corner);
            break;
        }
        case Kind::Sphere:
        case Kind::Capsule: {
            // Rings from the bottom to the top; the two in the middle are the ends of the cylinder.
            constexpr uint32_t around = 12, rings = 8;
            for (uint32_t ring = 0; ring < rings; ++ring) {
                // The 8 rings stand at -90, -60, -30, 0, 0, 30, 60 and 90 degrees. The number is
                // lowered by one from the fifth on, so that 0 occurs twice, once for each end of
                // the cylinder. The first and last ring shrink to a point, so some triangles there
                // have no area.
                const float angle = Pi * (ring < rings / 2 ? ring : ring - 1) / (rings - 2) - Pi / 2;
                const float height = std::sin(angle) * radius + (ring < rings / 2 ? -length : length);
                for (uint32_t i = 0; i < around; ++i) {
                    const float turn = 2 * Pi * i / around;
                    add({std::cos(turn) * std::cos(angle) * radius, height, std::sin(turn) * std::cos(angle) * radius});
                }
            }
            for (uint32_t ring = 0; ring + 1 < rings; ++ring) {
                for (uint32_t i = 0; i < around; ++i) {
                    // The remainder leads from the last point of a ring back to its first.
                    const uint32_t a = first + ring * around + i, b = first + ring * around + (i + 1) % around;
                    triangles.insert(triangles.end(), {a, a + around, b, b, a + around, b + around});
                }
            }
            break;
        }
        case Kind::Hull:
        case Kind::Surface: {
            // An odd number of negative scales mirrors the mesh, which would turn its triangles
            // inside out. Two corners of each are swapped below to make up for it.
            const bool inverted = kind == Kind::Surface && size.x * size.y * size.z < 0;
            if (kind == Kind::Hull) {
                for (const btVector3& point : hull->points) add(Vector3::Scale(FromBullet(point), size));
                for (uint32_t corner : hull->triangles) triangles.push_back(first + corner);
            } else {
                for (Vector3 vertex : surface->vertices) add(Vector3::Scale(vertex, size));
                for (int corner : surface->triangles) triangles.push_back(first + corner);
            }
            if (inverted || (kind == Kind::Hull && size.x * size.y * size.z < 0))
                for (size_t i = triangles.size(); i > 2; i -= 3) {
                    // Triangles from before this call use corners below first. They belong to
                    // other solids and must keep their winding, so the walk back from the end
                    // stops there.
                    if (triangles[i - 1] < first) break;
                    std::swap(triangles[i - 1], triangles[i - 2]);
                }
            break;
        }
        case Kind::Joined:
            for (const auto& part : joined->parts) part.solid.AppendTriangles(place, vertices, triangles);
            break;
    }
}

// Calls visit(solid, frame) for the parts that a ray may meet which is `around` thick. The visitor may shorten
// `longest`.
template <class Visit>
static void VisitAlong(const Joined& joined, const Pose& place, const Ray& ray, float around, const float& longest,
                       Visit visit) {
    const Quaternion back = place.rotation.Inverse();
    const Vector3 from = back * (ray.origin - place.position), direction = back * ray.direction;
    // Widens each box by the ray's thickness and a little more, so that a flat part or rounding
    // doesn't let the ray slip by.
    const Vector3 more = Vector3::One * (around + 0.001f);
    for (const auto& [part, bounds] : joined.parts) {
        float enter, exit;
        Vector3 unused;
        // The limit is a reference, so a hit that shortens it spares the parts behind. Boxes that
        // lie wholly behind the start are left out too.
        if (RayBox(from - bounds.center, direction, bounds.extents + more, enter, exit, unused) && exit >= 0 &&
            enter <= longest)
            visit(part, place);
    }
}

// The ray's direction must have length 1 for distance to be in metres. A start inside a box, ball,
// capsule or hull is a miss. Distance may have been written even when this returns false, so it
// means nothing then.
bool Solid::Raycast(const Pose& frame, const Ray& ray, float longest, float& distance, Vector3& normal) const {
    const Pose place = frame * pose;
    const Quaternion back = place.rotation.Inverse();
    const Vector3 from = back * (ray.origin - place.position), direction = back * ray.direction;
    Vector3 local;
    switch (kind) {
        case Kind::Nothing: return false;
        case Kind::Box: {
            float exit;
            if (!RayBox(from, direction, size, distance, exit, local) || distance < 0) return false;
            break;
        }
        case Kind::Sphere:
            if (!RaySphere(from, direction, radius, distance)) return false;
            local = (from + direction * distance) / radius;
            break;
        case Kind::Capsule:
            if (!RayCapsule(from, direction, radius, length, distance, local)) return false;
            break;
        case Kind::Hull: {
            // Dividing start and direction by the same scale leaves the distance along the ray as
            // it was, so no conversion back is needed.
            const Vector3 start = Divided(from, size), way = Divided(direction, size);
            float exit = INFINITY;
            distance = -INFINITY;
            for (const Hull::Plane& plane : hull->planes) {
                // Height is how far the start lies outside the plane, and falling how fast the ray
                // comes closer. For a plane at y = 1, a start at y = 4 and a direction straight
                // down they are 3 and 1, so it is crossed at 3.
                const float height = Vector3::Dot(plane.normal, start) - plane.distance;
                const float falling = -Vector3::Dot(plane.normal, way);
                if (std::abs(falling) < 1e-12f) {
                    if (height > 0) return false;
                } else if (falling < 0) {
                    // The ray leaves through this plane: the earliest such crossing ends its
                    // stretch inside.
                    exit = std::min(exit, height / falling);
                } else if (height / falling > distance) {
                    distance = height / falling;
                    local = plane.normal;
                }
            }
            // It starts inside, has the hull behind it, or leaves past one plane before it has
            // entered through all others.
            if (distance < 0 || distance > exit) return false;
            // Normals scale the opposite way to points. With scale (2, 1, 1) the normal (0.707,
            // 0.707, 0) becomes (0.447, 0.894, 0), as the slope gets gentler.
            local = Divided(local, size).Normalized();
            break;
        }
        case Kind::Surface: {
            // Only the stretch within the bounds is searched, which also keeps the numbers small.
            const Vector3 low = Vector3::Scale(surface->bounds.Min(), size),
                          high = Vector3::Scale(surface->bounds.Max(), size);
            const Bounds bounds = Bounds::FromMinMax(Vector3::Min(low, high), Vector3::Max(low, high));
            float enter, exit;
            Vector3 unused;
            // A flat surface has bounds without thickness, which rounding could make the ray miss.
            const Vector3 half = bounds.extents + Vector3::One * 0.01f;
            if (!RayBox(from - bounds.center, direction, half, enter, exit, unused) || exit < 0 || enter > longest)
                return false;
            enter = std::max(enter, 0.0f);
            exit = std::min(exit, longest);
            const Vector3 start = from + direction * enter, end = from + direction * exit;
            struct Callback : btTriangleCallback {
                Vector3 start, direction, scale, normal;
                float nearest;
                bool inverted;
                void processTriangle(btVector3* corners, int, int) override {
                    const Vector3 a = Vector3::Scale(FromBullet(corners[0]), scale);
                    const Vector3 ab = Vector3::Scale(FromBullet(corners[1]), scale) - a,
                                  ac = Vector3::Scale(FromBullet(corners[2]), scale) - a;
                    // Mirroring turns the cross product around, and the sign restores the side
                    // that the triangle faces.
                    const Vector3 out = Vector3::Cross(ab, ac) * (inverted ? -1.0f : 1.0f);
                    const float facing = -Vector3::Dot(out, direction);
                    if (facing <= 0) return;  // the ray comes from behind the triangle, or along it
                    const Vector3 offset = start - a;
                    // Both numbers contain the length of out, which cancels, so the normal needn't
                    // be brought to length 1 for each triangle.
                    const float t = Vector3::Dot(out, offset) / facing;
                    if (t < 0 || t >= nearest) return;
                    const Vector3 at = offset + direction * t;
                    const float scaleTo = out.SqrLength(), sign = inverted ? -1.0f : 1.0f;
                    // The shares of ab and ac at the hit, times the squared length of out. With ab
                    // = (1, 0, 0), ac = (0, 1, 0) and at = (0.25, 0.5, 0) they are 0.25 and 0.5 of
                    // 1, which is inside as neither is negative and the sum stays below 1.
                    const float u = Vector3::Dot(Vector3::Cross(at, ac), out) * sign,
                                v = Vector3::Dot(Vector3::Cross(ab, at), out) * sign;
                    const float slack = -1e-5f * scaleTo;  // no gaps between neighbours
                    if (u < slack || v < slack || u + v > scaleTo - slack) return;
                    nearest = t;
                    normal = out;
                }
            } callback;
            callback.start = start;
            callback.direction = direction;
            callback.scale = size;
            // Counts from the clipped start, with a little extra so that a triangle right at the
            // end isn't lost to rounding.
            callback.nearest = exit - enter + 1e-4f;
            callback.inverted = size.x * size.y * size.z < 0;
            // The tree holds the vertices without scale, so the stretch is divided by it. The
            // callback scales the corners again and measures in metres.
            surface->tree->performRaycast(&callback, ToBullet(Divided(start, size)), ToBullet(Divided(end, size)));
            // The normal stays zero until a triangle is hit.
            if (callback.normal.SqrLength() == 0) return false;
            distance = enter + callback.nearest;
            local = callback.normal / callback.normal.Length();
            break;
        }
        case Kind::Joined: {
            bool hit = false;
            // VisitAlong reads this same variable as its limit, so each hit narrows the search for
            // the parts that follow.
            distance = longest;
            VisitAlong(*joined, place, ray, 0, distance, [&](const Solid& part, const Pose& at) {
                float there;
                Vector3 out;
                // Of two parts at the same distance the first keeps the hit. The normal comes back
                // from the part already turned, so this case returns without the turn at the end.
                if (!part.Raycast(at, ray, distance, there, out) || (hit && there == distance)) return;
                distance = there;
                normal = out;
                hit = true;
            });
            return hit;
        }
    }
    normal = place.rotation * local;
    // Most kinds above haven't looked at longest yet, and the extra at the end of a surface's
    // stretch could reach past it.
    return distance <= longest;
}

// A convex solid lies wholly behind the plane through its closest point, so the sphere may advance up to that plane.
template <class Closest>
bool Solid::SweepSphere(const Ray& ray, float radius, float longest, Closest closest, float& distance, Vector3& point,
                        Vector3& normal) {
    // Moves the sphere on in steps that can't jump past a convex solid, and looks up the closest
    // point anew after each. The direction must have length 1. A sphere that overlaps at the
    // start, or whose center gets inside, returns false.
    distance = 0;
    for (int i = 0; i < 64; ++i) {
        const Vector3 center = ray.At(distance);
        if (!closest(center, point)) return false;
        const float away = (center - point).Length(), gap = away - radius;
        if (i == 0 && gap < -startSlack) return false;
        if (away > 0) normal = (center - point) / away;
        const float closing = -Vector3::Dot(ray.direction, normal);
        // It moves away from the plane or along it, so it won't reach what lies behind.
        if (closing <= 1e-6f) return false;
        if (gap < 1e-5f * (1 + radius)) return true;
        // The gap is measured straight towards the plane, and closing is the part of each metre
        // that leads there. With a gap of 4, a head-on sphere moves 4, and one at 45 degrees 4 /
        // 0.707 = 5.66.
        distance += gap / closing;
        if (distance > longest) return false;
    }
    // After 64 steps the sphere is still closing in and within range, which counts as a hit.
    return true;
}

// Joined solids take the nearest hit of their parts, a surface that of its triangles, and the
// other kinds are swept as a whole. Distance, point and normal mean something only when this
// returns true.
bool Solid::SphereCast(const Pose& frame, const Ray& ray, float sphere, float longest, float& distance, Vector3& point,
                       Vector3& normal) const {
    const Pose place = frame * pose;
    bool hit = false;
    if (kind == Kind::Joined) {
        distance = longest;
        VisitAlong(*joined, place, ray, sphere, distance, [&](const Solid& part, const Pose& near) {
            float there;
            Vector3 at, out;
            if (!part.SphereCast(near, ray, sphere, distance, there, at, out) || (hit && there == distance)) return;
            distance = there;
            point = at;
            normal = out;
            hit = true;
        });
        return hit;
    }
    const Quaternion back = place.rotation.Inverse();
    Ray local{back * (ray.origin - place.position), back * ray.direction};
    if (kind == Kind::Surface) {
        // No triangle lies farther from the start than this, so a very large or infinite longest
        // still gives a search box of finite size.
        const float reach = std::min(longest, (surface->bounds.center.Length() + surface->bounds.extents.Length()) *
                                                      std::max({std::abs(size.x), std::abs(size.y), std::abs(size.z)}) +
                                                  local.origin.Length() + sphere);
        // The upright box around the whole path of the sphere. For a long slanted path it takes in
        // many triangles that are far from it.
        Bounds region{local.origin, {}};
        region.Encapsulate(local.At(reach));
        region.extents += Vector3::One * (sphere + 0.01f);
        distance = longest;
        bool inside = false;
        VisitTriangles(region, [&](Vector3 a, Vector3 b, Vector3 c) {
            float there;
            Vector3 at, out;
            auto closest = [&](Vector3 center, Vector3& nearest) {
                nearest = ClosestOnTriangle(center, a, b, c);
                // A triangle has no inside. Each is swept by itself because a single triangle is
                // convex, which the mesh as a whole needn't be.
                return true;
            };
            Vector3 nearest = ClosestOnTriangle(local.origin, a, b, c);
            // One triangle that reaches into the sphere at the start spoils the whole cast, also
            // when others were hit before, as with the convex kinds.
            inside |= (nearest - local.origin).Length() < sphere - startSlack;
            if (inside || !SweepSphere(local, sphere, distance, closest, there, at, out) || there > distance) return;
            distance = there;
            point = at;
            normal = out;
            hit = true;
        });
        hit = hit && !inside;
    } else if (kind != Kind::Nothing) {
        hit = SweepSphere(
            local, sphere, longest, [&](Vector3 center, Vector3& nearest) { return ClosestLocal(center, nearest); },
            distance, point, normal);
    }
    point = place.position + place.rotation * point;
    normal = place.rotation * normal;
    return hit;
}

}  // namespace engine::detail
