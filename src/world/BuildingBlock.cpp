#include "world/BuildingBlock.h"

#include "engine/data/Resources.h"
#include "modes/roleplay/plots/PlotAreaSaveManager.h"

namespace game {

MethodTable BuildingBlock::Methods() {
    return BuildingComponent::Methods().With({{"RestoreBlock", &BuildingBlock::RestoreBlock, Caller::OwnerOrHost}});
}

// Whether a block has the colours of the catalogue and no paint. Files mark such blocks with the name "Paint". Older
// files have a white "Block" if they were saved again after loading, and those of plots a scale of 0.
static bool IsUnpainted(const std::string& material, Color color, float scale) {
    const std::string name = BlocksConfig::OriginalName(material);
    return !(scale > 0) || name == "Paint" || (name == "Block" && color == Color::White);
}

void BuildingBlock::RestoreBlock(const std::string& material, float red, float green, float blue, float alpha,
                                 float scale) {
    if (IsUnpainted(material, {red, green, blue, alpha}, scale)) return SwitchInstallBuilding(true);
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
        if (IsUnpainted(material.name, material.color, scale)) blockMesh->materials.front()->name = "White Block";
        ForgetLooks();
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
