#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/math/Matrix.h"

namespace engine {

// The place of an object: position, rotation and scale below its parent, and its children in order.
// Every object has one. Without "Local", poses are in the world.
class Transform : public Component {
public:
    Transform() = default;
    Transform(const Transform& original);  // the pose, without parent and children
    ~Transform() override;

    Vector3 Position() const;
    Quaternion Rotation() const;
    Vector3 EulerAngles() const { return Rotation().EulerAngles(); }
    Vector3 LossyScale() const;
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    void SetEulerAngles(Vector3 degrees) { SetRotation(Quaternion::Euler(degrees)); }
    void SetPose(Vector3 position, Quaternion rotation);
    Pose GetPose() const { return {Position(), Rotation()}; }

    Vector3 LocalPosition() const { return localPosition; }
    Quaternion LocalRotation() const { return localRotation; }
    Vector3 LocalEulerAngles() const { return localRotation.EulerAngles(); }
    Vector3 LocalScale() const { return localScale; }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalEulerAngles(Vector3 degrees) { SetLocalRotation(Quaternion::Euler(degrees)); }
    void SetLocalScale(Vector3 scale);
    void SetLocalPose(Vector3 position, Quaternion rotation);

    Vector3 Forward() const { return Rotation() * Vector3::Forward; }
    Vector3 Up() const { return Rotation() * Vector3::Up; }
    Vector3 Right() const { return Rotation() * Vector3::Right; }
    void SetForward(Vector3 direction) { SetRotation(Quaternion::LookRotation(direction)); }
    void SetUp(Vector3 direction) { SetRotation(Quaternion::FromToRotation(Vector3::Up, direction)); }
    void SetRight(Vector3 direction) { SetRotation(Quaternion::FromToRotation(Vector3::Right, direction)); }
    void LookAt(Vector3 point, Vector3 up = Vector3::Up) {
        SetRotation(Quaternion::LookRotation(point - Position(), up));
    }

    void Translate(Vector3 way, bool inOwnDirections = true);
    void Rotate(Vector3 degrees, bool aboutOwnAxes = true);

    // Conversions from the object's own coordinates to the world's and back. Points take the whole pose, vectors
    // rotation and scale, directions only the rotation.
    Vector3 TransformPoint(Vector3 local) const;
    Vector3 InverseTransformPoint(Vector3 world) const;
    Vector3 TransformVector(Vector3 local) const;
    Vector3 InverseTransformVector(Vector3 world) const;
    Vector3 TransformDirection(Vector3 local) const { return Rotation() * local; }
    Vector3 InverseTransformDirection(Vector3 world) const { return Rotation().Inverse() * world; }
    const Matrix4& LocalToWorld() const;

    Transform* Parent() const { return parent; }
    // Null moves the object to the top of its scene. Keeping the world pose also keeps the size where it can.
    void SetParent(Transform* newParent, bool keepWorldPose = true);
    Transform& Root();
    bool IsChildOf(const Transform& other) const;  // also true for itself
    int ChildCount() const { return int(children.size()); }
    Transform& AddChild(std::string name, Vector3 place = {}, Quaternion turn = {});  // see GameObject::AddChild
    Transform& Child(int index) const { return *children.at(index); }
    const std::vector<Transform*>& Children() const { return children; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsLastSibling() { SetSiblingIndex(INT_MAX); }
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    // A descendant by its path of names ("Body/Head"), also an inactive one.
    Transform* Find(std::string_view path) const;
    // The first of this name in the whole tree, depth first, also an inactive one.
    Transform* FindChildByName(std::string_view name, bool orItself = true) const;

    // Counts up whenever the world pose or scale may have changed. Engine parts compare it to the version that they saw
    // last.
    uint32_t Version() const { return version; }
    // While on, the world reports this transform in World::TakeMoved after each change of its pose.
    void ReportMoves(bool on) { reportMoves = on; }

private:
    friend class GameObject;
    friend class World;
    friend class Scene;
    friend GameObject& Instantiate(const GameObject&, Transform*, const Pose*, const std::function<void(GameObject&)>&);

    void Changed();
    void Attach(Transform* newParent);  // puts it last among the children, or at the top of its scene
    void Detach();
    void StandAlone();  // for a removed object: keeps its place in the world, without parent and children
    std::vector<Transform*>& Siblings() const;

    Vector3 localPosition;
    Quaternion localRotation;
    Vector3 localScale = Vector3::One;
    Transform* parent = nullptr;
    std::vector<Transform*> children;

    mutable Matrix4 matrix;
    mutable Quaternion worldRotation;
    mutable bool stale = true;
    uint32_t version = 1;
    bool reportMoves = false;
    int8_t movedOn = -1;  // the layer under which World::moved lists it; -1: it hasn't moved since World::TakeMoved
};

}  // namespace engine
