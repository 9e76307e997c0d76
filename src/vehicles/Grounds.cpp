// How wheels behave on roads, grass and dirt.

#include "vehicles/Grounds.h"

#include "engine/audio/SoundMaker.h"
#include "engine/base/Static.h"
#include "engine/data/Resources.h"
#include "engine/render/ParticleEffect.h"
#include "engine/render/Terrain.h"
#include "vehicles/kit/TerrainGroundEntity.h"

namespace game::Trundor {

namespace {

const ResourceMaker<GameObject> dusts(
    "Vehicles/Dust/",
    [](const std::string& effect) {
        GameObject& root = GameObject::CreateTemplate(effect);
        BuildEffect(effect, root);
        return &root;
    },
    [] {
        return std::vector<std::string>{"tyre-smoke", "wheel-dust"};
    });

Ref<GameObject> Dust(const char* effect) {
    return Ref<GameObject>(Resources().Load<GameObject>(std::string("Vehicles/Dust/") + effect));
}

GroundConfigRef MakeRoad() {
    auto ground = std::make_shared<GroundConfig>();
    ground->Caption = "Road";
    ground->IdleAudioClip = MakeSound("roll");
    ground->SlipAudioClip = MakeSound("skid");
    ground->SlipParticles = Dust("tyre-smoke");
    return ground;
}

GroundConfigRef MakeLoose(const char* caption, float grip) {
    auto ground = std::make_shared<GroundConfig>();
    ground->Caption = caption;
    ground->IdleAudioClip = MakeSound("roll", 1);
    ground->SlipAudioClip = MakeSound("skid.dirt");
    ground->SlipParticles = Dust("wheel-dust");
    ground->WheelStiffness = grip;
    return ground;
}

Static<GroundConfigRef> road, grass, dirt;

}  // namespace

GroundConfigRef Road() {
    if (!*road) road = MakeRoad();
    return *road;
}

void DescribeTerrain(Terrain& terrain) {
    if (!*grass) grass = MakeLoose("Grass", 0.88f);
    if (!*dirt) dirt = MakeLoose("Dirt", 0.94f);
    terrain.gameObject.AddComponent<TerrainGroundEntity>([&](TerrainGroundEntity& ground) {
        ground.DefaultConfig = *grass;
        for (size_t i = 0; i < terrain.layers.size(); ++i)
            if (terrain.layers[i].name == "path") ground.GroundConfigs = {{"Path", uint8_t(i), *dirt}};
    });
}

}  // namespace game::Trundor
