#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/render/Material.h"
#include "vehicles/damage/DamageableObject.h"

namespace engine {
class ParticleSystem;
class Renderer;
}  // namespace engine

namespace game::Trundor {

// Glass of a vehicle. It is whole or broken, nothing between.
class GlassDO : public DamageableObject {
public:
    MaterialRef BrokenGlassMaterial;  // null: broken glass disappears
    Ref<ParticleSystem> ShardsParticles;
    int GlassMaterialIndex = 0;  // index of the glass in the renderer's materials
    AudioClipRef DestroyClip;

    void InitDamageObject() override {}
    void DoDeath() override;

    void Wake() override;

protected:
    void SetGlassMaterial(const MaterialRef& material);

    Ref<engine::Renderer> Renderer;
    MaterialRef DefaultGlassMaterial;
};

}  // namespace game::Trundor
