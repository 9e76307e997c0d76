#pragma once

#include <memory>

#include "engine/render/ParticleSystem.h"
#include "online/play/CustomGun.h"
#include "weapons/SurfaceDrawing.h"

namespace game {

// The spray can of a player in a room. The others see each stroke once it is finished.
class SprayPaintOnline : public TarnwickOnline::CustomGun {
public:
    std::vector<Ref<ParticleSystem>> _paintFx;
    Ref<AudioSource> _audioSource;
    uint32_t _drawableLayers = 0;

    void OnFireDown() override;
    void OnFireUp() override { StopDrawing(); }
    void ClearDrawings();  // his own, for all

    void Wake() override;
    void Update() override;
    void OnDisable() override { StopDrawing(); }

private:
    bool Prepare();  // false while he has no eyes
    void StopDrawing();

    std::shared_ptr<SurfaceDrawing> _surfaceDrawing;
    bool _isDrawing = false;
};

}  // namespace game
