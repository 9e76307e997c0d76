#include "engine/base/Transform.h"

#include <algorithm>

#include "engine/base/World.h"

namespace engine {

Transform::Transform(const Transform& original)
    : Component(original),
      localPosition(original.localPosition),
      localRotation(original.localRotation),
      localScale(original.localScale) {}

Transform::~Transform() {
    if (movedOn >= 0) std::erase(World::Current().moved[movedOn], this);
}

// --- Poses ---

const Matrix4& Transform::LocalToWorld() const {
    if (stale) {
        matrix = Matrix4::Compose(localPosition, localRotation, localScale);
        worldRotation = localRotation;
        if (parent) {
            matrix = parent->LocalToWorld() * matrix;
            worldRotation = (parent->worldRotation * localRotation).Normalized();
        }
        stale = false;
    }
    return matrix;
}

Vector3 Transform::Position() const { return parent ? LocalToWorld().Translation() : localPosition; }

Quaternion Transform::Rotation() const {
    if (!parent) return localRotation;
    LocalToWorld();
    return worldRotation;
}

Vector3 Transform::LossyScale() const {
    if (!parent) return localScale;
    // Measures each axis of the matrix along the rotated axis, which leaves out any skew that the parents cause.
    const float* m = LocalToWorld().m;
    return {Vector3::Dot({m[0], m[1], m[2]}, worldRotation * Vector3::Right),
            Vector3::Dot({m[4], m[5], m[6]}, worldRotation * Vector3::Up),
            Vector3::Dot({m[8], m[9], m[10]}, worldRotation * Vector3::Forward)};
}

void Transform::SetPosition(Vector3 position) {
    SetLocalPosition(parent ? parent->InverseTransformPoint(position) : position);
}

void Transform::SetRotation(Quaternion rotation) {
    SetLocalRotation(parent ? parent->Rotation().Inverse() * rotation : rotation);
}

void Transform::SetPose(Vector3 position, Quaternion rotation) {
    if (parent)
        SetLocalPose(parent->InverseTransformPoint(position), parent->Rotation().Inverse() * rotation);
    else
        SetLocalPose(position, rotation);
}

void Transform::SetLocalPosition(Vector3 position) {
    localPosition = position;
    Changed();
}

void Transform::SetLocalRotation(Quaternion rotation) {
    localRotation = rotation.Normalized();
    Changed();
}

void Transform::SetLocalScale(Vector3 scale) {
    localScale = scale;
    Changed();
}

void Transform::SetLocalPose(Vector3 position, Quaternion rotation) {
    localPosition = position;
    localRotation = rotation.Normalized();
    Changed();
}

void Transform::Changed() {
    ++version;
    if (reportMoves && movedOn < 0) {
        movedOn = int8_t(Layer());
        World& world = World::Current();
        world.moved[movedOn].push_back(this);
        world.movedLayers |= 1u << movedOn;
    }
    if (stale) return;  // everything below is stale too, and has reported the move
    stale = true;
    for (Transform* child : children) child->Changed();
}

void Transform::Translate(Vector3 way, bool inOwnDirections) {
    SetPosition(Position() + (inOwnDirections ? Rotation() * way : way));
}

void Transform::Rotate(Vector3 degrees, bool aboutOwnAxes) {
    const Quaternion turn = Quaternion::Euler(degrees);
    if (aboutOwnAxes)
        SetLocalRotation(localRotation * turn);
    else
        SetRotation(turn * Rotation());
}

Vector3 Transform::TransformPoint(Vector3 local) const { return LocalToWorld().Point(local); }
Vector3 Transform::TransformVector(Vector3 local) const { return LocalToWorld().Vector(local); }
Vector3 Transform::InverseTransformPoint(Vector3 world) const { return LocalToWorld().Inverse().Point(world); }
Vector3 Transform::InverseTransformVector(Vector3 world) const { return LocalToWorld().Inverse().Vector(world); }

// --- The tree ---

std::vector<Transform*>& Transform::Siblings() const { return parent ? parent->children : gameObject.scene->roots; }

void Transform::Attach(Transform* newParent) {
    parent = newParent;
    Siblings().push_back(this);
    stale = false;  // lets Changed tell everything below
    Changed();
}

void Transform::Detach() {
    std::erase(Siblings(), this);
    parent = nullptr;
}

void Transform::StandAlone() {
    localPosition = Position();
    localRotation = Rotation();
    localScale = LossyScale();
    parent = nullptr;
    children.clear();
}

Transform& Transform::AddChild(std::string name, Vector3 place, Quaternion turn) {
    Transform& child = GameObject::Create(std::move(name), this).GetTransform();
    child.SetLocalPose(place, turn);
    return child;
}

void Transform::SetParent(Transform* newParent, bool keepWorldPose) {
    if (newParent == parent || gameObject.removed) return;
    GameObject::RequireAlive(newParent);
    if (newParent && newParent->IsChildOf(*this)) throw std::invalid_argument("an object cannot be put below itself");
    const Pose pose = GetPose();
    const Vector3 scale = LossyScale();
    Detach();
    if (newParent) gameObject.MoveToScene(newParent->gameObject.GetScene());
    Attach(newParent);
    if (keepWorldPose) {
        const Vector3 above = newParent ? newParent->LossyScale() : Vector3::One;
        auto divide = [](float size, float by) { return by == 0 ? size : size / by; };
        localScale = {divide(scale.x, above.x), divide(scale.y, above.y), divide(scale.z, above.z)};
        SetPose(pose.position, pose.rotation);
    }
    gameObject.RefreshActive();
    for (GameObject* object : gameObject.Tree())
        object->Notify(Hook::OnParentChanged, [](Component& component) { component.OnParentChanged(); });
}

Transform& Transform::Root() {
    Transform* top = this;
    while (top->parent) top = top->parent;
    return *top;
}

bool Transform::IsChildOf(const Transform& other) const {
    for (const Transform* up = this; up; up = up->parent)
        if (up == &other) return true;
    return false;
}

int Transform::SiblingIndex() const {
    auto& siblings = Siblings();
    return int(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Transform::SetSiblingIndex(int index) {
    if (gameObject.removed) return;
    auto& siblings = Siblings();
    std::erase(siblings, this);
    siblings.insert(siblings.begin() + std::clamp(index, 0, int(siblings.size())), this);
}

Transform* Transform::Find(std::string_view path) const {
    const size_t slash = path.find('/');
    for (Transform* child : children) {
        if (child->gameObject.name != path.substr(0, slash)) continue;
        if (slash == std::string_view::npos) return child;
        if (Transform* below = child->Find(path.substr(slash + 1))) return below;
    }
    return nullptr;
}

Transform* Transform::FindChildByName(std::string_view name, bool orItself) const {
    if (orItself && gameObject.name == name) return &gameObject.GetTransform();
    for (const Transform* child : children)
        if (Transform* found = child->FindChildByName(name)) return found;
    return nullptr;
}

}  // namespace engine
