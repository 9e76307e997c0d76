#pragma once

#include <functional>

#include "engine/base/Ref.h"

namespace engine {

struct Pose;

// Base of scene objects and their components, which are all that a Ref can point to.
class Object {
public:
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    // Unique in the process, growing with creation.
    int Id() const { return id; }
    // True from the call of Destroy on. The object works on until the end of the frame.
    bool IsDestroying() const { return destroying; }

    // A pinned object keeps its memory after it was removed. Tasks and routines pin what they run on, so that
    // code behind a wait may still read its own fields.
    void Pin();
    void Unpin();

protected:
    Object();

private:
    friend class GameObject;
    friend class Transform;
    friend class World;
    friend GameObject& Instantiate(const GameObject&, Transform*, const Pose*, const std::function<void(GameObject&)>&);
    friend detail::HandleCell* detail::CellOf(const Object& object);

    void ReleaseCell();

    detail::HandleCell* cell;
    int id;
    short pins = 0;
    bool destroying = false;
    bool removed = false;
};

// Removes an object with all below it, or a single component, at the end of the frame; or after a delay in game
// seconds. Null is ignored.
void Destroy(Object* object, float delay = 0);
void Destroy(Object& object, float delay = 0);
template <class T> void Destroy(const Ref<T>& object, float delay = 0) {
    if (T* target = object.Get()) Destroy(dynamic_cast<Object*>(target), delay);
}
// Removes it before the call returns.
void DestroyNow(Object& object);

}  // namespace engine
