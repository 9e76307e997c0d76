#include "engine/physics/Collider.h"

#include "engine/physics/MeshCollider.h"
#include "engine/physics/Native.h"

namespace engine {

Collider::Collider() = default;
Collider::Collider(const Collider& original) = default;
Collider::~Collider() = default;

void Collider::SetTrigger(bool on) {
    if (trigger == on) return;
    trigger = on;
    ShapeChanged();
}

void Collider::SetMaterial(PhysicsMaterialRef newMaterial) { material = std::move(newMaterial); }

Body* Collider::GetBody() const {
    if (native) {
        native->physics.SyncTransforms();
        return native->body;
    }
    for (const GameObject* object = &gameObject; object; object = object->Parent())
        if (Body* body = object->GetComponent<Body>(); body && body->Enabled()) return body;
    return nullptr;
}

Collider::Place Collider::PlaceIn(const Transform* frame) const {
    transform.LocalToWorld();  // brings it up to date, so that the next change above it is reported
    Place place{transform.GetPose(), transform.LossyScale()};
    if (!frame) return place;
    // Goes through the local poses, which stay exact however far out the body is.
    place.pose = {};
    for (const Transform* up = &transform; up != frame; up = up->Parent()) {
        place.pose.position =
            up->LocalPosition() + up->LocalRotation() * Vector3::Scale(up->LocalScale(), place.pose.position);
        place.pose.rotation = up->LocalRotation() * place.pose.rotation;
    }
    place.pose.position = Vector3::Scale(frame->LossyScale(), place.pose.position);
    return place;
}

detail::Solid Collider::WorldSolid() const { return MakeSolid(PlaceIn(nullptr), false); }

Bounds Collider::GetBounds() const { return WorldSolid().GetBounds({}); }

Vector3 Collider::ClosestPoint(Vector3 point) const { return WorldSolid().ClosestPoint({}, point); }

void Collider::AppendTriangles(std::vector<Vector3>& vertices, std::vector<uint32_t>& triangles) const {
    WorldSolid().AppendTriangles({}, vertices, triangles);
}

void Collider::ShapeChanged() {
    if (native) native->physics.native->colliders.Add(*this, native->pendingSlot);
}

void Collider::OnEnable() {
    PhysicsWorld& physics = Physics();
    native = std::make_unique<Native>(physics);
    native->character = Type().Cast<CharacterController>(*this);
    if (auto* mesh = Type().Cast<MeshCollider>(*this)) physics.native->meshes.push_back(mesh);
    transform.ReportMoves(true);
    ShapeChanged();
}

void Collider::OnDisable() {
    PhysicsWorld::Native& physics = *native->physics.native;
    physics.colliders.Remove(native->pendingSlot);
    physics.Release(*this);
    if (auto* mesh = Type().Cast<MeshCollider>(*this)) std::erase(physics.meshes, mesh);
    native.reset();
}

void Collider::OnParentChanged() { ShapeChanged(); }
void Collider::OnLayerChanged() { ShapeChanged(); }

}  // namespace engine
