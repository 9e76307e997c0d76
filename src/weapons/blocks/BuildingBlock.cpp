#include "weapons/blocks/BuildingBlock.h"

#include "engine/data/Resources.h"
#include "modes/roleplay/plots/PlotAreaSaveManager.h"

namespace game {

MethodTable BuildingBlock::Methods() {
    return BuildingComponent::Methods().With({{"RestoreBlock", &BuildingBlock::RestoreBlock, Caller::OwnerOrHost}});
}

void BuildingBlock::RestoreBlock(const std::string& material, float red, float green, float blue, float alpha,
                                 float scale) {
    const auto config = Resources().Load<BlocksConfig>("Configs/BlocksConfig");
    const MaterialRef known = config ? config->GetMaterialByName(material) : nullptr;
    if (!known) return;
    Material paint = *known;
    paint.color = {red, green, blue, alpha};
    SetUpBlock(config->GetBlockByType(gameObjectType), scale, paint);
}

void BuildingBlock::SetUpBlock(BlocksConfig::BlockRef block, float scale, const Material& material) {
    currentBlock = std::move(block);
    fixedScale = scale;
    if (blockMesh) {
        if (currentBlock) blockMesh->mesh = currentBlock->mesh;
        blockMesh->materials = {std::make_shared<Material>(material)};
    }
    SwitchInstallBuilding(true);
    PlotAreaSaveManager::RegisterSpawnedBlock(*this);
}

const BlocksConfig::Block* BuildingBlock::Shape() {
    if (!currentBlock)
        if (const auto config = Resources().Load<BlocksConfig>("Configs/BlocksConfig"))
            currentBlock = config->GetBlockByType(gameObjectType);
    return currentBlock.get();
}

void BuildingBlock::OnDestroy() { PlotAreaSaveManager::UnregisterSpawnedObject(gameObject); }

}  // namespace game
