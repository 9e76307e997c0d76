#include "engine/render/Model.h"

#include <cstdio>

#include "engine/base/Log.h"
#include "engine/base/Static.h"
#include "engine/data/Files.h"
#include "engine/render/Palette.h"
#include "engine/render/Solids.h"

namespace engine {

namespace {

using Models = std::map<std::string, ModelRef, std::less<>>;
Static<Models> loaded;

// Models without a fault, shared by all worlds.
Models& Faultless() {
    static Models models;
    return models;
}

}  // namespace

std::string ModelOptions::Key() const {
    std::string key = std::to_string(scale);
    for (auto& [slot, color] : colors) {
        char text[40];
        std::snprintf(text, sizeof text, "=%.3f,%.3f,%.3f,%.3f", color.r, color.g, color.b, color.a);
        key += ' ' + slot + text;
    }
    return key;
}

ModelRef Model::Load(std::string_view name) {
    if (const auto found = loaded->find(name); found != loaded->end()) {
        if (found->second) return found->second;
        Log::Error("Model " + std::string(name) + " contains itself");
        return std::make_shared<Model>();
    }
    if (const auto found = Faultless().find(name); found != Faultless().end()) return found->second;
    // The entry stays null while the file is read, so that a model that contains itself is noticed.
    loaded->emplace(name, nullptr);
    std::vector<std::string> problems;
    auto model = std::make_shared<Model>();
    // Names may come from a saved character or another player, and must not lead out of the folder.
    std::optional<std::string> text;
    if (name.find("..") == name.npos) text = Files::Read(Files::Asset("models/" + std::string(name) + ".json"));
    if (text)
        *model = Parse(name, *text, problems);
    else
        problems.push_back(std::string(name) + ": there is no such file");
    for (auto& problem : problems) Log::Error("Model " + problem);
    if (problems.empty()) Faultless().emplace(name, model);
    return (*loaded)[std::string(name)] = model;
}

Mesh Model::Solid::MakeMesh(bool rounded) const {
    const float radius = rounded ? edge : 0;
    auto make = [&]() -> Mesh {
        switch (shape) {
            case Shape::Box:
                return openings.empty() ? Solids::Box(size, radius, top) : Solids::Frame(size, openings, radius);
            case Shape::Wedge: return Solids::Wedge(size, radius, ridge);
            case Shape::Ball: return Solids::Ball(size);
            case Shape::Cylinder: return Solids::Cylinder(size, radius);
            case Shape::Cone: return Solids::Cone(size, radius, top == Vector2::One ? 0 : top.x);
            case Shape::Capsule: return Solids::Capsule(size.x, size.y);
            case Shape::Torus: return Solids::Torus(size.x, size.y);
            case Shape::Lathe: return Solids::Lathe(profile, radius);
            case Shape::Tube: return Solids::Tube(path, thickness);
        }
        return {};
    };
    Mesh mesh = make();
    for (Vector3& vertex : mesh.vertices) vertex = place.position + place.rotation * vertex;
    for (Vector3& normal : mesh.normals) normal = place.rotation * normal;
    return mesh;
}

Color Model::ColorOf(std::string_view name, const ModelOptions& options) const {
    const std::string_view base = name.substr(0, name.find_last_not_of("+-") + 1);
    int steps = 0;
    for (char sign : name.substr(base.size())) steps += sign == '+' ? 1 : -1;
    if (const auto changed = options.colors.find(base); changed != options.colors.end())
        return Shade(changed->second, steps);
    if (const auto own = colors.find(base); own != colors.end()) return Shade(ColorOf(own->second, options), steps);
    return Shade(PaletteColor(base).value_or(Color::White), steps);
}

MeshRef Model::MakeMesh(const ModelOptions& options) const {
    auto mesh = std::make_shared<Mesh>();
    std::vector<Pose> places;
    for (const Part& part : parts) {
        const Pose above = part.parent < 0 ? Pose{} : places[part.parent];
        const Pose& place = places.emplace_back(
            Pose{above.position + above.rotation * part.place.position, above.rotation * part.place.rotation});
        for (const Solid& solid : part.solids) {
            Mesh one = solid.MakeMesh();
            one.colors.assign(one.vertices.size(), ColorOf(solid.color, options));
            mesh->Append(one, {place.position * options.scale, place.rotation}, Vector3::One * options.scale);
        }
    }
    return mesh;
}

Bounds Model::GetBounds() const {
    if (!made.bounds) made.bounds = MakeMesh()->GetBounds();
    return *made.bounds;
}

}  // namespace engine
