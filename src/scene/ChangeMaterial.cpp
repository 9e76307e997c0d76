#include "scene/ChangeMaterial.h"

#include "core/iOSManager.h"

namespace game {

void ChangeMaterialItem::ChangeMaterial() const {
    if (!Renderer) return;
    Renderer->materials.clear();
    for (const MaterialRef& material : Materials) Renderer->materials.push_back(std::make_shared<Material>(*material));
}

void Logic::IOS::ChangeMaterial_iOS::Start() {
    if (!iOSManager::IsIOS()) return;
    for (const ChangeMaterialItem& item : _changeMaterialItems) item.ChangeMaterial();
}

}  // namespace game
