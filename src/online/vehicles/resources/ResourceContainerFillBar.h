#pragma once

// No scene of the game has this component.

#include "engine/base/Component.h"
#include "engine/ui/Image.h"

namespace game {

namespace DraxumCOnline::Orvennic {
class Module;
class ModuleMount;
}  // namespace DraxumCOnline::Orvennic

namespace TarnwickOnline {

class ResourceContainerBase;

// Shows how full a container is: a given one, or that of the module on a mount.
class ResourceContainerFillBar : public Component {
public:
    Ref<ResourceContainerBase> resourceContainer;
    Ref<DraxumCOnline::Orvennic::ModuleMount> moduleMount;
    Ref<Image> fillBarImage;

    void Wake() override;
    void Update() override;

private:
    void OnMounted(DraxumCOnline::Orvennic::Module& module);
    void OnUnmounted(DraxumCOnline::Orvennic::Module&);
};

}  // namespace TarnwickOnline

}  // namespace game
