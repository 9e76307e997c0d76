#include "online/vehicles/resources/ResourceContainerFillBar.h"

#include "online/vehicles/guns/Module.h"
#include "online/vehicles/resources/ResourceContainer.h"

namespace game::TarnwickOnline {

using DraxumCOnline::Orvennic::Module;

void ResourceContainerFillBar::Wake() {
    if (!moduleMount) return;
    moduleMount->onModuleMounted.Add(*this, &ResourceContainerFillBar::OnMounted);
    moduleMount->onModuleUnmounted.Add(*this, &ResourceContainerFillBar::OnUnmounted);
    if (Module* there = moduleMount->Mounted()) OnMounted(*there);
}

void ResourceContainerFillBar::OnMounted(Module& module) {
    resourceContainer = Ref<ResourceContainerBase>(module.GetComponent<ResourceContainerBase>());
}

void ResourceContainerFillBar::OnUnmounted(Module&) { resourceContainer = {}; }

void ResourceContainerFillBar::Update() {
    if (!resourceContainer || !fillBarImage) return;
    const float capacity = resourceContainer->CapacityFloat();
    fillBarImage->fillAmount = capacity > 0 ? resourceContainer->CurrentAmountFloat() / capacity : 0;
}

}  // namespace game::TarnwickOnline
