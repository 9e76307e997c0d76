#pragma once

#include "weapons/SurfaceDrawing.h"
#include "weapons/Weapon.h"

namespace game {

// The spray can: paints while the fire button is held.
class SprayPaint : public Ombrevo::Kestrune::Weapon {
public:
    std::vector<Ref<ParticleSystem>> _paintFx;
    Ref<AudioSource> _audioSource;

    game::SurfaceDrawing& SurfaceDrawing();  // the player's paint on the map, also for a can that he has never held

    void Fire(float = 1) override {}

    void Update() override;
    void OnDisable() override;

private:
    void SetDrawing(bool on);

    bool _isDrawing = false;
};

}  // namespace game
