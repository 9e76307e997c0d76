#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/physics/Collider.h"

namespace game::TarnwickOnline {

// A piece of land within its own sky, in a space map. Whoever fights there sleeps until somebody comes.
class Planet : public Component {
public:
    float _enemyJumpArea = 60;  // metres from its middle in which enemies leap at somebody

    bool PlayerInside() const;  // on foot or in a ship
    bool TargetInJumpArea(Vector3 point) const;

    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    std::vector<Ref<Collider>> inside;
};

}  // namespace game::TarnwickOnline
