#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/physics/Collider.h"

namespace game::TarnwickOnline {

// A piece of land under its own sky, in a space map. Fighters who live there sleep until a player comes.
class Planet : public Component {
public:
    float _enemyJumpArea = 60;  // metres from the middle within which enemies leap at their targets

    bool PlayerInside() const;  // true for players on foot and in ships
    bool TargetInJumpArea(Vector3 point) const;
    bool IsBelow(Vector3 point) const;  // true for somebody who has fallen off the planet

    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    std::vector<Ref<Collider>> inside;
};

}  // namespace game::TarnwickOnline
