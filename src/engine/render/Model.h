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

// Colours and size of an object that is built from a model: one model serves many kinds of objects.
struct ModelOptions {
    // Replaces colours by name, both the model's own ("main") and those of the palette.
    std::map<std::string, Color, std::less<>> colors;
    float scale = 1;
    bool colliders = true;

    std::string Key() const;  // equal for equal colours and scale
};

// The shape of an object: a list of coloured solids, some of them in named parts that can move. Models are written by
// hand in assets/models/*.json; README.md in that folder explains how.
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
        std::vector<float> thickness;  // at its points, spread evenly along it
        std::vector<Rect> openings;    // of a box, all the way from its front to its back
        Pose place;                    // relative to its part
        std::string color;             // a name of the model or the palette, with its "+" and "-"
        float glow = 0;
        bool glass = false;
        std::string pattern;
        std::optional<ColliderKind> collider;

        Mesh MakeMesh(bool rounded = true) const;  // without colours, at its place in the part
    };
    struct Part {
        std::string name;  // empty for the first part, which is the model itself
        int parent = -1;
        Pose place;  // place of its pivot in the parent
        std::vector<Solid> solids;
        std::optional<ColliderKind> collider;  // one collider round all solids, which replaces theirs
    };

    std::string name;
    std::vector<Part> parts{1};  // parents come before their children
    std::map<std::string, std::string, std::less<>> colors;

    // Returns the model of the file assets/models/`name`.json. Each file is read once. Faulty rows are logged and left
    // out.
    static std::shared_ptr<const Model> Load(std::string_view name);
    // Adds a line to `problems` for each fault.
    static Model Parse(std::string_view name, std::string_view json, std::vector<std::string>& problems);

    Bounds GetBounds() const;
    // Returns the colour that a solid means by this name.
    Color ColorOf(std::string_view name, const ModelOptions& options = {}) const;
    // Returns the whole model as one mesh with coloured vertices, for everything that has a single material: particles,
    // ground cover.
    MeshRef MakeMesh(const ModelOptions& options = {}) const;

private:
    struct Looks;
    friend void BuildModel(const Model& model, GameObject& object, const ModelOptions& options);
    std::shared_ptr<const Looks> GetLooks(const ModelOptions& options) const;

    // Results that were computed from the model. A copy may be changed, so it begins without them.
    struct Made {
        std::map<std::string, std::weak_ptr<const Looks>> looks;  // by colours and scale, while an object uses them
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
// Each part is one mesh, which all objects of the same model, colours and scale share.
void BuildModel(const Model& model, GameObject& object, const ModelOptions& options = {});
void BuildModel(std::string_view name, GameObject& object, const ModelOptions& options = {});

}  // namespace engine
