#pragma once

#include <string_view>
#include <vector>

#include "engine/render/Light.h"
#include "engine/render/ParticleSystem.h"

namespace game::Logic::Fireworks {

// What a firework's shells leave in the sky: sparks behind each while it flies, and a picture where it ends.
class FireworkSky : public Component {
public:
    struct Star {
        Vector2 place;  // from the middle, in metres
        Color color;
        bool likeShell = false;  // takes the colour of its shell instead
    };

    Ref<ParticleSystem> shells, trail, stars;
    Ref<Light> flash;
    std::vector<Star> picture;
    std::vector<Color> colors;  // of the shells, in turn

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

// Gives an object what this firework of the catalogue throws up and draws. Its shells wait until they are played.
FireworkSky& BuildFireworkSky(std::string_view type, GameObject& object);

}  // namespace game::Logic::Fireworks
