#pragma once

#include <BulletCollision/CollisionShapes/btConvexPointCloudShape.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>
#include <btBulletCollisionCommon.h>

#include <memory>
#include <vector>

#include "engine/math/Geometry.h"
#include "engine/render/Mesh.h"

namespace engine {

inline Pose operator*(const Pose& outer, const Pose& inner) {
    return {outer.position + outer.rotation * inner.position, outer.rotation * inner.rotation};
}
inline Pose Inverse(const Pose& pose) {
    const Quaternion back = pose.rotation.Inverse();
    return {back * -pose.position, back};
}

}  // namespace engine

// The shapes of colliders as plain geometry, for rays, sweeps and overlaps.
namespace engine::detail {

inline btVector3 ToBullet(Vector3 v) { return {v.x, v.y, v.z}; }
inline Vector3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline btTransform ToBullet(const Pose& pose) {
    const Quaternion& q = pose.rotation;
    return btTransform(btQuaternion(q.x, q.y, q.z, q.w), ToBullet(pose.position));
}
inline Pose FromBullet(const btTransform& transform) {
    const btQuaternion q = transform.getRotation();
    return {FromBullet(transform.getOrigin()), Quaternion(q.x(), q.y(), q.z(), q.w())};
}

// The tight convex hull of a mesh, in the mesh's own coordinates.
struct Hull {
    struct Plane {
        Vector3 normal;
        float distance;
    };
    std::vector<btVector3> points;
    std::vector<uint32_t> triangles;
    std::vector<Plane> planes;
    Vector3 center;  // centre of mass
    float volume = 0;
    Bounds bounds;

    // Null for a mesh without vertices.
    static std::shared_ptr<const Hull> Around(const Mesh& mesh);
};

// The triangles of a mesh with a tree to search them, in the mesh's own coordinates.
struct Surface {
    std::vector<Vector3> vertices;
    std::vector<int> triangles;
    btTriangleIndexVertexArray view;
    std::unique_ptr<btBvhTriangleMeshShape> tree;
    Bounds bounds;
    bool facesUp = true;  // all triangles do

    // Null for a mesh without triangles.
    static std::shared_ptr<const Surface> Of(const Mesh& mesh);
};

// A convex part of a solid for Bullet's distance functions: the true surface lies `radius` around the core.
struct Piece {
    const btConvexShape* core;
    btTransform pose;
    float radius;
};

// The shortest way between two pieces that are apart.
struct Gap {
    float distance;
    Vector3 pointB;  // the end of the way that lies on b
    Vector3 normal;  // from b to a
};
// Returns false when even the cores overlap.
bool Measure(const Piece& a, const Piece& b, Gap& gap);
// Tells how far, and which way, `a` has to move to be clear of `b`. Returns false when they do not overlap.
bool Penetration(const Piece& a, const Piece& b, Vector3& way, float& depth);

struct Joined;

// The shape of one collider. Its pose is relative to a frame: the body that the collider belongs to, or the world.
struct Solid {
    enum class Kind { Nothing, Box, Sphere, Capsule, Hull, Surface, Joined };

    Kind kind = Kind::Nothing;
    Pose pose;
    Vector3 size;      // a box: half its size; hull and surface: the scale of the mesh
    float radius = 0;  // sphere and capsule
    float length = 0;  // capsule, which lies along y: from the middle to the centre of a round end
    std::shared_ptr<const detail::Hull> hull;
    std::shared_ptr<const detail::Surface> surface;
    std::shared_ptr<const detail::Joined> joined;

    bool HasMass() const { return kind != Kind::Surface; }
    // Whether this is a surface without an underside: what is below it has sunk in.
    bool IsGround() const { return surface && surface->facesUp && size.x * size.y * size.z > 0; }
    // The centre of mass, turned like the solid. Shapes for Bullet are made about it.
    Pose Middle() const;
    std::unique_ptr<btCollisionShape> MakeShape() const;
    float Volume() const;

    Bounds GetBounds(const Pose& frame) const;
    // Bounds that are not tight round a turned hull, but quick to find however many corners it has.
    Bounds RoughBounds(const Pose& frame) const;
    Vector3 ClosestPoint(const Pose& frame, Vector3 point) const;
    void AppendTriangles(const Pose& frame, std::vector<Vector3>& vertices, std::vector<uint32_t>& triangles) const;

    // Whether this is a surface without a triangle in the region: what drives over the ground of a town is within its
    // bounds, but seldom near a triangle.
    bool IsSurfaceAwayFrom(const Pose& frame, const Bounds& region) const;
    // Whether the solid reaches into a ball.
    bool MeetsBall(const Pose& frame, Vector3 center, float reach) const;

    // Both return false when the ray starts inside. The normal has length 1.
    bool Raycast(const Pose& frame, const Ray& ray, float longest, float& distance, Vector3& normal) const;
    bool SphereCast(const Pose& frame, const Ray& ray, float radius, float longest, float& distance, Vector3& point,
                    Vector3& normal) const;

    // Calls visit(solid, frame) for each part of a joined solid that reaches into the region. Any other solid is
    // visited itself.
    template <class Visit> void VisitParts(const Pose& frame, const Bounds& region, Visit visit) const;

    // Calls visit(const Piece&) for the convex parts within the region. Region and pieces are relative to `origin`,
    // which lies near what is asked about, so that the numbers stay small. Of a large box only the part near the region
    // is shown, unless `whole` asks for it.
    template <class Visit>
    void VisitPieces(const Pose& frame, Vector3 origin, const Bounds& region, Visit visit, bool whole = false) const;

private:
    template <class Visit> void VisitTriangles(const Bounds& localRegion, Visit visit) const;
    template <class Closest>
    static bool SweepSphere(const Ray& ray, float radius, float longest, Closest closest, float& distance,
                            Vector3& point, Vector3& normal);
    bool ClosestLocal(Vector3 point, Vector3& closest) const;  // false when the point lies inside
};

// Several solids that are one: the walls of a house.
struct Joined {
    struct Part {
        Solid solid;
        Bounds bounds;
    };
    std::vector<Part> parts;
    Bounds bounds;

    explicit Joined(std::vector<Solid> solids);  // one at least
    // The shape for Bullet. The scenery of all worlds shares it, so its parts don't know to which collider they belong.
    btCollisionShape& SharedShape() const;

private:
    mutable std::unique_ptr<btCollisionShape> shape;
};

// The box around a box that is turned into another frame.
Bounds Turned(const Bounds& bounds, const Pose& pose);

bool Overlap(const Solid& a, const Pose& frameA, const Solid& b, const Pose& frameB);
// Also tells how far, and which way, `a` has to move to be clear of `b`.
bool Overlap(const Solid& a, const Pose& frameA, const Solid& b, const Pose& frameB, Vector3& way, float& depth);

template <class Visit> void Solid::VisitTriangles(const Bounds& localRegion, Visit visit) const {
    struct Callback : btTriangleCallback {
        const Solid& solid;
        Visit& visit;
        bool inverted;
        Callback(const Solid& solid, Visit& visit)
            : solid(solid), visit(visit), inverted(solid.size.x * solid.size.y * solid.size.z < 0) {}
        void processTriangle(btVector3* corners, int, int) override {
            Vector3 a = Vector3::Scale(FromBullet(corners[0]), solid.size);
            Vector3 b = Vector3::Scale(FromBullet(corners[1]), solid.size);
            Vector3 c = Vector3::Scale(FromBullet(corners[2]), solid.size);
            if (inverted) std::swap(b, c);
            visit(a, b, c);
        }
    } callback(*this, visit);
    auto divide = [](Vector3 v, Vector3 by) { return Vector3(v.x / by.x, v.y / by.y, v.z / by.z); };
    const Vector3 one = divide(localRegion.Min(), size), other = divide(localRegion.Max(), size);
    surface->tree->processAllTriangles(&callback, ToBullet(Vector3::Min(one, other)),
                                       ToBullet(Vector3::Max(one, other)));
}

template <class Visit> void Solid::VisitParts(const Pose& frame, const Bounds& region, Visit visit) const {
    if (kind != Kind::Joined) return visit(*this, frame);
    const Pose place = frame * pose;
    const Bounds near = Turned(region, Inverse(place));
    for (const auto& [part, bounds] : joined->parts)
        if (bounds.Intersects(near)) visit(part, place);
}

template <class Visit>
void Solid::VisitPieces(const Pose& frame, Vector3 origin, const Bounds& region, Visit visit, bool whole) const {
    Pose place = frame * pose;
    place.position -= origin;
    switch (kind) {
        case Kind::Nothing: break;
        case Kind::Box: {
            Bounds part{Vector3::Zero, size};
            if (!whole) {
                const Bounds near = Turned(region, Inverse(place));
                const Vector3 low = Vector3::Max(part.Min(), near.Min()), high = Vector3::Min(part.Max(), near.Max());
                if (low.x > high.x || low.y > high.y || low.z > high.z) return;
                part = Bounds::FromMinMax(low, high);
            }
            btBoxShape core(ToBullet(part.extents));
            core.setMargin(0);
            visit(Piece{&core, ToBullet(place * Pose{part.center, {}}), 0});
            break;
        }
        case Kind::Sphere: {
            btSphereShape core(radius);
            visit(Piece{&core, ToBullet(place), radius});
            break;
        }
        case Kind::Capsule: {
            btCapsuleShape core(radius, length * 2);
            visit(Piece{&core, ToBullet(place), radius});
            break;
        }
        case Kind::Hull: {
            btConvexPointCloudShape core(const_cast<btVector3*>(hull->points.data()), int(hull->points.size()),
                                         ToBullet(size), false);
            visit(Piece{&core, ToBullet(place), 0});
            break;
        }
        case Kind::Surface: {
            const btTransform transform = ToBullet(place);
            VisitTriangles(Turned(region, Inverse(place)), [&](Vector3 a, Vector3 b, Vector3 c) {
                btTriangleShape core(ToBullet(a), ToBullet(b), ToBullet(c));
                visit(Piece{&core, transform, 0});
            });
            break;
        }
        case Kind::Joined: {
            VisitParts({frame.position - origin, frame.rotation}, region, [&](const Solid& part, const Pose& near) {
                part.VisitPieces(near, Vector3::Zero, region, visit, whole);
            });
            break;
        }
    }
}

}  // namespace engine::detail
