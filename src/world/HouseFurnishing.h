#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"

namespace game {

// Deactivates the loose things of a house while no player is near and nothing else is in the house, which might stand
// on them.
class HouseFurnishing : public Component {
public:
    float within = 30;  // metres from the house to the camera
    Bounds house;       // bounds of the house in the world

    // The thing stays inactive until a player comes near. One that `stands` on the floor then costs the physics nothing
    // until something touches it. Others first fall onto what is below them.
    void Add(GameObject& thing, bool stands = false);

    void Look();  // shows or hides the things. Happens by itself every 0.4 seconds
    // Shows the things of the house at this place while no player is near, so that friends can light them or tie
    // something to them.
    static void ShowAt(Vector3 place);

    void Start() override;

private:
    struct Thing {
        Ref<GameObject> object;
        Pose place;  // where the map has put it
        bool stands;
    };
    Routine Watch();
    void Show(bool on);
    bool HoldsOthers() const;                      // whether somebody has brought or moved things in the house
    bool IsUntouched(const Thing& thing) const;    // rests in its first place, doesn't burn, and nothing is tied to it
    bool WasCarriedOut(const Thing& thing) const;  // by a friend, while it is hidden for this player

    std::vector<Thing> things;
    bool isNear = false;  // the player
};

}  // namespace game
