#pragma once

#include <memory>

#include "weapons/SurfaceDrawing.h"
#include "weapons/Weapon.h"

namespace game {

// The spray can: paints while the fire button is held.
class SprayPaint : public Ombrevo::Kestrune::Weapon {
public:
    std::vector<Ref<ParticleSystem>> _paintFx;
    Ref<AudioSource> _audioSource;
    uint32_t _drawableLayers = 0;

    // The drawings of this can; they outlive its being put away.
    game::SurfaceDrawing& SurfaceDrawing();

    void Fire(float = 1) override {}

    void Wake() override;
    void Update() override;
    void OnDisable() override;

private:
    void RemoveDrawings() { SurfaceDrawing().RemoveAllDrawings(); }
    void SetDrawing(bool on);

    std::shared_ptr<game::SurfaceDrawing> _surfaceDrawing;
    bool _isDrawing = false;
};

}  // namespace game
