#pragma once

#include <vector>

#include "engine/base/GameObject.h"

namespace game {

// Copies of an original that serve again and again, so that a fight or a long list makes no new objects. Whoever is
// done with one switches it off.
class ReusedObjects {
public:
    explicit ReusedObjects(size_t most = 10) : most(most) {}

    size_t most;  // limit of copies: if all are in use, the one that was taken first is used again

    // A free one, or a new copy below `parent`. It is switched off, so that it wakes anew.
    GameObject& Take(const GameObject& original, Transform& parent);
    void MakeAll(const GameObject& original, Transform& parent);
    void Clear();  // destroys them
    size_t Count() const { return made.size(); }

private:
    Ref<GameObject> Make(const GameObject& original, Transform& parent);

    std::vector<Ref<GameObject>> made;  // the one that was taken last is at the end
};

}  // namespace game
