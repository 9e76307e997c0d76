#pragma once

#include <memory>
#include <vector>

#include "engine/base/Component.h"
#include "engine/physics/NotCopied.h"

class btRigidBody;

namespace engine {

// A rope, or a stiff rod, between two points. An end on a body pulls that body; any other end holds fast and follows
// its object. The place of the rope's own object does not matter.
class Rope : public Component {
public:
    Rope();
    Rope(const Rope& original);
    ~Rope() override;

    bool stiff = false;  // a rod: it also keeps its ends apart

    // Ties it between points in the world that are fixed to these objects. Its length is then their distance.
    void Tie(Transform& first, Vector3 firstPoint, Transform& second, Vector3 secondPoint);
    bool IsTied() const { return first && second; }

    float Length() const { return length; }
    void SetLength(float metres);  // shorter pulls the ends together
    bool PullsBodies() const;      // false while both ends hold fast, as those on kinematic bodies do

    Vector3 FirstPoint() const;  // in the world
    Vector3 SecondPoint() const;
    // The line that it hangs along, from the first end to the second, to be drawn.
    std::vector<Vector3> Course(int points = 16) const;

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class PhysicsWorld;
    struct Native;

    void Prepare();  // before each step
    void LetGo();    // removes the tie between the bodies until the next step
    void Forget(const btRigidBody& removed);

    Ref<Transform> first, second;
    Vector3 firstOffset, secondOffset;  // in the objects' own coordinates
    float length = 0;
    detail::NotCopied<std::unique_ptr<Native>> native;
};

}  // namespace engine
