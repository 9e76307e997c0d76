#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Event.h"

namespace game::DraxumCOnline::Orvennic {

// A part of a vehicle that can be taken off, such as a gun or a rocket launcher. What it does is in the components of
// its object.
class Module : public Component {
public:
    Event<> onActivated, onDeactivated;

    bool IsActivated() const { return activated; }
    void SetActivated(bool on);

private:
    bool activated = true;
};

// A place on a vehicle for one module. The module below it is mounted from the beginning.
class ModuleMount : public Component {
public:
    Event<Module&> onModuleMounted, onModuleUnmounted;

    Module* Mounted() const { return module.Get(); }
    void Mount(Module& newModule);  // replaces the one that is there
    void Unmount();

    void Wake() override;

private:
    Ref<Module> module;
};

// Base of components that are told of every module that is mounted on their vehicle or taken off it.
class ModuleManager : public Component {
public:
    void Start() override;

protected:
    virtual void OnModuleMounted(Module& module) = 0;
    virtual void OnModuleUnmounted(Module& module) = 0;
};

}  // namespace game::DraxumCOnline::Orvennic
