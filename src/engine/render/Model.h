#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Geometry.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

namespace engine {

class GameObject;

// How a model comes out. One model serves many things by its colours and size.
struct ModelOptions {
    // In place of the colours that the model knows by these names: its own ones ("main") or those of the palette.
    std::map<std::string, Color, std::less<>> colors;
    float scale = 1;
    bool colliders = true;
};

// A thing as a list of coloured solids, some of them in named parts that can move. It is written in
// assets/models/*.json; assets/models/README.md explains how.
class Model {
public:
    enum class Shape { Box, Wedge, Ball, Cylinder, Cone, Capsule, Torus, Lathe };
    enum class ColliderKind { None, Box, Ball, Capsule, Hull };

    struct Solid {
        Shape shape = Shape::Box;
        Vector3 size;
        float edge = -1;     // radius of the edges, below 0: by the size
        Vector2 top{1, 1};   // of boxes and cones
        float ridge = 0.5f;  // of wedges
        std::vector<Vector2> profile;
        Pose place;         // in its part
        std::string color;  // a name, with its "+" and "-"
        float glow = 0;
        bool glass = false;
        std::string pattern;
        ColliderKind collider = ColliderKind::None;
    };
    struct Part {
        std::string name;  // empty for the first, which is the model itself
        int parent = -1;
        Pose place;  // of its pivot in the parent
        std::vector<Solid> solids;
        ColliderKind collider = ColliderKind::None;  // one round the whole part, in place of those of its solids
    };

    std::string name;
    std::vector<Part> parts;  // parents come first
    std::map<std::string, std::string, std::less<>> colors;

    // By its path below assets/models, without ".json". Every world reads a file once. What is wrong with it is
    // logged, and left out of the model.
    static std::shared_ptr<const Model> Load(std::string_view name);
    // `problems` gets a line for everything that is wrong.
    static Model Parse(std::string_view name, std::string_view json, std::vector<std::string>& problems);

    // The box round all of it.
    Bounds GetBounds() const;
};

using ModelRef = std::shared_ptr<const Model>;

// Gives an object the looks of a model: a renderer and colliders on the object itself, and a child for each part,
// found by its name. What moves in one piece is one mesh, shared by all objects of the same model and colours.
void BuildModel(const Model& model, GameObject& object, const ModelOptions& options = {});
void BuildModel(std::string_view name, GameObject& object, const ModelOptions& options = {});

}  // namespace engine
