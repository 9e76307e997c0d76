#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game {

// The hut that the player builds for the bears. It stands from the start, but only as a ghost.
class HutSite : public Component {
public:
    // Indices of the resources that the hut has already. Saved maps store them.
    std::vector<int> Resources() const;
    void Restore(const std::vector<int>& resources);

    void Start() override;

private:
    int needed = 0;
};

}  // namespace game
