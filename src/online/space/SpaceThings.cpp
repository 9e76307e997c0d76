// Templates of what hangs in space: the skies of planets, boosters to fly through, signs, and the places where missions
// start.

#include <cmath>

#include "core/Glyphs.h"
#include "core/Layers.h"
#include "engine/data/Resources.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/Solids.h"
#include "engine/render/SpriteRenderer.h"
#include "modes/MissionsController.h"
#include "online/space/Planet.h"
#include "online/space/ShipBoosters.h"
#include "online/vehicles/OrbitCamera.h"
#include "scene/Rotate.h"

namespace game::TarnwickOnline {

namespace {

void AddZone(GameObject& object, float radius) {
    object.SetLayer(Layer::IgnoreRaycast);
    auto& zone = object.AddComponent<SphereCollider>();
    zone.SetTrigger(true);
    zone.SetRadius(radius);
}

// --- Skies ---

struct SkyColors {
    const char* name;
    const char* horizon;
    const char* top;
};
constexpr SkyColors skies[] = {
    {"EarthSky", "#BFE3F7", "#3F8FE0"}, {"RustSky", "#F6C79A", "#B8583C"}, {"FrostSky", "#E4F2FB", "#7FA8E6"}};

// Half a ball over the land. `inwards`: the sky that players below it see. Otherwise: the thin air that is seen from
// outside. `dense` and `thin` are the opacity at the horizon and at the top.
MeshRef Dome(float radius, Color horizon, Color top, float dense, float thin, bool inwards) {
    auto mesh = std::make_shared<Mesh>(Solids::Ball(Vector3::One * (2 * radius)));
    mesh->colors.resize(mesh->vertices.size());
    for (size_t i = 0; i < mesh->vertices.size(); ++i) {
        const float height = std::clamp(mesh->vertices[i].y / radius, 0.0f, 1.0f);
        mesh->colors[i] = Color::Lerp(horizon, top, std::sqrt(height)).WithAlpha(dense + (thin - dense) * height);
        if (inwards) mesh->normals[i] = -mesh->normals[i];
    }
    std::vector<uint32_t> upper;
    for (size_t i = 0; i + 2 < mesh->triangles.size(); i += 3) {
        uint32_t a = mesh->triangles[i], b = mesh->triangles[i + 1], c = mesh->triangles[i + 2];
        if (std::max({mesh->vertices[a].y, mesh->vertices[b].y, mesh->vertices[c].y}) <= 0.01f) continue;
        if (inwards) std::swap(b, c);
        upper.insert(upper.end(), {a, b, c});
    }
    mesh->triangles = std::move(upper);
    return mesh;
}

GameObject* MakeSky(const SkyColors& kind) {
    constexpr float radius = 95;
    GameObject& object = GameObject::CreateTemplate(kind.name);
    AddZone(object, radius);
    object.AddComponent<Planet>();
    const Color horizon = *PaletteColor(kind.horizon), top = *PaletteColor(kind.top);
    const auto air = std::make_shared<Material>("Air");
    air->transparent = air->unlit = true;
    for (const bool inwards : {true, false}) {
        GameObject& half = object.AddChild(inwards ? "Inside" : "Outside");
        half.AddComponent<MeshRenderer>([&](MeshRenderer& shown) {
            shown.mesh = inwards ? Dome(radius, horizon, top, 0.97f, 0.72f, true)
                                 : Dome(radius + 0.5f, horizon, top, 0.28f, 0.1f, false);
            shown.materials = {air};
            shown.castsShadows = false;
        });
    }
    return &object;
}

// --- Boosters and start areas ---

GameObject* MakeBooster(MissionLoot::Type type, const char* color, const char* sign) {
    GameObject& object = GameObject::CreateTemplate("Booster");
    AddZone(object, 6.5f);
    object.AddComponent<MissionLoot>()._type = type;
    GameObject& ring = object.AddChild("Ring");
    BuildModel("space/booster", ring, {.colors = {{"main", *PaletteColor(color)}}, .colliders = false});
    ring.AddComponent<Rotate>().speed = 50;
    GameObject& front = object.AddChild("Front");
    front.AddComponent<LookAtCamera>();
    GameObject& picture = front.AddChild("Sign");
    auto& shown = picture.AddComponent<SpriteRenderer>();
    shown.sprite = Glyph(sign);
    picture.GetTransform().SetLocalScale(Vector3::One * (4 / std::max(shown.Size().x, 0.01f)));
    picture.GetTransform().SetLocalEulerAngles({0, 180, 0});
    return &object;
}

GameObject* MakeTargetArea() {
    GameObject& object = GameObject::CreateTemplate("MissionTargetArea");
    AddZone(object, 28);
    object.AddComponent<MissionTargetArea>();
    BuildModel("space/start-ring", object.AddChild("Ring"), {.colors = {}, .colliders = false});
    object.AddComponent<Rotate>().speed = 14;
    return &object;
}

using Maker = ResourceMaker<GameObject>;
const Maker sky(
    "Prefabs/Space/Sky/",
    [](const std::string& name) -> GameObject* {
        for (const SkyColors& kind : skies)
            if (name == kind.name) return MakeSky(kind);
        return {};
    },
    [] {
        return std::vector<std::string>{"EarthSky", "RustSky", "FrostSky"};
    });
const Maker speed("Prefabs/Space/Booster_Speed",
                  [] { return MakeBooster(MissionLoot::Type::Speed, "yellow", "rocket"); }),
    invisibility("Prefabs/Space/Booster_Invisibility",
                 [] { return MakeBooster(MissionLoot::Type::Invisibility, "purple+", "eye"); }),
    ship("Prefabs/Space/Booster_Ship", [] { return MakeBooster(MissionLoot::Type::Ship, "red+", "plus"); }),
    target("Prefabs/Missions/MissionTargetArea", MakeTargetArea);

}  // namespace

}  // namespace game::TarnwickOnline
