#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Geometry.h"
#include "engine/render/Mesh.h"

namespace engine {

class GameObject;

// How a model comes out. One model serves many things by its colours and size.
struct ModelOptions {
    // In place of the colours that the model knows by these names: its own ones ("main") or those of the palette.
    std::map<std::string, Color, std::less<>> colors;
    float scale = 1;
    bool colliders = true;

    std::string Key() const;  // the same for the same colours and scale
};

// A thing as a list of coloured solids, some of them in named parts that can move. It is written by hand in
// assets/models/*.json; README.md in that folder explains how.
class Model {
public:
    enum class Shape { Box, Wedge, Ball, Cylinder, Cone, Capsule, Torus, Lathe, Tube };
    enum class ColliderKind { None, Box, Ball, Capsule, Hull, Mesh };

    struct Solid {
        Shape shape = Shape::Box;
        Vector3 size = Vector3::One;
        float edge = -1;  // radius of the edges; below 0 it follows the size
        Vector2 top = Vector2::One;
        float ridge = 0.5f;
        std::vector<Vector2> profile;
        std::vector<Vector3> path;     // of a tube
        std::vector<float> thickness;  // along it
        std::vector<Rect> openings;    // of a box, from its front to its back
        Pose place;                    // in its part
        std::string color;             // a name with its "+" and "-"
        float glow = 0;
        bool glass = false;
        std::string pattern;
        std::optional<ColliderKind> collider;

        Mesh MakeMesh(bool rounded = true) const;  // without colours, at its place
    };
    struct Part {
        std::string name;  // empty for the first part, which is the model itself
        int parent = -1;
        Pose place;  // of its pivot, in the parent
        std::vector<Solid> solids;
        std::optional<ColliderKind> collider;  // one round all solids, in place of theirs
    };

    std::string name;
    std::vector<Part> parts{1};  // parents come before their children
    std::map<std::string, std::string, std::less<>> colors;

    // By its path below assets/models, without ".json". Each file is read once. What is wrong in it is logged
    // and left out.
    static std::shared_ptr<const Model> Load(std::string_view name);
    // `problems` gets a line for everything that is wrong.
    static Model Parse(std::string_view name, std::string_view json, std::vector<std::string>& problems);

    // The box round all of it.
    Bounds GetBounds() const;
    // A colour by the name that a solid has for it.
    Color ColorOf(std::string_view name, const ModelOptions& options = {}) const;
    // All of it as one mesh with coloured vertices: for particles, ground cover and whatever else has one material.
    MeshRef MakeMesh(const ModelOptions& options = {}) const;

private:
    struct Looks;
    friend void BuildModel(const Model& model, GameObject& object, const ModelOptions& options);
    std::shared_ptr<const Looks> GetLooks(const ModelOptions& options) const;

    // What was made of it. A copy is there to be changed, and makes its own.
    struct Made {
        std::map<std::string, std::weak_ptr<const Looks>> looks;  // by colours and scale, while they are in use
        std::optional<Bounds> bounds;

        Made() = default;
        Made(const Made&) {}
        Made& operator=(const Made&) { return *this = Made(); }
        Made(Made&&) = default;
        Made& operator=(Made&&) = default;
    };
    mutable Made made;
};

using ModelRef = std::shared_ptr<const Model>;

// Gives an object the looks of a model: a renderer and colliders on the object itself, and a child for each named part.
// What moves in one piece is one mesh, shared by all objects of the same model, colours and scale.
void BuildModel(const Model& model, GameObject& object, const ModelOptions& options = {});
void BuildModel(std::string_view name, GameObject& object, const ModelOptions& options = {});

}  // namespace engine
