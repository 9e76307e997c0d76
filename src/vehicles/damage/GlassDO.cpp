#include "vehicles/damage/GlassDO.h"

#include "engine/audio/AudioSource.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Renderer.h"

namespace game::Trundor {

void GlassDO::Wake() {
    Renderer = Ref<engine::Renderer>(GetComponent<engine::Renderer>());
    if (Renderer && GlassMaterialIndex < int(Renderer->materials.size()))
        DefaultGlassMaterial = Renderer->materials[GlassMaterialIndex];
    DamageableObject::Wake();
}

void GlassDO::SetGlassMaterial(const MaterialRef& material) {
    if (Renderer && material && GlassMaterialIndex < int(Renderer->materials.size()))
        Renderer->materials[GlassMaterialIndex] = material;
}

void GlassDO::DoDeath() {
    if (Renderer && BrokenGlassMaterial)
        SetGlassMaterial(BrokenGlassMaterial);
    else if (Renderer)
        Renderer->SetEnabled(false);
    if (ShardsParticles) {
        ShardsParticles->gameObject.SetActive(true);
        ShardsParticles->Play();
    }
    if (DestroyClip) AudioSource::PlayAt(DestroyClip, transform.Position());
}

}  // namespace game::Trundor
