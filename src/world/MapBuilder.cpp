#include "world/MapBuilder.h"

#include <algorithm>
#include <cmath>

#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Body.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/Terrain.h"

namespace game {

namespace {

Terrain& BuildGround(const MapData::Ground& data) {
    auto& object = GameObject::Create("Ground");
    object.GetTransform().SetPosition({-data.size / 2, 0, -data.size / 2});
    return object.AddComponent<Terrain>([&](Terrain& terrain) {
        const Color color = PaletteColor(data.color).value_or(Color::Green);
        terrain.layers = {{"grass", color}, {"meadow", Shade(color, 1)}, {"hill", Shade(color, -1)}};
        terrain.Resize(data.cells, {data.size, data.size});
        const int corners = data.cells + 1;
        for (int z = 0; z < corners; ++z) {
            for (int x = 0; x < corners; ++x) {
                const Vector2 place =
                    Vector2(float(x), float(z)) * (data.size / data.cells) - Vector2::One * (data.size / 2);
                const float beyond =
                    std::clamp((place.Length() - data.flatRadius) / (data.size / 2 - data.flatRadius), 0.0f, 1.0f);
                const Vector2 from = place * 0.018f + Vector2::One * float(data.seed * 17);
                const float hills =
                    Math::PerlinNoise(from.x, from.y) * 0.75f + Math::PerlinNoise(from.x * 2.7f, from.y * 2.7f) * 0.25f;
                const int corner = z * corners + x;
                terrain.heights[corner] = beyond * beyond * (3 - 2 * beyond) * hills * data.hillHeight;
                // Patches of a lighter green keep the plain from looking like paint.
                const float patch =
                    std::clamp(Math::PerlinNoise(place.x * 0.05f + 40, place.y * 0.05f) * 2 - 0.6f, 0.0f, 1.0f);
                float* paint = &terrain.paint[size_t(corner) * 3];
                paint[2] = beyond * 0.8f;
                paint[1] = patch * (1 - paint[2]);
                paint[0] = 1 - paint[1] - paint[2];
            }
        }
        terrain.Changed();
    });
}

ModelOptions OptionsFor(const MapData::Thing& thing) {
    ModelOptions options;
    options.scale = thing.scale;
    for (auto& [name, color] : thing.colors)
        if (auto known = PaletteColor(color)) options.colors[name] = *known;
    return options;
}

void BuildThing(const MapData::Thing& thing, const Terrain& ground) {
    if (thing.at.size() < 2) {
        LoggerHelper::LogError("MapBuilder", thing.model + " has no place");
        return;
    }
    auto& object = GameObject::Create(thing.name.empty() ? thing.model : thing.name);
    Vector3 place{thing.at.front(), 0, thing.at.back()};
    place.y = ground.HeightAt(place) + (thing.at.size() > 2 ? thing.at[1] : 0);
    object.GetTransform().SetPose(place, Quaternion::Euler(0, thing.yaw, 0));
    if (thing.mass > 0) {
        object.SetLayer(Layer::GravyGunObject);
        object.AddComponent<Body>().SetMass(thing.mass);
    }
    BuildModel(thing.model, object, OptionsFor(thing));
}

void BuildScatter(const MapData::Scatter& scatter, const Terrain& ground) {
    RandomSource random(uint64_t(scatter.seed));
    for (int i = 0; i < scatter.count && !scatter.models.empty(); ++i) {
        // Evenly over the area of the ring.
        const float distance = std::sqrt(random.Range(scatter.from * scatter.from, scatter.to * scatter.to));
        const float angle = random.Range(0.0f, 2 * Pi);
        MapData::Thing thing;
        thing.model = random.Pick(scatter.models);
        thing.at = {std::sin(angle) * distance, std::cos(angle) * distance};
        thing.yaw = random.Range(0.0f, 360.0f);
        thing.scale = std::round(random.Range(scatter.smallest, scatter.largest) * 5) / 5;  // few sizes share meshes
        BuildThing(thing, ground);
    }
}

// Grass and flowers: parts of the ground itself.
void CoverGround(const MapData::Scatter& scatter, Terrain& ground) {
    RandomSource random(uint64_t(scatter.seed));
    const int cells = ground.Cells();
    for (const std::string& model : scatter.models) {
        auto& sample = GameObject::CreateTemplate(model);
        BuildModel(model, sample, {.colliders = false});
        Terrain::Detail detail{model, nullptr, std::vector<uint8_t>(size_t(cells) * cells)};
        if (auto* renderer = sample.GetComponent<MeshRenderer>()) detail.mesh = renderer->mesh;
        DestroyNow(sample);
        if (!detail.mesh) continue;
        for (int i = 0; i < scatter.count / int(scatter.models.size()); ++i) {
            const float distance = std::sqrt(random.Range(scatter.from * scatter.from, scatter.to * scatter.to));
            const float angle = random.Range(0.0f, 2 * Pi);
            const int x = int((std::sin(angle) * distance / ground.Size().x + 0.5f) * cells);
            const int z = int((std::cos(angle) * distance / ground.Size().y + 0.5f) * cells);
            if (x >= 0 && z >= 0 && x < cells && z < cells) ++detail.counts[size_t(z) * cells + x];
        }
        ground.details.push_back(std::move(detail));
    }
    ground.Changed();
}

}  // namespace

void BuildMap(const std::string& name) {
    const auto data = Resources().Load<MapData>("maps/" + name);
    if (!data) return;  // the log has the reason
    Terrain& ground = BuildGround(data->ground);
    for (auto& thing : data->things) BuildThing(thing, ground);
    for (auto& scatter : data->scatter) scatter.covers ? CoverGround(scatter, ground) : BuildScatter(scatter, ground);
}

}  // namespace game
