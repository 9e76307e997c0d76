#pragma once

#include <vector>

#include "engine/base/GameObject.h"

namespace game {

// Copies of an original that are used again and again, so that a fight or a long list needs no new objects all the
// time. To give a copy back, switch its object off.
class ReusedObjects {
public:
    explicit ReusedObjects(size_t most = 10) : most(most) {}

    size_t most;  // limit of copies: if all are in use, the one that was taken first is used again

    // Returns a copy that is not in use, or a new one below `parent`. It is switched off; switch it on to use it.
    GameObject& Take(const GameObject& original, Transform& parent);
    void MakeAll(const GameObject& original, Transform& parent);
    void Clear();  // destroys all copies
    size_t Count() const { return made.size(); }

private:
    Ref<GameObject> Make(const GameObject& original, Transform& parent);

    std::vector<Ref<GameObject>> made;  // the one that was taken last is at the end
};

}  // namespace game
