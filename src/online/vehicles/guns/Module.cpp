#include "online/vehicles/guns/Module.h"

#include <utility>

namespace game::DraxumCOnline::Orvennic {

void Module::SetActivated(bool on) {
    if (std::exchange(activated, on) != on) (on ? onActivated : onDeactivated)();
}

void ModuleMount::Wake() {
    if (!module) module = Ref<Module>(GetComponentInChildren<Module>(true));
}

void ModuleMount::Mount(Module& newModule) {
    if (module == &newModule) return;
    Unmount();
    module = newModule;
    newModule.transform.SetParent(&transform, false);
    onModuleMounted(newModule);
}

void ModuleMount::Unmount() {
    if (const Ref<Module> old = std::exchange(module, {})) onModuleUnmounted(*old);
}

void ModuleManager::Start() {
    for (ModuleMount* mount : GetComponentsInChildren<ModuleMount>(true)) {
        if (!mount->Mounted()) mount->Wake();  // an inactive mount has not woken yet
        mount->onModuleMounted.Add(*this, &ModuleManager::OnModuleMounted);
        mount->onModuleUnmounted.Add(*this, &ModuleManager::OnModuleUnmounted);
        if (Module* module = mount->Mounted()) OnModuleMounted(*module);
    }
}

}  // namespace game::DraxumCOnline::Orvennic
