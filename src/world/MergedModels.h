#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/math/Geometry.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

namespace game {

// Joins fixed things into one: a house of a hundred pieces becomes one mesh, and its walls one collider.
class MergedModels {
public:
    // Where the glass of a piece gets its look: one material for all, and a place in that material's texture.
    struct Panes {
        MaterialRef material;  // null: each pane keeps its own material
        Vector2 place;
    };
    // Adds the mesh and the colliders of an object, without its children. It may be a template.
    void Add(const GameObject& piece, const Pose& place, const Panes& panes = {});

    // Adds the merged mesh and colliders to an object. The poses given to Add are relative to it. From farther away
    // than `within` metres only large parts are drawn, or nothing if `seenFromFar` is false.
    void Finish(GameObject& object, float within, bool seenFromFar);

private:
    // Triangles of one piece that have the same material.
    struct Patch {
        MeshRef mesh;
        Pose place;
        std::span<const uint32_t> triangles;
        uint32_t firstVertex, vertexCount;
        std::optional<Vector2> pane;  // of glass: its place in the texture
    };
    struct Part {
        MaterialRef material;
        std::vector<Patch> patches;
    };
    MeshRef JoinParts() const;
    void AddCollider(const Collider& collider, const Pose& place);
    void JoinBoxes();

    std::vector<Part> parts;
    std::vector<Bounds> boxes;
    std::vector<MeshRef> hulls, surfaces;  // colliders that are no boxes
};

}  // namespace game
