#pragma once

#include <vector>

#include "engine/base/Component.h"

namespace game {

// The hut that the player builds for the bears. It stands from the start, but only as a ghost.
class HutSite : public Component {
public:
    // What it has already, each resource by its place among those that it needs. Saved maps keep it.
    std::vector<int> Resources() const;
    void Restore(const std::vector<int>& resources);

    void Start() override;

private:
    int needed = 0;
};

}  // namespace game
