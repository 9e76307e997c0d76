#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/GameObjectType.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"

namespace game {

// The solid blocks that players build with, and what these can be painted with. The resource "Configs/BlocksConfig".
class BlocksConfig {
public:
    struct Block {
        GameObjectType TypeOfBlock = GameObjectType::None;
        MeshRef mesh;                  // without colours of its own; its origin is in the middle of the bottom
        Vector3 sizeInGrid;            // cells at scale 1
        std::vector<Vector3> corners;  // corners of the mesh, without its rounded edges

        SpriteRef DefaultPreview() const;
        // The block's size along a direction that follows an axis; 0 for any other direction.
        float GetScaleViaNormal(Vector3 normal) const;
        // The size by which two blocks are compared where they touch. At top and bottom it is the depth, as on the
        // sides.
        float GetFaceSize(Vector3 normal) const;
    };
    using BlockRef = std::shared_ptr<const Block>;

    struct BlockTexture {
        TextureRef texture;
        MaterialRef material;  // saved maps store its name
    };

    std::vector<BlockRef> blocks;
    std::vector<BlockTexture> textureVariants;
    MaterialRef defaultMaterial;  // used for coloured blocks

    BlockRef GetBlockByType(GameObjectType type) const;  // null if there is none
    // Returns the default material for an unknown name. Copies of a material are found by the name of the original.
    MaterialRef GetMaterialByName(const std::string& name) const;
    static std::string OriginalName(std::string name);  // without the " (Instance)" of copies
};

}  // namespace game
