#pragma once

#include "engine/base/Component.h"

namespace engine {
class Light;
}

namespace game::Ombrevo::Kestrune::Legacy {

// Makes the light of a fire move about its place and flicker.
class LightMovementScript : public Component {
public:
    float reach = 0.15f;    // metres
    float flicker = 0.35f;  // part of its brightness
    float speed = 8;        // changes a second

    void Start() override;
    void Update() override;

private:
    Ref<Light> light;
    float brightness = 1, wait = 0;
    Vector3 home, goal;
    float brightnessGoal = 1;
};

}  // namespace game::Ombrevo::Kestrune::Legacy
