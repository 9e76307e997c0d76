#pragma once

#include "engine/render/MeshRenderer.h"
#include "weapons/blocks/BlocksConfig.h"
#include "world/BuildingComponent.h"

namespace game {

// A solid block that stands where it was put.
class BuildingBlock : public BuildingComponent {
public:
    Ref<MeshRenderer> blockMesh;
    game::GameObjectType gameObjectType = game::GameObjectType::None;
    float fixedScale = 1;                 // its size when it was placed
    BlocksConfig::BlockRef currentBlock;  // its shape

    // As it was saved, on all devices of a room: the name of its paint, which it has in a colour of its own.
    void RestoreBlock(const std::string& material, float red, float green, float blue, float alpha, float scale);
    // Puts it up, in paint of its own.
    void SetUpBlock(BlocksConfig::BlockRef block, float scale, const Material& material);
    const BlocksConfig::Block* Shape();  // also of one that the gravity gun has placed; null for none
    Vector3 sizeInGrid() { return Shape() ? Shape()->sizeInGrid : Vector3::Zero; }
    Vector3 MeshCenter() { return transform.TransformPoint(Vector3::Up * (sizeInGrid().y / 2)); }

    void OnDestroy() override;
    static MethodTable Methods();
};

}  // namespace game
