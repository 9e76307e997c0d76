#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"

namespace game {

// Puts away the loose things of a house while nobody is near it. What was moved stays where it is.
class HouseFurnishing : public Component {
public:
    float within = 30;  // metres from the house to a viewer
    Bounds house;       // in the world

    // It is away until somebody comes.
    void Add(GameObject& thing);

    void Start() override;

private:
    struct Thing {
        Ref<GameObject> object;
        Pose place;  // where it was put first
    };
    Routine Watch();
    void Show(bool on);
    bool IsUntouched(const Thing& thing) const;

    std::vector<Thing> things;
};

}  // namespace game
