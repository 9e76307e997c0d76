#pragma once

#include <string_view>
#include <vector>

#include "engine/render/Light.h"
#include "engine/render/ParticleSystem.h"

namespace game::Logic::Fireworks {

// Draws the shells of a firework: each leaves a trail of sparks while it flies, and a picture of stars where it ends.
class FireworkSky : public Component {
public:
    struct Star {
        Vector2 place;  // from the middle of the picture, in metres
        Color color;
        bool likeShell = false;  // uses the colour of the shell instead of `color`
    };

    Ref<ParticleSystem> shells, trail, stars;
    Ref<Light> flash;
    std::vector<Star> picture;
    std::vector<Color> colors;  // colours that the shells take in turn

    void LateUpdate() override;

private:
    struct Shell {
        uint32_t seed;
        Vector3 place;
    };
    Color ColorOf(uint32_t seed) const { return colors.empty() ? Color::White : colors[seed % colors.size()]; }
    void LeaveTrail(const Particle& shell);
    void Burst(const Shell& shell);

    std::vector<Shell> flying;
};

// Adds the shells and the picture of this firework, as the catalogue describes them. The shells fly only when their
// effect is played.
FireworkSky& BuildFireworkSky(std::string_view type, GameObject& object);

}  // namespace game::Logic::Fireworks
