#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/GameObjectType.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

namespace game {

// The solid blocks that one builds with, and what they can be painted with. The resource "Configs/BlocksConfig".
class BlocksConfig {
public:
    struct Block {
        GameObjectType TypeOfBlock = GameObjectType::None;
        MeshRef mesh;                  // without colours of its own; begins at the ground, in the middle
        Vector3 sizeInGrid;            // cells at scale 1
        std::vector<Vector3> corners;  // of the mesh, without its rounded edges

        SpriteRef DefaultPreview() const;
        // The size along a direction that follows an axis; 0 for any other.
        float GetScaleViaNormal(Vector3 normal) const;
        // What two blocks are compared by where they touch. Above and below that is the depth, as on the sides.
        float GetFaceSize(Vector3 normal) const;
    };
    using BlockRef = std::shared_ptr<const Block>;

    struct BlockTexture {
        TextureRef texture;
        MaterialRef material;  // saves know it by its name
    };

    std::vector<BlockRef> blocks;
    std::vector<BlockTexture> textureVariants;
    MaterialRef defaultMaterial;  // of coloured blocks

    BlockRef GetBlockByType(GameObjectType type) const;  // null for none
    // An unknown name is the default one. Copies have the name of what they were made of.
    MaterialRef GetMaterialByName(const std::string& name) const;
    static std::string OriginalName(std::string name);  // without the " (Instance)" of copies
};

}  // namespace game
