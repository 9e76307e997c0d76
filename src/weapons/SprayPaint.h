#pragma once

#include "weapons/SurfaceDrawing.h"
#include "weapons/Weapon.h"

namespace game {

// The spray can. It paints surfaces while the fire button is held.
class SprayPaint : public Ombrevo::Kestrune::Weapon {
public:
    std::vector<Ref<ParticleSystem>> _paintFx;
    Ref<AudioSource> _audioSource;

    // The player's paint on the map; it exists even if he has never held the can.
    game::SurfaceDrawing& SurfaceDrawing();

    void Fire(float = 1) override {}

    void Update() override;
    void LateUpdate() override;  // paints after a moving train has taken the player along
    void OnDisable() override;

private:
    void SetDrawing(bool on);

    bool _isDrawing = false;
};

}  // namespace game
