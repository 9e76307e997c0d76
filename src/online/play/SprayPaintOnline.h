#pragma once

#include "engine/render/ParticleSystem.h"
#include "online/play/CustomGun.h"

namespace game {

// The spray can of a player in a room. The others see each stroke once it is finished.
class SprayPaintOnline : public TarnwickOnline::CustomGun {
public:
    std::vector<Ref<ParticleSystem>> _paintFx;
    Ref<AudioSource> _audioSource;

    void OnFireDown() override;
    void OnFireUp() override { StopDrawing(); }

    void LateUpdate() override;  // paints after a moving train has taken the player along
    void OnDisable() override { StopDrawing(); }

private:
    void StopDrawing();

    bool _isDrawing = false;
};

}  // namespace game
