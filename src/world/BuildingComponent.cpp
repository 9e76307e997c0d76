#include "world/BuildingComponent.h"

#include "catalogue/InteractableGravyObject.h"
#include "engine/base/World.h"
#include "engine/physics/HingeJoint.h"
#include "engine/render/Renderer.h"

namespace game {

MethodTable BuildingComponent::Methods() {
    return Component::Methods().With(
        {{"SwitchInstallBuilding", &BuildingComponent::SwitchInstallBuilding, Caller::OwnerOrHost}});
}

void BuildingComponent::Wake() {
    interactableGravyObject = Ref<InteractableGravyObject>(GetComponent<InteractableGravyObject>());
    if (colliders.empty())
        for (Collider* collider : GetComponentsInChildren<Collider>()) colliders.emplace_back(collider);
}

void BuildingComponent::Start() {
    if (interactableGravyObject && !interactableGravyObject->holded) SwitchInstallBuilding(true);
}

Bounds BuildingComponent::LocalBounds() const {
    Bounds bounds;
    bool first = true;
    for (const Ref<Collider>& collider : colliders) {
        if (!collider) continue;
        const Bounds world = collider->GetBounds();
        for (int corner = 0; corner < 8; ++corner) {
            const Vector3 point = world.center + Vector3(corner & 1 ? world.extents.x : -world.extents.x,
                                                         corner & 2 ? world.extents.y : -world.extents.y,
                                                         corner & 4 ? world.extents.z : -world.extents.z);
            const Vector3 local = transform.InverseTransformPoint(point);
            if (first) bounds = {local, {}};
            first = false;
            bounds.Encapsulate(local);
        }
    }
    return bounds;
}

Vector3 BuildingComponent::GetNearestSnapPoint(Vector3 point) const {
    const Bounds bounds = LocalBounds();
    const Vector3 middle = bounds.center.WithY(bounds.Min().y);
    const Vector3 sides[] = {middle + Vector3::Right * bounds.extents.x, middle - Vector3::Right * bounds.extents.x,
                             middle + Vector3::Forward * bounds.extents.z,
                             middle - Vector3::Forward * bounds.extents.z, middle.WithY(bounds.Max().y)};
    Vector3 nearest;
    float least = INFINITY;
    for (const Vector3& side : sides) {
        const Vector3 world = transform.TransformPoint(side);
        if (const float distance = Vector3::Distance(world, point); distance < least) {
            least = distance;
            nearest = world;
        }
    }
    return nearest;
}

Vector3 BuildingComponent::Positioning(Vector3 snapPoint, const BuildingComponent& other, const RaycastHit&) const {
    const Bounds bounds = LocalBounds(), otherBounds = other.LocalBounds();
    const Vector3 outwards = other.transform.InverseTransformPoint(snapPoint) - otherBounds.center;
    const Vector3 foot = bounds.center.WithY(bounds.Min().y);
    const bool onTop = outwards.y > otherBounds.extents.y * 0.9f;
    const Vector3 way =
        onTop ? Vector3::Zero : other.transform.TransformDirection(outwards.WithY(0).Normalized());
    const Vector3 local = transform.InverseTransformDirection(way);
    const float reach = std::abs(local.x) * bounds.extents.x + std::abs(local.z) * bounds.extents.z;
    return snapPoint + way * reach - transform.TransformVector(foot);
}

void BuildingComponent::SetCollor(Color color) {
    block = color == Color::Red;
    const bool solid = color == Color::White;
    size_t number = 0;
    for (Renderer* renderer : GetComponentsInChildren<Renderer>()) {
        for (size_t i = 0; i < renderer->materials.size(); ++i, ++number) {
            Material& material = renderer->OwnMaterial(int(i));
            if (number >= ownColors.size()) ownColors.push_back(material.color);
            material.color = solid ? ownColors[number] : ownColors[number] * color.WithAlpha(0.3f);
            material.transparent = !solid;
        }
    }
}

void BuildingComponent::SwitchInstallBuilding(bool install) {
    buildingInstalled = install;
    if (interactableGravyObject) {
        interactableGravyObject->SetRbKinematic(install);
        interactableGravyObject->fixKinematic = install;
        interactableGravyObject->holded = false;
    }
    SetCollor(install ? Color::White : Color::Red);
}

}  // namespace game
