#pragma once

#include <vector>

#include "engine/math/Geometry.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

namespace game {

// Joins still things into one: a house of a hundred pieces becomes one mesh, and its walls one collider.
class MergedModels {
public:
    // What an object shows and what is solid of it, without its children. A template will do.
    // All its glass becomes one material, and one place in that material's texture.
    struct Panes {
        MaterialRef material;  // null: each keeps its own
        Vector2 place;
    };
    void Add(const GameObject& piece, const Pose& place, const Panes& panes = {});

    // Gives it all to an object, whose coordinates the places were in. From further away than `within` metres only what
    // is large is drawn, or nothing.
    void Finish(GameObject& object, float within, bool seenFromFar);

private:
    struct Part {
        MaterialRef material;
        Mesh mesh;
    };
    void AddCollider(const Collider& collider, const Pose& place);
    void JoinBoxes();

    std::vector<Part> parts;
    std::vector<Bounds> boxes;
    std::vector<MeshRef> hulls, surfaces;  // colliders that are no boxes
};

}  // namespace game
