#include <algorithm>
#include <cmath>

#include "core/Layers.h"
#include "core/LoggerHelper.h"
#include "engine/base/RandomSource.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/nav/NavLimits.h"
#include "engine/nav/NavObstacle.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/MeshCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Palette.h"
#include "engine/render/PicturePatterns.h"
#include "engine/render/Solids.h"
#include "vehicles/Grounds.h"
#include "world/Abyss.h"
#include "world/MapBuilder.h"
#include "world/PlayerKillArea.h"
#include "world/UnderTheMap.h"

namespace game {

namespace {

enum Paint { Grass, Meadow, Hill, Trodden, Cliff, PaintCount };

constexpr float highest = 300;  // metres above the ground at which the map ends
constexpr float abyss = -70;    // metres down to the abyss, where there is no land

Bounds AreaOf(const std::vector<float>& area, float low, float high) {
    return Bounds::FromMinMax({area[0], low, area[1]}, {area[2], high, area[3]});
}

// How far a point lies outside a rectangle seen from above; 0 within it.
float DistanceTo(const std::vector<float>& area, Vector2 point) {
    const float x = std::max({area[0] - point.x, point.x - area[2], 0.0f});
    const float z = std::max({area[1] - point.y, point.y - area[3], 0.0f});
    return std::hypot(x, z);
}

bool IsWithin(const std::vector<float>& area, Vector3 place) {
    return place.x >= area[0] && place.z >= area[1] && place.x <= area[2] && place.z <= area[3];
}

float DistanceTo(const MapData::Path& path, Vector2 point) {
    float nearest = INFINITY;
    for (size_t i = 1; i < path.points.size(); ++i) {
        const Vector2 from{path.points[i - 1].at(0), path.points[i - 1].at(1)};
        const Vector2 way = Vector2(path.points[i].at(0), path.points[i].at(1)) - from;
        const float along = Math::Clamp01(Vector2::Dot(point - from, way) / std::max(way.SqrLength(), 1e-6f));
        nearest = std::min(nearest, Vector2::Distance(from + way * along, point));
    }
    return nearest;
}

// Moves the picture of a water surface, so that it seems to drift.
class Current : public Component {
public:
    MaterialRef water;

    void Update() override {
        const double time = Time().Now();
        water->textureOffset = {float(std::sin(time * 0.13) * 0.3), float(std::fmod(time * 0.02, 1))};
    }
};

float Noise(Vector2 place, float size, float shift) {
    return Math::PerlinNoise(place.x / size + shift, place.y / size + shift * 0.7f);
}

// Metres that the land rises in one metre.
float SteepnessAt(const Terrain& terrain, int x, int z) {
    const int last = terrain.Cells(), row = last + 1;
    const auto height = [&](int atX, int atZ) {
        return terrain.heights[size_t(std::clamp(atZ, 0, last)) * row + std::clamp(atX, 0, last)];
    };
    const float cell = terrain.Size().x / float(last);
    return std::hypot(height(x + 1, z) - height(x - 1, z), height(x, z + 1) - height(x, z - 1)) / (2 * cell);
}

float HeightAt(const MapData::Ground& data, Vector2 place, float beyond) {
    const Vector2 from = place * 0.018f + Vector2::One * float(data.seed * 17);
    const float hills =
        Math::PerlinNoise(from.x, from.y) * 0.75f + Math::PerlinNoise(from.x * 2.7f, from.y * 2.7f) * 0.25f;
    float height = beyond * beyond * (3 - 2 * beyond) * hills * data.hillHeight;
    for (auto& relief : data.relief) {
        const float changed = Math::SmoothStep(
            relief.height, height,
            (DistanceTo(relief.area, place) - relief.wobble * Noise(place, 11, 3)) / std::max(relief.edge, 0.01f));
        height = relief.falls ? std::min(changed, height) : changed;
    }
    return height;
}

// Outline of a slab: straight sides and round corners. Rings of vertices run round it from the bottom over the bevelled
// edge to the inner side of the rim.
struct Outline {
    static constexpr int cornerSteps = 6;
    Bounds area;
    float corner;

    std::vector<Vector2> Ring(float inset) const {
        std::vector<Vector2> ring;
        const Vector2 half{area.extents.x - corner, area.extents.z - corner};
        for (int quarter = 0; quarter < 4; ++quarter)
            for (int step = 0; step <= cornerSteps; ++step) {
                const float angle = (quarter + float(step) / cornerSteps) * Pi / 2;
                const Vector2 center{quarter % 3 == 0 ? half.x : -half.x, quarter < 2 ? half.y : -half.y};
                ring.push_back(center + Vector2(std::cos(angle), std::sin(angle)) * (corner - inset));
            }
        return ring;
    }
};

Mesh PlateMesh(const Outline& outline, float rimWidth, Color rim, Color color, bool patterned) {
    constexpr float bevel = 0.05f;
    const float top = outline.area.extents.y, bottom = -top;
    struct Level {
        float inset, height, up;
    };
    const Level levels[] = {{0, bottom, 0}, {0, top - bevel, 0}, {bevel, top, 1}, {rimWidth, top, 1}};
    Mesh mesh;
    const auto side = uint32_t(4 * (Outline::cornerSteps + 1));
    auto add = [&](Vector2 point, float height, Vector3 normal, Color shade) {
        mesh.vertices.push_back({point.x, height, point.y});
        mesh.normals.push_back(normal);
        mesh.colors.push_back(shade);
        mesh.uv.push_back((point + Vector2(outline.area.center.x, outline.area.center.z)) * 0.5f);
    };
    for (const Level& level : levels) {
        const auto outer = outline.Ring(0), ring = outline.Ring(level.inset);
        for (uint32_t i = 0; i < side; ++i) {
            const float angle =
                (i / (Outline::cornerSteps + 1) + float(i % (Outline::cornerSteps + 1)) / Outline::cornerSteps) * Pi /
                2;
            add(ring[i], level.height, level.up > 0 ? Vector3::Up : Vector3(std::cos(angle), 0, std::sin(angle)), rim);
        }
    }
    for (uint32_t level = 0; level + 1 < std::size(levels); ++level)
        for (uint32_t i = 0; i < side; ++i) {
            const uint32_t a = level * side + i, b = level * side + (i + 1) % side, c = a + side, d = b + side;
            mesh.triangles.insert(mesh.triangles.end(), {a, c, b, b, c, d});
        }
    if (patterned) mesh.partStarts.push_back(uint32_t(mesh.triangles.size()));
    const auto first = uint32_t(mesh.vertices.size());
    for (Vector2 point : outline.Ring(rimWidth)) add(point, top, Vector3::Up, color);
    for (uint32_t i = 2; i < side; ++i) mesh.triangles.insert(mesh.triangles.end(), {first, first + i, first + i - 1});
    return mesh;
}

}  // namespace

void MapBuilder::BuildGround(const MapData::Ground& data, const std::vector<MapData::Way>& wayData) {
    if (!data.land) return BuildBorder(data);
    auto& object = root->AddChild("Ground");
    object.SetTag("Dirt");
    object.GetTransform().SetPosition({-data.size / 2, 0, -data.size / 2});
    ground = &object.AddComponent<Terrain>([&](Terrain& terrain) {
        const Color color = PaletteColor(data.color).value_or(Color::Green);
        terrain.layers = {{"grass", color},
                          {"meadow", Shade(color, 1)},
                          {"hill", PaletteColor(data.hillColor).value_or(Shade(color, -1))},
                          {"path", PaletteColor(data.pathColor).value_or(Color::White)},
                          {"cliff", PaletteColor(data.cliffColor).value_or(Shade(color, -1))}};
        terrain.Resize(data.cells, {data.size, data.size});
        const int corners = data.cells + 1;
        for (int z = 0; z < corners; ++z) {
            for (int x = 0; x < corners; ++x) {
                const Vector2 place =
                    Vector2(float(x), float(z)) * (data.size / data.cells) - Vector2::One * (data.size / 2);
                const float beyond =
                    Math::Clamp01((place.Length() - data.flatRadius) / std::max(data.size / 2 - data.flatRadius, 1.0f));
                terrain.heights[z * corners + x] = HeightAt(data, place, beyond);
            }
        }
        for (auto& way : wayData) ways.emplace_back(way).Lay(terrain);
        for (int z = 0; z < corners; ++z) {
            for (int x = 0; x < corners; ++x) {
                const Vector2 place =
                    Vector2(float(x), float(z)) * (data.size / data.cells) - Vector2::One * (data.size / 2);
                const float beyond =
                    Math::Clamp01((place.Length() - data.flatRadius) / std::max(data.size / 2 - data.flatRadius, 1.0f));
                const int corner = z * corners + x;
                float path = 0;
                for (auto& each : data.paths)
                    path = std::max(path, Math::Clamp01((each.width / 2 - DistanceTo(each, place)) * 0.8f + 0.5f));
                // Patches of a lighter green keep the plain from looking like paint.
                const float patch = Math::Clamp01(Noise(place, 20, 40) * 2 - 0.6f);
                float* paint = &terrain.paint[size_t(corner) * PaintCount];
                paint[Trodden] = path;
                paint[Hill] =
                    (data.hillColor.empty() ? beyond * 0.8f : Math::SmoothStep(0, 1, beyond * 4)) * (1 - path);
                paint[Meadow] = patch * (1 - path - paint[Hill]);
                paint[Grass] = 1 - path - paint[Hill] - paint[Meadow];
                if (data.cliffColor.empty()) continue;
                const float steep = Math::Clamp01((SteepnessAt(terrain, x, z) - 0.55f) * 3);
                for (int i = 0; i < Cliff; ++i) paint[i] *= 1 - steep;
                paint[Cliff] = steep;
            }
        }
        terrain.Changed();
    });
    Trundor::DescribeTerrain(*ground);
    for (const MapWay& way : ways) way.Build(root->GetTransform());
    BuildBorder(data);
}

// Keeps everything on the map: invisible walls round it, a floor below the ground and a lid on the sky.
void MapBuilder::BuildBorder(const MapData::Ground& data) {
    constexpr float thick = 20;
    const float half = data.border > 0 ? data.border : data.size / 2 - 4;
    const float lowest = ground ? *std::ranges::min_element(ground->heights) - 2 : data.depth > 0 ? -data.depth : abyss;
    auto& object = root->AddChild("Border");
    object.SetLayer(Layer::IgnoreRaycast);
    // Keeps actors from walking on the border or below the ground.
    object.AddComponent<NavObstacle>().center.y = lowest - 2;
    auto wall = [&](Vector3 center, Vector3 size) {
        object.AddComponent<BoxCollider>([&](BoxCollider& box) {
            box.SetCenter(center);
            box.SetSize(size);
        });
    };
    root->AddComponent<NavLimits>().size = {2 * half, 2 * highest, 2 * half};
    const float out = half + thick / 2, width = 2 * half + 2 * thick, middle = (lowest + highest) / 2;
    for (float side : {-1.0f, 1.0f}) {
        wall({side * out, middle, 0}, {thick, highest - lowest, width});
        wall({0, middle, side * out}, {width, highest - lowest, thick});
        wall({0, side < 0 ? lowest - thick / 2 : highest + thick / 2, 0}, {width, thick, width});
    }
    auto& outside = object.AddComponent<UnderTheMap>();
    outside.lid = highest;
    outside.floor = ground || data.depth <= 0 ? lowest : -INFINITY;  // in the sea a player may dive to the bottom
    if (ground) return;
    auto& fall = root->AddChild("Abyss");
    fall.AddComponent<BoxCollider>([&](BoxCollider& box) {
        box.SetTrigger(true);
        box.SetCenter({0, lowest + 25, 0});
        box.SetSize({width, 10, width});
    });
    fall.AddComponent<Abyss>();
}

// Adds the zone in which players drown, `depth` metres below the surface.
static void AddDeep(GameObject& water, const Bounds& area, float depth) {
    GameObject& deep = water.AddChild("Deep");
    deep.SetLayer(Layer::IgnoreRaycast);
    auto& zone = deep.AddComponent<BoxCollider>();
    zone.SetTrigger(true);
    zone.SetSize(area.Size().WithY(40));
    zone.SetCenter({0, -20 - depth, 0});
    deep.AddComponent<PlayerKillArea>();
}

// Adds the colliders of a plate with round corners: two crossed boxes and four cylinders in the corners.
static void MakeSolid(GameObject& plate, Vector3 size, float corner) {
    for (Vector3 part : {Vector3(size.x - 2 * corner, size.y, size.z), Vector3(size.x, size.y, size.z - 2 * corner)})
        if (part.x > 0.1f && part.z > 0.1f) plate.AddComponent<BoxCollider>().SetSize(part);
    const Mesh round = Solids::Cylinder({2 * corner, size.y, 2 * corner}, 0);
    for (float x : {-1.0f, 1.0f})
        for (float z : {-1.0f, 1.0f})
            plate.AddComponent<MeshCollider>([&](MeshCollider& collider) {
                auto hull = std::make_shared<Mesh>();
                hull->Append(round, {{x * (size.x / 2 - corner), 0, z * (size.z / 2 - corner)}, {}});
                collider.SetConvex(true);
                collider.SetMesh(hull);
            });
}

void MapBuilder::BuildPlate(MapData::Plate plate) {
    if (plate.area.size() < 4) return LoggerHelper::LogError("MapBuilder", "a plate has no area");
    // Where two plates of the same height overlap, the later one lies a little higher, as they would flicker.
    const auto meets = [&](const MapData::Plate& other) {
        return std::abs(other.top - plate.top) < 0.002f && other.area[0] < plate.area[2] &&
               plate.area[0] < other.area[2] && other.area[1] < plate.area[3] && plate.area[1] < other.area[3];
    };
    while (!plate.water && std::ranges::any_of(plates, meets)) plate.top += 0.003f;
    const Bounds area = AreaOf(plate.area, plate.top - plate.thickness, plate.top);
    const float widest = std::min(area.extents.x, area.extents.z) - 0.01f;
    const Outline outline{area, std::clamp(plate.corner, std::min(0.4f, widest), widest)};
    auto& object = root->AddChild(plate.water ? "Water" : "Plate");
    const bool wooden = plate.pattern == "planks" || plate.pattern == "wood";
    object.SetTag(plate.water ? "Water" : wooden ? "Wood" : "Concrete");
    object.GetTransform().SetPosition(area.center);
    const Color color = PaletteColor(plate.color).value_or(Color::White);

    auto material = [&](const std::string& pattern) {
        MaterialRef& known = groundMaterials[plate.water ? "water" : pattern];
        if (!known) {
            known = std::make_shared<Material>("Plate");
            known->transparent = known->twoSided = plate.water;  // visible from below for divers
            if (plate.water || !pattern.empty())
                known->texture = DrawPattern(plate.water ? "ripples" : pattern, 1, 512);
            if (plate.water) root->AddComponent<Current>().water = known;
        }
        return known;
    };
    object.AddComponent<MeshRenderer>([&](MeshRenderer& renderer) {
        const Color shade = plate.water ? color.WithAlpha(0.62f) : color;
        const Color rim = plate.water ? shade : PaletteColor(plate.rim).value_or(color);
        // Plates that look alike share a mesh, so that they are drawn together. Their patterns repeat every two metres.
        const auto within = [](float middle) { return middle - 2 * std::floor(middle / 2); };
        const Vector3 place{within(area.center.x), 0, within(area.center.z)};
        char key[96];
        std::snprintf(key, sizeof key, "%.2f,%.2f,%.2f,%.2f,%.2f,%.2f ", area.extents.x, area.extents.y, area.extents.z,
                      place.x, place.z, outline.corner);
        MeshRef& mesh =
            plateMeshes[key + plate.color + ' ' + plate.rim + ' ' + plate.pattern + (plate.water ? "~" : "")];
        if (!mesh)
            mesh = std::make_shared<Mesh>(
                PlateMesh({{place, area.extents}, outline.corner}, 0.28f, rim, shade, !plate.pattern.empty()));
        renderer.mesh = mesh;
        renderer.materials = {material("")};
        if (!plate.pattern.empty()) renderer.materials.push_back(material(plate.pattern));
    });
    if (plate.water) {
        waters.push_back(plate);
        environment->waters.push_back({AreaOf(plate.area, plate.top - 100, plate.top), color});
        if (plate.drowns > 0) AddDeep(object, area, plate.drowns);
        return;
    }

    plates.push_back(plate);
    occupied.push_back(area);
    floors.push_back(area);
    MakeSolid(object, area.Size(), outline.corner);
}

float MapBuilder::SurfaceAt(Vector3 place) const {
    float height = ground ? ground->HeightAt(place) : 0;
    for (const MapWay& way : ways) height = std::max(height, way.SurfaceAt(place).value_or(height));
    for (const MapData::Plate& plate : plates)
        if (IsWithin(plate.area, place)) height = std::max(height, plate.top);
    return height;
}

float MapBuilder::WaterAt(Vector3 place) const {
    float height = -INFINITY;
    for (const MapData::Plate& water : waters)
        if (IsWithin(water.area, place)) height = std::max(height, water.top);
    return height > -INFINITY ? height : 0;
}

bool MapBuilder::IsBuiltOver(Vector3 place, float around) const {
    if (!ground || ground->LayerAt(place) == Trodden) return true;
    if (std::ranges::any_of(waters, [&](const MapData::Plate& water) {
            return DistanceTo(water.area, {place.x, place.z}) <= around && ground->HeightAt(place) < water.top + 0.1f;
        }))
        return true;
    if (std::ranges::any_of(ways, [&](const MapWay& way) { return way.SurfaceAt(place, around + 0.6f).has_value(); }))
        return true;
    return std::ranges::any_of(occupied, [&](const Bounds& bounds) {
        return std::abs(place.x - bounds.center.x) < bounds.extents.x + around &&
               std::abs(place.z - bounds.center.z) < bounds.extents.z + around;
    });
}

// Adds grass and flowers as details of the terrain.
void MapBuilder::CoverGround(const MapData::Scatter& scatter) {
    if (!ground) return LoggerHelper::LogError("MapBuilder", "nothing covers a map without land");
    RandomSource random(uint64_t(scatter.seed));
    const int cells = ground->Cells();
    const float cell = ground->Size().x / cells;
    // A model that is listed twice grows twice as often, but is drawn once.
    std::map<std::string, Terrain::Detail> kinds;
    for (const std::string& model : scatter.models) {
        Terrain::Detail& detail = kinds[model];
        if (!detail.mesh) {
            detail = {model, nullptr, std::vector<uint8_t>(size_t(cells) * cells)};
            if (auto* renderer = Sample(model, {}).GetComponent<MeshRenderer>()) detail.mesh = renderer->mesh;
        }
        if (!detail.mesh) continue;
        for (int i = 0; i < scatter.count / int(scatter.models.size()); ++i) {
            const Vector3 place = PointWithin(scatter, random);
            const int x = int(std::floor(place.x / cell + cells / 2.0f)),
                      z = int(std::floor(place.z / cell + cells / 2.0f));
            if (x >= 0 && z >= 0 && x < cells && z < cells && !IsBuiltOver(place, cell / 2))
                ++detail.counts[size_t(z) * cells + x];
        }
    }
    for (auto& [model, detail] : kinds)
        if (detail.mesh) ground->details.push_back(std::move(detail));
}

}  // namespace game
