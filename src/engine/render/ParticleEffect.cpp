#include "engine/render/ParticleEffect.h"

#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/base/Transform.h"
#include "engine/data/Files.h"
#include "engine/render/LineBand.h"
#include "engine/render/Model.h"
#include "engine/render/ModelRows.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticlePictures.h"
#include "engine/render/Solids.h"

namespace engine {

namespace {

using namespace Rows;
using Shape = ParticleSystem::Shape;

const std::pair<std::string_view, Shape> shapes[] = {
    {"ball", Shape::Ball}, {"shell", Shape::BallSurface}, {"cone", Shape::Cone}, {"box", Shape::Box}};

Color ColorIn(const Json& value) {
    const auto color = PaletteColor(Text(value));
    if (!color) throw BadRow("there is no colour " + value.dump());
    return *color;
}

ParticleRange Range(const Json& row, std::string_view key, ParticleRange otherwise) {
    const Json* value = Find(row, key);
    if (!value) return otherwise;
    const auto n = Numbers(*value);
    return {n.front(), n.back()};
}

// Reads numbers that are spread evenly over the life of a particle.
Curve OverLife(const Json& value) {
    const auto n = Numbers(value);
    std::vector<CurveKey> keys;
    for (size_t i = 0; i < n.size(); ++i) {
        const float slope = i + 1 < n.size() ? (n[i + 1] - n[i]) * float(n.size() - 1) : 0;
        keys.push_back({n.size() > 1 ? float(i) / (n.size() - 1) : 0, n[i], i > 0 ? keys[i - 1].outTangent : 0, slope});
    }
    return keys;
}

MeshRef MeshFor(const std::string& name) {
    static Static<std::map<std::string, MeshRef>> meshes;
    MeshRef& mesh = (*meshes)[name];
    if (mesh) return mesh;
    if (name == "ball")
        mesh = std::make_shared<Mesh>(Solids::Ball(Vector3::One * 0.3f));  // few triangles
    else if (name == "box")
        mesh = std::make_shared<Mesh>(Solids::Box(Vector3::One, 0.12f));
    else if (name == "flake")
        mesh = std::make_shared<Mesh>(Solids::Box({1, 1, 0.08f}, 0));
    else
        mesh = Model::Load(name)->MakeMesh();
    if (name == "ball")
        for (Vector3& vertex : mesh->vertices) vertex /= 0.3f;
    return mesh;
}

// Returns the material for particles that are meshes: null, which is matte like everything else, or a shining one.
MaterialRef MeshMaterial(bool shines) {
    static const MaterialRef shining = [] {
        auto material = std::make_shared<Material>("Shining");
        material->unlit = true;
        return material;
    }();
    return shines ? shining : nullptr;
}

void Read(const Json& row, ParticleSystem& system) {
    CheckKeys(row, {"mesh",  "colors", "shines", "opacity",  "rate",    "burst",   "duration", "loops",    "waits",
                    "life",  "speed",  "size",   "sizes",    "turn",    "spin",    "gravity",  "drag",     "shape",
                    "width", "angle",  "at",     "forwards", "stretch", "bounces", "local",    "surrounds"});
    auto flag = [&](std::string_view key) { return Find(row, key) && *Find(row, key) == true; };
    auto number = [&](std::string_view key, float otherwise) {
        return Find(row, key) ? Number(*Find(row, key)) : otherwise;
    };
    const bool shines = flag("shines");
    const Json* mesh = Find(row, "mesh");
    system.startTurn = {0, 360};
    if (mesh && *mesh == "puff") {
        system.materials = {PuffMaterial(shines)};
        system.receivesShadows = false;  // many puffs lie over each other, and each would cost a shadow look-up
        system.startTurn = {-30, 30};
    } else if (mesh && *mesh == "flame") {
        system.materials = {FlameMaterial()};
        system.startTurn = {-18, 18};
    } else if (mesh && *mesh == "glow") {
        system.materials = {GlowMaterial()};
    } else if (mesh) {
        system.mesh = MeshFor(Text(*mesh));
        system.materials = {MeshMaterial(shines)};
    }
    if (const Json* colors = Find(row, "colors")) {
        system.startColor = ColorIn(colors->is_array() ? colors->front() : *colors);
        system.startColorTo = ColorIn(colors->is_array() ? colors->back() : *colors);
    }
    if (const Json* opacity = Find(row, "opacity")) {
        const auto n = Numbers(*opacity);
        for (size_t i = 0; i < n.size(); ++i)
            system.colorOverLife.alphas.push_back({n.size() > 1 ? float(i) / (n.size() - 1) : 0, n[i]});
    }
    system.rate = number("rate", 0);
    if (const Json* burst = Find(row, "burst")) {
        const auto n = Numbers(*burst);
        system.bursts = {{0, int(n.front()), int(n.back())}};
    }
    system.duration = number("duration", 1);
    system.loops = flag("loops");
    system.playOnEnable = !flag("waits");
    system.startLifetime = Range(row, "life", 1);
    system.startSpeed = Range(row, "speed", 1);
    system.startSize = Range(row, "size", 0.2f);
    if (const Json* sizes = Find(row, "sizes")) system.sizeOverLife = OverLife(*sizes);
    system.startTurn = Range(row, "turn", system.startTurn);
    system.startSpin = Range(row, "spin", 0);
    system.gravity = number("gravity", 0);
    system.drag = number("drag", 0);
    if (const Json* shape = Find(row, "shape")) system.shape = Named(shapes, Text(*shape));
    system.shapeSize = Vector3::One * number("width", 0.1f);
    system.angle = number("angle", 25);
    system.shapePlace = {Vector(row, "at"), Quaternion::Euler(flag("forwards") ? 0 : -90, 0, 0)};
    system.stretch = number("stretch", 0);
    if (flag("bounces")) system.collidesWith = 1;  // the ground
    system.local = flag("local");
    system.surrounds = flag("surrounds");
}

const Json& EffectFile(const std::string& name) {
    static Static<std::map<std::string, Json>> files;
    const auto known = files->find(name);
    if (known != files->end()) return known->second;
    Json& file = (*files)[name];
    const auto text = Files::Read(Files::Asset("effects/" + name + ".json"));
    file = Json::parse(text.value_or(""), nullptr, false);
    if (!file.is_array() || file.empty()) {
        Log::Error("Effect " + name + ": there is no list of particle systems");
        file = Json::array({Json::object()});
    }
    return file;
}

}  // namespace

ParticleSystem& BuildEffect(std::string_view name, GameObject& object) {
    ParticleSystem* first = nullptr;
    int order = 0;
    for (const Json& row : EffectFile(std::string(name))) {
        GameObject& place = first ? object.AddChild(std::string(name)) : object;
        ParticleSystem& system = place.AddComponent<ParticleSystem>([&](ParticleSystem& made) {
            try {
                Read(row, made);
            } catch (const std::exception& problem) {
                Log::Error("Effect " + std::string(name) + ": " + problem.what());
            }
        });
        // Later systems are drawn over earlier ones.
        system.sortingOrder = order++;
        if (!first) first = &system;
    }
    return *first;
}

}  // namespace engine
