#include <cmath>

#include "core/SoundManager.h"
#include "engine/audio/SoundMaker.h"
#include "engine/render/Light.h"
#include "engine/render/Model.h"
#include "modes/roleplay/police/PoliceLight.h"

namespace game {

namespace {

// Returns the highest glowing solids of the model.
std::vector<const Model::Solid*> LampsOnRoof(const Model& model) {
    std::vector<const Model::Solid*> lamps;
    float top = -INFINITY;
    for (const Model::Solid& solid : model.parts.front().solids)
        if (solid.glow > 0) top = std::max(top, solid.place.position.y);
    for (const Model::Solid& solid : model.parts.front().solids)
        if (solid.glow > 0 && solid.place.position.y > top - 0.05f) lamps.push_back(&solid);
    return lamps;
}

MaterialRef GlassOfLamp(Color color, float glow) {
    auto material = std::make_shared<Material>("Police lamp", color);
    material->glow = color * glow;
    return material;
}

}  // namespace

void PoliceLight::AddTo(GameObject& car, const Model& model) {
    GameObject& bar = car.AddChild("PoliceLight");
    auto& glass = bar.AddComponent<MeshRenderer>();
    auto& siren = bar.AddComponent<PoliceLight>();
    glass.castsShadows = false;
    glass.mesh = std::make_shared<Mesh>();
    siren.mesh = glass;
    for (const Model::Solid* lamp : LampsOnRoof(model)) {
        const Color color = model.ColorOf(lamp->color);
        if (!siren.lights.empty()) glass.mesh->partStarts.push_back(uint32_t(glass.mesh->triangles.size()));
        Model::Solid cover = *lamp;
        cover.size *= 1.06f;
        glass.mesh->Append(cover.MakeMesh());
        glass.materials.push_back(GlassOfLamp(color, 0.1f));

        GameObject& beam = bar.AddChild("Light", lamp->place.position + Vector3::Up * 0.4f);
        beam.AddComponent<Light>([&](Light& light) {
            light.color = color;
            light.intensity = 3;
            light.range = 14;
        });
        beam.SetActive(false);
        siren.lights.push_back({GlassOfLamp(color, 1.2f), int(siren.lights.size()), Ref<GameObject>(beam)});
    }
    siren.audioSource = AddPlacedSound(bar, {.clip = MakeSound("siren"),
                                             .loop = true,
                                             .volume = 0,
                                             .minDistance = 5,
                                             .maxDistance = 120,
                                             .group = SoundManager::MainMixer});
    siren.audioSource->SetEnabled(false);
}

}  // namespace game
