#pragma once

#include <memory>
#include <vector>

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"
#include "engine/physics/NotCopied.h"
#include "engine/physics/PhysicsMaterial.h"

namespace engine {

namespace detail {
struct Solid;
}

// The solid shape of an object, scaled with it. It belongs to the nearest Body on its object or above. Without a body
// it is scenery, which stands still: the game may move it, but it pushes nothing.
//
// A trigger lets everything through and only reports what is inside. Shape questions (bounds, closest point, triangles)
// are also answered by a collider that is switched off or part of a template.
class Collider : public Component {
public:
    Collider();
    Collider(const Collider& original);
    ~Collider() override;

    bool IsTrigger() const { return trigger; }
    void SetTrigger(bool on);
    // Layers, as bits, whose objects a trigger notices; all at first. Must be set before the trigger is switched on.
    void SetNoticed(uint32_t layers) { noticed = layers; }
    const PhysicsMaterialRef& Material() const { return material; }  // null: the usual friction, no bounce
    void SetMaterial(PhysicsMaterialRef newMaterial);

    // The body that it is a part of, or null.
    Body* GetBody() const;

    Bounds GetBounds() const;
    // The point of the solid that is nearest to this one: the point itself when it lies inside.
    Vector3 ClosestPoint(Vector3 point) const;
    // Adds the surface to a list of corners and a list of triangles, in the world, clockwise seen from outside.
    void AppendTriangles(std::vector<Vector3>& vertices, std::vector<uint32_t>& triangles) const;

    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override;
    void OnLayerChanged() override;

protected:
    // The object's pose and scale within the frame for which the shape is made: a body's object or the world.
    struct Place {
        Pose pose;
        Vector3 scale = Vector3::One;
    };
    // `hull`: a mesh has to give its convex hull.
    virtual detail::Solid MakeSolid(const Place& place, bool hull) const = 0;
    // Must be called after every change of a value that MakeSolid uses.
    void ShapeChanged();

private:
    friend class Body;
    friend class CharacterController;
    friend class PhysicsWorld;
    friend class Wheel;
    struct Native;

    Place PlaceIn(const Transform* frame) const;  // null: the world
    detail::Solid WorldSolid() const;

    bool trigger = false;
    uint32_t noticed = ~0u;
    PhysicsMaterialRef material;
    detail::NotCopied<std::unique_ptr<Native>> native;
};

}  // namespace engine
