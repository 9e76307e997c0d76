/*
 * Makes game objects from a model that has been read: one object for each part, with a mesh to see
 * and, if wanted, colliders. BuildModel first gets the looks, which are the meshes, materials and
 * collider shapes for one set of options, and then creates the objects and adds the components.
 * Looks are shared between objects through weak references in `made.looks`, so they live only as
 * long as something holds them. Collider shapes are worked out in the unscaled space of their
 * part; the scale comes in later, at two different places for hulls and for the other kinds.
 */
#include <algorithm>
#include <deque>

#include "engine/base/Memory.h"
#include "engine/base/Transform.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "engine/render/ModelMesher.h"
#include "engine/render/SeparateFaces.h"
#include "engine/render/Solids.h"

namespace engine {

namespace {

using ColliderKind = Model::ColliderKind;

// Metres by which a solid may stick out of a larger one without getting a collider of its own: handles, frames, lamps.
// Solids that stick out below, such as feet, always get one.
constexpr float detailHeight = 0.1f;

struct ColliderShape {
    ColliderKind kind = ColliderKind::None;
    Vector3 center = Vector3::Zero, size = Vector3::One;
    int axis = 1;
    MeshRef hull = nullptr;
};

// Only collects the triangles of the solids in one mesh; whether that is taken as convex is
// decided in AddCollider.
ColliderShape HullRound(const std::vector<const Model::Solid*>& solids, ColliderKind kind = ColliderKind::Hull) {
    ColliderShape shape{kind};
    shape.hull = std::make_shared<Mesh>();
    for (const Model::Solid* solid : solids) shape.hull->Append(solid->MakeMesh(false));
    return shape;
}

// Returns the axis (0 to 2) that a direction lies along, or -1 when it is slanted.
int AxisAlong(Vector3 direction) {
    // The limit allows a slant of about 0.8 degrees. The sign doesn't matter, as boxes and
    // capsules are the same from both ends.
    for (int axis = 0; axis < 3; ++axis)
        if (std::abs(direction[axis]) > 0.9999f) return axis;
    return -1;
}

// Box and capsule shapes carry no rotation, so they only fit solids that lie along the axes; a
// slanted one becomes a hull, whose vertices hold the turn. For a box turned by quarter turns the
// sides change places: with size (2, 1, 0.5) and a quarter turn about y, `right` lies along z and
// the shape gets (0.5, 1, 2).
ColliderShape ColliderOf(const Model::Solid& solid, ColliderKind kind) {
    const Vector3 right = solid.place.rotation * Vector3::Right, up = solid.place.rotation * Vector3::Up,
                  forward = solid.place.rotation * Vector3::Forward;
    ColliderShape shape{kind, solid.place.position, solid.size};
    if (kind == ColliderKind::Box) {
        const int x = AxisAlong(right), y = AxisAlong(up), z = AxisAlong(forward);
        if (x < 0 || y < 0 || z < 0) return HullRound({&solid});
        shape.size[x] = solid.size.x;
        shape.size[y] = solid.size.y;
        shape.size[z] = solid.size.z;
    } else if (kind == ColliderKind::Capsule) {
        shape.axis = AxisAlong(up);
        if (shape.axis < 0) return HullRound({&solid});
    } else if (kind == ColliderKind::Hull || kind == ColliderKind::Mesh) {
        return HullRound({&solid}, kind);
    }
    return shape;
}

// A box that narrows towards its top and a ball with unequal sides no longer match the simple
// shapes, so they get a hull.
ColliderKind NaturalKind(const Model::Solid& solid) {
    const Vector3 size = solid.size;
    switch (solid.shape) {
        case Model::Shape::Box: return solid.top == Vector2::One ? ColliderKind::Box : ColliderKind::Hull;
        case Model::Shape::Ball: return size.x == size.y && size.y == size.z ? ColliderKind::Ball : ColliderKind::Hull;
        case Model::Shape::Capsule: return ColliderKind::Capsule;
        default: return ColliderKind::Hull;
    }
}

// Replaces each box with openings by the solid boxes round them.
std::vector<Model::Solid> WithoutOpenings(const std::vector<Model::Solid>& solids) {
    std::vector<Model::Solid> whole;
    for (const Model::Solid& solid : solids) {
        // A solid with a collider kind of its own stays whole, since that kind is meant for all of
        // it.
        if (solid.openings.empty() || solid.collider) {
            whole.push_back(solid);
            continue;
        }
        Model::Solid piece = solid;
        piece.openings.clear();
        for (const Rect& rect : Solids::Around({solid.size.x, solid.size.y}, solid.openings)) {
            piece.size = {rect.width, rect.height, solid.size.z};
            // The rectangles are relative to the middle of the box, so their centres turn with it.
            piece.place.position =
                solid.place.position + solid.place.rotation * Vector3(rect.Center().x, rect.Center().y, 0);
            whole.push_back(piece);
        }
    }
    return whole;
}

// A kind set for the whole part gives a single shape round all its solids, whatever they ask for
// themselves. Otherwise each solid gets its own shape, unless it is switched off or counts as a
// detail of a larger one.
std::vector<ColliderShape> CollidersOf(const Model::Part& part) {
    std::vector<ColliderShape> shapes;
    if (part.solids.empty() || part.collider == ColliderKind::None) return shapes;
    if (part.collider) {
        std::vector<const Model::Solid*> solids;
        for (const Model::Solid& solid : part.solids) solids.push_back(&solid);
        ColliderShape shape =
            HullRound(solids, *part.collider == ColliderKind::Mesh ? ColliderKind::Mesh : ColliderKind::Hull);
        // For a box, ball or capsule the hull only served to measure the part and is dropped here.
        if (shape.kind != *part.collider) {
            const Bounds bounds = shape.hull->GetBounds();
            shape = {*part.collider, bounds.center, bounds.Size()};
            if (shape.kind == ColliderKind::Capsule) {
                Vector3& size = shape.size;
                // A capsule lies along the longest side. From bounds of (0.4, 1.8, 0.3) it gets
                // axis 1 and height 1.8; that side is then set to 0, so that the maximum finds the
                // thicker of the other two, 0.4, as the diameter.
                shape.axis = size.x > std::max(size.y, size.z) ? 0 : size.y > size.z ? 1 : 2;
                const float height = size[shape.axis];
                size[shape.axis] = 0;
                size = {std::max({size.x, size.y, size.z}), height, 0};
            }
        }
        return {shape};
    }
    const std::vector<Model::Solid> solids = WithoutOpenings(part.solids);
    std::vector<Bounds> bounds;
    for (const Model::Solid& solid : solids) bounds.push_back(solid.MakeMesh(false).GetBounds());
    auto volume = [&](size_t i) { return bounds[i].extents.x * bounds[i].extents.y * bounds[i].extents.z; };
    // A detail fits into the bounds of a larger solid, widened by 0.1 at the sides and the top but
    // only by 0.005 below. The volume must be strictly larger, or two equal solids in one place
    // would rule each other out and leave no collider. Solids without a collider are passed over,
    // as they can't stand in for another.
    auto isDetail = [&](size_t i) {
        for (size_t k = 0; k < bounds.size(); ++k) {
            if (solids[k].collider == ColliderKind::None) continue;
            const Vector3 margin = Vector3::One * detailHeight;
            const Bounds around = Bounds::FromMinMax(bounds[k].Min() - margin.WithY(0.005f), bounds[k].Max() + margin);
            if (volume(k) > volume(i) && around.Contains(bounds[i].Min()) && around.Contains(bounds[i].Max()))
                return true;
        }
        return false;
    };
    for (size_t i = 0; i < solids.size(); ++i) {
        const Model::Solid& solid = solids[i];
        const ColliderKind kind = solid.collider ? *solid.collider
                                  : isDetail(i)  ? ColliderKind::None
                                                 : NaturalKind(solid);
        if (kind != ColliderKind::None) shapes.push_back(ColliderOf(solid, kind));
    }
    return shapes;
}

void AddCollider(const ColliderShape& shape, GameObject& object, float scale) {
    const Vector3 size = shape.size * scale, center = shape.center * scale;
    switch (shape.kind) {
        case ColliderKind::Box:
            object.AddComponent<BoxCollider>([&](BoxCollider& box) {
                box.SetCenter(center);
                box.SetSize(size);
            });
            break;
        case ColliderKind::Ball:
            object.AddComponent<SphereCollider>([&](SphereCollider& ball) {
                ball.SetCenter(center);
                ball.SetRadius(std::max({size.x, size.y, size.z}) / 2);
            });
            break;
        case ColliderKind::Capsule:
            object.AddComponent<CapsuleCollider>([&](CapsuleCollider& capsule) {
                capsule.SetCenter(center);
                capsule.SetRadius(size.x / 2);
                capsule.SetHeight(size.y);
                capsule.SetAxis(shape.axis);
            });
            break;
        case ColliderKind::Hull:
        case ColliderKind::Mesh:
            object.AddComponent<MeshCollider>([&](MeshCollider& hull) {
                hull.SetConvex(shape.kind == ColliderKind::Hull);
                // Not scaled here: GetLooks has already put the scale into the vertices.
                hull.SetMesh(shape.hull);
            });
            break;
        case ColliderKind::None: break;
    }
}

}  // namespace

// What objects built from the same model with equal options have in common. `parts` runs parallel
// to Model::parts, and BuildModel uses one index for both.
struct Model::Looks {
    struct Part {
        MeshRef mesh;  // null when there is nothing to see
        std::vector<MaterialRef> materials;
        std::vector<ColliderShape> colliders;
    };
    std::vector<Part> parts;
};

// In processes that make many worlds, as tests do, keeps the newest looks although no object has them: the next world
// needs most of them again.
static void KeepForAWhile(std::shared_ptr<const void> looks, size_t corners) {
    if (!makesManyWorlds) return;
    static std::deque<std::pair<std::shared_ptr<const void>, size_t>> newest;
    static size_t sum = 0;
    constexpr size_t most = 400000;  // some 30 MB
    newest.emplace_back(std::move(looks), corners);
    // Drops the oldest until the sum fits again: after 300000 and then 200000 corners the first
    // goes and 200000 remain. Looks above the limit on their own are dropped at once, which leaves
    // the list empty and the sum at 0.
    for (sum += corners; sum > most; newest.pop_front()) sum -= newest.front().second;
}

// Looks are found by the key of their options. An entry can outlive its looks; then lock() gives
// null and they are made again. The mesh references of the renderers are what keeps them alive.
std::shared_ptr<const Model::Looks> Model::GetLooks(const ModelOptions& options) const {
    const std::string key = options.Key();
    if (const auto found = made.looks.find(key); found != made.looks.end())
        if (auto shared = found->second.lock()) return shared;
    auto looks = std::make_shared<Looks>();
    size_t corners = 0;
    for (const Part& part : parts) {
        Looks::Part& look = looks->parts.emplace_back();
        ModelMesher mesher;
        for (const Solid& solid : WithSeparateFaces(part.solids)) mesher.Add(*this, solid, options);
        look.mesh = mesher.Finish(look.materials);
        if (look.mesh) corners += look.mesh->vertices.size();
        look.colliders = CollidersOf(part);
        for (ColliderShape& shape : look.colliders)
            if (shape.hull && options.scale != 1) {
                auto scaled = std::make_shared<Mesh>();
                scaled->Append(*shape.hull, {}, Vector3::One * options.scale);
                shape.hull = scaled;
            }
    }
    // Sweeps out dead entries whenever something new is made, so that the map doesn't fill up with
    // keys that nobody uses any more.
    std::erase_if(made.looks, [](auto& entry) { return entry.second.expired(); });
    made.looks[key] = looks;
    KeepForAWhile(looks, corners);
    return looks;
}

void BuildModel(const Model& model, GameObject& object, const ModelOptions& options) {
    const auto looks = model.GetLooks(options);
    std::vector<GameObject*> objects{&object};
    for (size_t i = 0; i < model.parts.size(); ++i) {
        const Model::Part& part = model.parts[i];
        // The first part is the given object itself, and its own place is not applied. A later
        // part looks up its parent's object by index, so parents must come before their children
        // in the list.
        if (i > 0) {
            GameObject& child = objects[part.parent]->AddChild(part.name);
            child.SetLayer(object.Layer());
            child.SetTag(object.Tag());
            child.GetTransform().SetLocalPose(part.place.position * options.scale, part.place.rotation);
            objects.push_back(&child);
        }
        const Model::Looks::Part& look = looks->parts[i];
        if (look.mesh)
            objects[i]->AddComponent<MeshRenderer>([&](MeshRenderer& renderer) {
                renderer.mesh = MeshRef(looks, look.mesh.get());  // the reference keeps all looks of the model alive
                renderer.materials = look.materials;
            });
        if (options.colliders)
            for (const ColliderShape& shape : look.colliders) AddCollider(shape, *objects[i], options.scale);
    }
}

void BuildModel(std::string_view name, GameObject& object, const ModelOptions& options) {
    BuildModel(*Model::Load(name), object, options);
}

}  // namespace engine
