#pragma once

#include "engine/render/MeshRenderer.h"
#include "weapons/blocks/BlocksConfig.h"
#include "world/BuildingComponent.h"

namespace game {

// A solid block. It doesn't move after it was placed.
class BuildingBlock : public BuildingComponent {
public:
    Ref<MeshRenderer> blockMesh;
    game::GameObjectType gameObjectType = game::GameObjectType::None;
    float fixedScale = 1;                 // scale of the block when it was placed
    BlocksConfig::BlockRef currentBlock;  // shape of the block

    // Restores a saved block, on all devices of a room. `material` is the name of its paint, and the numbers are its
    // own colour.
    void RestoreBlock(const std::string& material, float red, float green, float blue, float alpha, float scale);
    // Places the block, with a copy of this material.
    void SetUpBlock(BlocksConfig::BlockRef block, float scale, const Material& material);
    const BlocksConfig::Block* Shape();  // also for blocks placed by the gravity gun; null if the type is no block
    Vector3 sizeInGrid() { return Shape() ? Shape()->sizeInGrid : Vector3::Zero; }
    Vector3 MeshCenter() { return transform.TransformPoint(Vector3::Up * (sizeInGrid().y / 2)); }

    void OnDestroy() override;
    static MethodTable Methods();
};

}  // namespace game
