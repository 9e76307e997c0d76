#pragma once

// No scene of the game has any of these components.

#include <vector>

#include "engine/render/Renderer.h"

namespace game {

// A renderer and the materials that it should get.
struct ChangeMaterialItem {
    Ref<engine::Renderer> Renderer;
    std::vector<MaterialRef> Materials;
    void ChangeMaterial() const;
};
namespace Logic::IOS {
// Changes the materials when a map starts, in the iOS edition only.
class ChangeMaterial_iOS : public Component {
public:
    std::vector<ChangeMaterialItem> _changeMaterialItems;
    void Start() override;
};
}  // namespace Logic::IOS

}  // namespace game
