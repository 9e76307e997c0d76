#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"

namespace game {

// Deactivates the loose things of a house while no player is near. Things that were moved stay active.
class HouseFurnishing : public Component {
public:
    float within = 30;  // metres from the house to the camera
    Bounds house;       // bounds of the house in the world

    // The thing stays inactive until a player comes near. One that `stands` on the floor then costs the physics nothing
    // until something touches it. Others first fall onto what is below them.
    void Add(GameObject& thing, bool stands = false);

    void Start() override;

private:
    struct Thing {
        Ref<GameObject> object;
        Pose place;  // where the map has put it
        bool stands;
    };
    Routine Watch();
    void Show(bool on);
    bool IsUntouched(const Thing& thing) const;

    std::vector<Thing> things;
};

}  // namespace game
