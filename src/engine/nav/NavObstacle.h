#pragma once

#include "engine/base/Component.h"

namespace engine {

// A box that characters walk round, on a thing that may be moved or removed. The hole in the navigation mesh follows
// when the thing has come to rest.
class NavObstacle : public Component {
public:
    Vector3 center;
    Vector3 size = Vector3::One;
    bool giving = false;  // gives way: characters go round it where they can, and push through it otherwise

    // Switches all obstacles of an object on or off. They are off while it is carried, as it is in nobody's way then.
    static void SwitchAll(GameObject& object, bool on);

    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace engine
